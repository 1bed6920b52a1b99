import type { DispatchGroup, GrouponDeliveryOrder } from '@/api/grouponDeliveryOrder'
import { collection, dispatchPayment, dispatchState } from '@/utils/codes'
import { dueOf, toFen } from '@/utils/money'

const { due, paying, paid, failed, timedOut, refundAgain } = dispatchPayment
const open: number[] = [due, paying, failed, timedOut]
const begun: number[] = [due, paying]
const { unpaid, toShip, cancelled } = dispatchState

/**
 * Whether money can still be sent. A payment that failed is tried again until the parcel is called off; on the leader's
 * own codes nobody here sees what has arrived, so that is open until they ship.
 */
export function isPayable({ deliveryStatus = unpaid, payStatus, paymentType }: GrouponDeliveryOrder) {
  if (deliveryStatus === unpaid) return open.includes(payStatus)
  return deliveryStatus === toShip && begun.includes(payStatus) && paymentType === collection.ownCodes
}

/** Whether the money hasn't come, also where it is too late for it. Nobody owes any for what was called off. */
export const isDue = (parcel: GrouponDeliveryOrder) =>
  isPayable(parcel) || (begun.includes(parcel.payStatus) && parcel.deliveryStatus !== cancelled)

/** What is to be paid, the coupon taken off. */
export const dueFor = ({ totalAmount, couponAmount }: GrouponDeliveryOrder) =>
  dueOf(toFen(totalAmount), toFen(couponAmount))

/** What has been paid. It went back with a parcel that was called off, unless that refund got lost. */
export function paidFor({ deliveryStatus, payStatus, paidAmount }: GrouponDeliveryOrder) {
  const amount = toFen(paidAmount)
  if (!amount && payStatus !== paid) return undefined
  const isBack = deliveryStatus === cancelled && payStatus !== refundAgain
  return { label: isBack ? '已退款：' : '已付：', amount }
}

export const piecesIn = (groups: readonly DispatchGroup[] | null | undefined) =>
  (groups ?? [])
    .flatMap((group) => group.pendingDeliveryDto ?? [])
    .reduce((sum, { quantity }) => sum + Number(quantity), 0)
