import { notifyAbout } from '../chat/notifyAbout'
import type { ChatPlace } from '../chat/rules'
import type { SignedInCall } from '../commerce/catalogue'
import { endedWords, refundWords } from '../commerce/refundWords'
import { findStore, sellersOf } from './staff'
import { paidOf, type StoreOrderRow } from './orders'
import { storeOf } from './orderRecord'

/** Not of an order of their own. */
export function tellSellers(place: ChatPlace, order: StoreOrderRow, content: string) {
  const { name } = findStore(place.db, order.storeId)
  for (const userId of sellersOf(place.db, order.storeId)) {
    if (userId === order.userId) continue
    notifyAbout(place, 'storeOrder', order.id, { userId, side: 'seller' }, `「${name}」${content}`)
  }
}

export const paidWords = '有新的付款订单，请及时发货'

export function tellBuyer(place: ChatPlace, order: StoreOrderRow, content: string) {
  const about = `「${storeOf(place.db, order.storeId).storeName}」订单${order.orderNo}`
  notifyAbout(place, 'storeOrder', order.id, { userId: order.userId, side: 'member' }, about + content)
}

/** Tells the side that didn't act. */
export const tellOther = (call: SignedInCall, order: StoreOrderRow, content: string) =>
  order.userId === call.user.id
    ? tellSellers(call, order, `订单${order.orderNo}${content}`)
    : tellBuyer(call, order, content)

const seller = '店长'

export const tellEnded = (place: ChatPlace, order: StoreOrderRow) =>
  tellBuyer(place, order, endedWords('店铺', order, seller))

/** Tells the side that didn't end an order, and what becomes of the money. */
export function tellCancelled(call: SignedInCall, order: StoreOrderRow) {
  const reader = order.userId === call.user.id ? 'seller' : 'buyer'
  tellOther(call, order, `已取消${refundWords(paidOf(order), order, seller, reader)}`)
}
