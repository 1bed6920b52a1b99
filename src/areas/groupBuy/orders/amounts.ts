import type { GrouponOrderPay } from '@/api/grouponOrderPay'
import { paymentKind, paymentState } from '@/utils/codes'
import { dueOf, sumOf, toFen, type Fen } from '@/utils/money'

interface Payments {
  grouponOrderPayDtos?: GrouponOrderPay[]
  payParams?: GrouponOrderPay[]
}

export const isDue = ({ status }: GrouponOrderPay) => status === paymentState.due
export const isPaid = ({ status }: GrouponOrderPay) => status === paymentState.paid

/** A coupon worth more than a payment gives nothing back. */
export const dueIn = ({ totalAmount, discounts }: GrouponOrderPay) => dueOf(toFen(totalAmount), toFen(discounts))

/** Lists bring them under a name of their own. */
export const paymentsOf = ({ grouponOrderPayDtos, payParams }: Payments) =>
  (payParams?.length ? payParams : grouponOrderPayDtos) ?? []

/** What an order costs now. */
export const dueNow = (order: Payments) => sumOf(paymentsOf(order).filter(isDue), dueIn)

/** What a payment adds to its order: money that went back takes away, and so does a difference that hasn't begun. */
export function signedAmount(node: GrouponOrderPay): Fen {
  const total = toFen(node.totalAmount)
  if (node.type === paymentKind.refund) return -total
  if (node.type === paymentKind.difference) return isDue(node) || isPaid(node) ? total : -total
  return dueIn(node)
}
