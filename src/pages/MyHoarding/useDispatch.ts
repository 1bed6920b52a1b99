import { ref } from 'vue'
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

  /** What the server has kept of the address stands above what lists say. */
  function takeOver(address: Partial<AddressCopy> | null) {
    const kept = Object.entries(address ?? {}).filter(([, value]) => value)
    if (dispatch.value) Object.assign(dispatch.value, Object.fromEntries(kept))
  }

  /** The newest question for freight; only its answer counts. */
  let asked = 0
  const isAsking = ref(false)

  /** Sends the parcel elsewhere: with the freight for there, or not at all. */
  async function sendTo(address: ReceiveAddress) {
    const current = dispatch.value!
    const question = ++asked
    const before = asked === question && !isAsking.value ? { ...current } : lastKnown!
    lastKnown = before
    Object.assign(current, addressCopy(address))
    isAsking.value = true
    try {
      const { data: freight } = await resetFreightAmountGrouponDeliveryOrder({ ...current })
      if (question !== asked) return
      setFreight(before, toFen(freight))
      // Paid by code, it has been saved long ago: another address has to be saved, too.
      const isSaved = current.id && Number(current.paymentType) === collection.ownCodes
      if (isSaved) await addGrouponDeliveryOrder({ ...current, phoneType: getPhoneType(), payType: 1 })
    } catch (reason) {
      if (question !== asked) return
      toastTimeout(reason)
      Object.assign(current, before)
    } finally {
      if (question === asked) isAsking.value = false
    }
  }
  let lastKnown: GrouponDeliveryOrder | undefined

  function setFreight(before: GrouponDeliveryOrder, freight: number) {
    const current = dispatch.value!
    current.totalAmount = plainYuan(toFen(before.totalAmount) - toFen(before.freightAmount) + freight)
    current.freightAmount = plainYuan(freight)
    if (freight < couponFrom) Object.assign(current, { couponId: null, couponAmount: 0 })
  }

  /** From how much freight on the chosen coupon counts, in fen. */
  let couponFrom = 0
  function takeCoupon({ id: couponId, amount, limitAmount }: DiscountCoupon) {
    couponFrom = toFen(limitAmount)
    Object.assign(dispatch.value!, { couponId, couponAmount: amount })
  }

  return { dispatch, ...record, isAsking, sendTo, takeCoupon }
}
