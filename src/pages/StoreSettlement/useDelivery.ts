import { computed, shallowRef, type Ref } from 'vue'
import { resetPostageAmountPersonalStoreOrder, type PersonalStoreOrderDraft } from '@/api/personalStoreOrder'
import { toastTimeout } from '@/api/reasonText'
import { selectReceiveAddress, type ReceiveAddress } from '@/api/receiveAddress'
import { useTakenCoupon } from '@/commerce/checkout/useTakenCoupon'
import { onPageShow } from '@/platform/page'
import { addressCopy, type AddressCopy } from '@/utils/addressCopy'
import { toFen } from '@/utils/money'
import { sameId } from '@/utils/sameId'

const copied = ['receivePerson', 'receivePhone', 'receiveAddress', 'receiveAddressDetail'] as const

/** Where an order goes, and what that costs. An address counts once its freight is known. */
export function useDelivery(order: Ref<PersonalStoreOrderDraft | undefined>) {
  const heading = shallowRef<AddressCopy>()
  const { takeCoupon, checkCoupon } = useTakenCoupon(order)
  const receiver = computed(() => heading.value ?? (order.value as Partial<AddressCopy> | undefined) ?? {})

  /** With the freight for there, or not at all. Only the newest choice counts. */
  async function head(chosen: AddressCopy) {
    heading.value = chosen
    const isNewest = () => heading.value === chosen
    try {
      const { data: freight } = await resetPostageAmountPersonalStoreOrder({ ...order.value!, ...chosen })
      if (!isNewest()) return
      Object.assign(order.value!, chosen, sumsWith(toFen(freight)))
      checkCoupon(toFen(order.value!.totalAmount))
    } catch (reason) {
      if (isNewest()) toastTimeout(reason, '运费计算超时，请重新选择地址')
    } finally {
      if (isNewest()) heading.value = undefined
    }
  }

  const sendTo = (address: ReceiveAddress) => head(addressCopy(address))

  /** Where addresses are chosen they are corrected, too: whoever just goes back has the corrected one on the order. */
  onPageShow(async ({ returning }) => {
    const addresses = returning && (await selectReceiveAddress().catch(() => undefined))?.data
    const shown = order.value
    if (!addresses || !shown || heading.value) return
    const address = addresses.find(({ id }) => sameId(id, shown.addressId))
    const now = address && addressCopy(address)
    if (now && copied.some((field) => now[field] !== shown[field])) void head(now)
  })

  /** The seller has changed the freight meanwhile. */
  function askAgain() {
    const { addressId, receivePerson, receivePhone, receiveAddress, receiveAddressDetail } =
      order.value as PersonalStoreOrderDraft & AddressCopy
    return head({ addressId, receivePerson, receivePhone, receiveAddress, receiveAddressDetail })
  }

  function sumsWith(freight: number): Partial<PersonalStoreOrderDraft> {
    const total = toFen(order.value!.totalAmount) - toFen(order.value!.postageAmount) + freight
    return { totalAmount: total / 100, postageAmount: freight / 100 }
  }

  return { receiver, isAsking: computed(() => !!heading.value), sendTo, askAgain, takeCoupon }
}
