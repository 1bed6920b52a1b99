import { computed, shallowRef } from 'vue'
import {
  addGrouponDeliveryOrder,
  copyAddressGrouponDeliveryOrder,
  getForUserGrouponDeliveryOrder,
  resetFreightAmountGrouponDeliveryOrder,
  type GrouponDeliveryOrder,
} from '@/api/grouponDeliveryOrder'
import type { DiscountCoupon } from '@/api/discountCoupon'
import type { ReceiveAddress } from '@/api/receiveAddress'
import type { ApiResponse } from '@/api/request'
import { toastTimeout } from '@/api/reasonText'
import { useRecord } from '@/composables/useRecord'
import { addressCopy, type AddressCopy } from '@/utils/addressCopy'
import { collection } from '@/utils/codes'
import { plainYuan, toFen } from '@/utils/money'
import { getPhoneType } from '@/utils/payment'

/** Addresses say nothing but ids and texts; a broken one in the page's address is no draft. */
function readDraft(data: string): GrouponDeliveryOrder | undefined {
  try {
    const draft = JSON.parse(data) as GrouponDeliveryOrder | null
    return Array.isArray(draft?.groupDtoList) ? draft : undefined
  } catch {
    return undefined
  }
}

/** A parcel: a draft that comes with the page, or a saved one. */
export function useDispatch({ id, data }: { id?: string; data?: string }) {
  const { data: dispatch, ...record } = useRecord<GrouponDeliveryOrder | undefined>(async () => {
    if (id) {
      const answer = await getForUserGrouponDeliveryOrder(id)
      void copyAddressGrouponDeliveryOrder(id).then(({ data: address }) => takeOver(address), () => undefined) // prettier-ignore
      return answer
    }
    const draft = readDraft(data ?? '')
    if (!draft) throw new Error('排发订单不存在')
    return { data: draft } as ApiResponse<GrouponDeliveryOrder>
  })

  /** What the server has kept of the address stands above what lists say, unless another has been chosen by now. */
  function takeOver(address: Partial<AddressCopy> | null) {
    if (heading.value || isMoved) return
    const kept = Object.entries(address ?? {}).filter(([, value]) => value)
    if (dispatch.value) Object.assign(dispatch.value, Object.fromEntries(kept))
  }

  let isMoved = false
  /** Where the parcel is to go while the freight for there is on its way. */
  const heading = shallowRef<AddressCopy>()
  const shown = computed(() => dispatch.value && { ...dispatch.value, ...heading.value })

  /** Sends the parcel elsewhere: with the freight for there, or not at all. Only the newest choice counts. */
  async function sendTo(address: ReceiveAddress) {
    const chosen = addressCopy(address)
    heading.value = chosen
    const isNewest = () => heading.value === chosen
    try {
      const { data: freight } = await resetFreightAmountGrouponDeliveryOrder({ ...dispatch.value!, ...chosen })
      if (!isNewest()) return
      const changed = { ...dispatch.value!, ...chosen, ...sumsWith(toFen(freight)) }
      // Paid by code, it has been saved long ago: another address has to be saved, too.
      const isSaved = changed.id && Number(changed.paymentType) === collection.ownCodes
      if (isSaved) await addGrouponDeliveryOrder({ ...changed, phoneType: getPhoneType(), payType: 1 })
      if (!isNewest()) return
      isMoved = true
      Object.assign(dispatch.value!, changed)
    } catch (reason) {
      if (isNewest()) toastTimeout(reason)
    } finally {
      if (isNewest()) heading.value = undefined
    }
  }

  function sumsWith(freight: number): Partial<GrouponDeliveryOrder> {
    const { totalAmount, freightAmount } = dispatch.value!
    return {
      totalAmount: plainYuan(toFen(totalAmount) - toFen(freightAmount) + freight),
      freightAmount: plainYuan(freight),
      ...(freight < couponFrom && { couponId: null, couponAmount: 0 }),
    }
  }

  /** From how much freight on the chosen coupon counts, in fen. */
  let couponFrom = 0
  function takeCoupon({ id: couponId, amount, limitAmount }: DiscountCoupon) {
    couponFrom = toFen(limitAmount)
    Object.assign(dispatch.value!, { couponId, couponAmount: amount })
  }

  return { dispatch, shown, ...record, isAsking: computed(() => !!heading.value), sendTo, takeCoupon }
}
