import { notifyAbout } from '../chat/notifyAbout'
import type { ChatPlace } from '../chat/rules'
import type { SignedInCall } from '../commerce/catalogue'
import { refundWords } from '../commerce/refundWords'
import type { Db } from '../core'
import { costOfDispatch, type DispatchRow } from './dispatches'
import { findGroupBuy } from './staff'
import { paidFor, type GroupOrderRow } from './orders'

/** Not of an order of their own. */
export function tellLeader(place: ChatPlace, order: GroupOrderRow, content: string) {
  const { ownerId, title } = findGroupBuy(place.db, order.grouponId)
  if (order.userId === ownerId) return
  notifyAbout(place, 'groupOrder', order.id, { userId: ownerId, side: 'seller' }, `「${title}」${content}`)
}

export function tellBuyer(call: SignedInCall, order: GroupOrderRow, content: string) {
  if (order.userId === call.user.id) return
  const { title } = findGroupBuy(call.db, order.grouponId)
  notifyAbout(call, 'groupOrder', order.id, { userId: order.userId, side: 'member' }, `「${title}」${content}`)
}

/** Tells the side that didn't act. `toBuyer` is for them alone. */
export const tellOther = (call: SignedInCall, order: GroupOrderRow, content: string, toBuyer = '') =>
  order.userId === call.user.id ? tellLeader(call, order, content) : tellBuyer(call, order, content + toBuyer)

/** Not of a parcel to themselves. */
export function tellSender(place: ChatPlace, { id, userId, ownerId }: DispatchRow, content: string) {
  if (userId !== ownerId) notifyAbout(place, 'dispatch', id, { userId: ownerId, side: 'seller' }, content)
}

export function tellOtherOfParcel(call: SignedInCall, dispatch: DispatchRow, content: string, toBuyer = '') {
  const { id, userId, ownerId, deliveryNo } = dispatch
  const isOwn = userId === call.user.id
  const to = isOwn ? { userId: ownerId, side: 'seller' as const } : { userId, side: 'member' as const }
  if (to.userId === call.user.id) return
  notifyAbout(call, 'dispatch', id, to, `排发订单${deliveryNo}${content}${isOwn ? '' : toBuyer}`)
}

export const unpaidWords = '还没有付款，请及时支付'

const leader = '团长'

export const refundOf = (db: Db, order: GroupOrderRow) => refundWords(paidFor(db, order), order, leader)

export const refundOfParcel = (dispatch: DispatchRow) =>
  refundWords(dispatch.paidAt === undefined ? 0 : costOfDispatch(dispatch), dispatch, leader)
