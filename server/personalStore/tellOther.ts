import { notifyAbout } from '../chat/notifyAbout'
import type { SignedInCall } from '../commerce/catalogue'
import { refundWords } from '../commerce/refundWords'
import { findStore } from './helpers'
import { paidOf, type StoreOrderRow } from './orders'
import { storeOf } from './orderRecord'

const about = ({ db }: SignedInCall, { storeId, orderNo }: StoreOrderRow, content: string) =>
  `「${storeOf(db, storeId).storeName}」订单${orderNo}${content}`

export const tellBuyer = (call: SignedInCall, order: StoreOrderRow, content: string) =>
  notifyAbout(call, 'storeOrder', order.id, { userId: order.userId, side: 'member' }, about(call, order, content))

/** Tells the side that didn't act. `toBuyer` is for them alone. */
export function tellOther(call: SignedInCall, order: StoreOrderRow, content: string, toBuyer = '') {
  if (order.userId !== call.user.id) return tellBuyer(call, order, content + toBuyer)
  const { ownerId: userId } = findStore(call.db, order.storeId)
  return notifyAbout(call, 'storeOrder', order.id, { userId, side: 'seller' }, about(call, order, content))
}

export const refundOf = (order: StoreOrderRow) => refundWords(paidOf(order), order, '店主')
