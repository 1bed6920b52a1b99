import { storedList } from '@/utils/changeStored'
import { collection } from '@/utils/codes'
import type { Fen } from '@/utils/money'
import type { AnyOrder, OrderKind } from './orderKind'

/** What went back to the buyer when an order ended. */
export const wentBack = <Order extends AnyOrder>(
  { states, paid }: Pick<OrderKind<Order, never, never>, 'states' | 'paid'>,
  order: Order,
): Fen => (states[order.status]?.isOver && order.paymentType === collection.platform ? (paid?.(order) ?? 0) : 0)

/** How something was paid for; a whole group-buy has no proofs of its own. */
type Collected = { paymentType?: number | null } & Pick<AnyOrder, 'payCertificatePic'>

/**
 * Whether only the seller can give money back: it went to their own codes. Who has sent a proof has paid, also where
 * nobody has looked at it yet.
 */
export const isWithSeller = ({ paymentType, payCertificatePic }: Collected, isPaid: boolean) =>
  paymentType === collection.ownCodes && (isPaid || storedList(payCertificatePic).length > 0)

export const refundFrom = (seller: string) => `退款请联系${seller}`

/** A question to somebody who ends what was bought: its seller, or a buyer who then has to ask that `seller`. */
export function askWithRefund(question: string, bought: Collected, isPaid: boolean, seller?: string | false) {
  if (!isWithSeller(bought, isPaid)) return question
  return `${question}\n${seller ? refundFrom(seller) : '买家已付的款项请您自行退还'}`
}

/** Whether the buyer of an order that is over has to ask its seller for their money. */
export const isOwedBySeller = <Order extends AnyOrder>(
  { states, pay, paid }: Pick<OrderKind<Order, never, never>, 'states' | 'pay' | 'paid'>,
  order: Order,
) => Boolean(states[order.status]?.isOver) && isWithSeller(order, Boolean(pay.made?.(order).length || paid?.(order)))

/** Whom the buyer of an order that is over asks for money on the seller's own codes, also where nobody knows of any. */
export function whomToAsk<Order extends AnyOrder>(
  kind: Pick<OrderKind<Order, never, never>, 'states' | 'pay' | 'paid' | 'seller'>,
  order: Order,
) {
  if (isOwedBySeller(kind, order)) return refundFrom(kind.seller)
  const mayBePaid = order.paymentType === collection.ownCodes && kind.pay.isAsked?.(order) !== false
  return kind.states[order.status]?.isOver && mayBePaid ? `如已付款，请联系${kind.seller}` : ''
}
