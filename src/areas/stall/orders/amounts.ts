import type { BoothOrder } from '@/api/boothOrder'
import { wentBack } from '@/commerce/orders/refunds'
import { collection, stallOrderState } from '@/utils/codes'
import { dueOf, plainYuan, toFen, type Fen } from '@/utils/money'
import { stallOrders } from './kind'

const { unpaid, toVerify, timedOut, cancelled, verified, done } = stallOrderState
const afterPayment: number[] = [toVerify, verified, done]
const beforeIt: number[] = [unpaid, timedOut, cancelled, done]

const sum = (name: string, amount: Fen, isOpen = false) => [{ name, amount: plainYuan(amount), isOpen }]

const due = ({ status, totalAmount, couponAmount }: BoothOrder) =>
  sum('需付:', dueOf(toFen(totalAmount), toFen(couponAmount)), status === unpaid)
const paidSum = ({ status, payAmount }: BoothOrder) =>
  afterPayment.includes(status) && payAmount != null ? sum('已付:', toFen(payAmount)) : []
const dueSum = (order: BoothOrder) => (beforeIt.includes(order.status) ? due(order) : [])
const income = ({ totalAmount }: BoothOrder) => sum('实收:', toFen(totalAmount))
const received = (order: BoothOrder) => (afterPayment.includes(order.status) ? income(order) : [])
function back(order: BoothOrder) {
  const amount = wentBack(stallOrders, order)
  return amount ? sum('原路退回', amount) : []
}

/** What came to the seller's own codes stays there when the order ends: only they can give it back. */
const isStillThere = ({ status, paymentType, payAmount }: BoothOrder) =>
  Boolean(stallOrders.states[status]?.isOver) && paymentType === collection.ownCodes && toFen(payAmount) > 0

/** The money beneath an order, in yuan, as each list tells it. */
export const allSums = (order: BoothOrder) => [...paidSum(order), ...dueSum(order), ...received(order), ...back(order)]
export const sellerSums = (order: BoothOrder) =>
  isStillThere(order) ? income(order) : [...dueSum(order), ...received(order), ...back(order)]
export const buyerSums = (order: BoothOrder) =>
  order.paymentType === collection.platform ? [...paidSum(order), ...dueSum(order), ...back(order)] : due(order)
