import { notifyAbout } from '../chat/notifyAbout'
import type { ChatPlace } from '../chat/rules'
import type { SignedInCall } from '../commerce/catalogue'
import { refundWords } from '../commerce/refundWords'
import { findStore } from './staff'
import { paidOf, type StoreOrderRow } from './orders'
import { storeOf } from './orderRecord'

export function tellOwner(place: ChatPlace, order: StoreOrderRow, content: string) {
  const { ownerId: userId, name } = findStore(place.db, order.storeId)
  notifyAbout(place, 'storeOrder', order.id, { userId, side: 'seller' }, `「${name}」${content}`)
}

export const paidWords = '有新的付款订单，请及时发货'

export function tellBuyer(place: ChatPlace, order: StoreOrderRow, content: string) {
  const about = `「${storeOf(place.db, order.storeId).storeName}」订单${order.orderNo}`
  notifyAbout(place, 'storeOrder', order.id, { userId: order.userId, side: 'member' }, about + content)
}

/** Tells the side that didn't act. `toBuyer` is for them alone. */
export const tellOther = (call: SignedInCall, order: StoreOrderRow, content: string, toBuyer = '') =>
  order.userId === call.user.id
    ? tellOwner(call, order, `订单${order.orderNo}${content}`)
    : tellBuyer(call, order, content + toBuyer)

export const refundOf = (order: StoreOrderRow) => refundWords(paidOf(order), order, '店主')
