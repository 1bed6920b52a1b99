import { collection, groupOrderState } from '../../src/utils/codes'
import { notifyAbout, remind } from '../chat/notifyAbout'
import type { ChatPlace } from '../chat/rules'
import type { SignedInCall } from '../commerce/catalogue'
import { restDueWords } from '../commerce/dueNews'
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

export const remindToAskForGoods = (call: SignedInCall, order: GroupOrderRow) =>
  remind(tellBuyer, call, order, '的订单可以排发了')

/** Tells a buyer what their order waits for from now on: another payment, or that they ask for their goods. */
export function tellNextStep(call: SignedInCall, order: GroupOrderRow) {
  if (order.status === groupOrderState.toDispatch) remindToAskForGoods(call, order)
  else tellBuyer(call, order, restDueWords)
}

/** Tells the side that didn't act. */
export const tellOther = (call: SignedInCall, order: GroupOrderRow, content: string) =>
  order.userId === call.user.id ? tellLeader(call, order, content) : tellBuyer(call, order, content)

/** Not of a parcel to themselves. */
export function tellSender(place: ChatPlace, { id, userId, ownerId }: DispatchRow, content: string) {
  if (userId !== ownerId) notifyAbout(place, 'dispatch', id, { userId: ownerId, side: 'seller' }, content)
}

export function tellOtherOfParcel(call: SignedInCall, dispatch: DispatchRow, content: string) {
  const { id, userId, ownerId, deliveryNo } = dispatch
  const isOwn = userId === call.user.id
  const to = isOwn ? { userId: ownerId, side: 'seller' as const } : { userId, side: 'member' as const }
  if (to.userId === call.user.id) return
  notifyAbout(call, 'dispatch', id, to, `排发订单${deliveryNo}${content}`)
}

const leader = '团长'

export const refundOf = (db: Db, order: GroupOrderRow, reader?: 'seller' | 'buyer') =>
  refundWords(paidFor(db, order), order, leader, reader)

/** Tells the side that didn't end an order, and what becomes of the money. */
export const tellCancelled = (call: SignedInCall, order: GroupOrderRow) =>
  tellOther(call, order, `的订单已取消${refundOf(call.db, order, order.userId === call.user.id ? 'seller' : 'buyer')}`)

export function tellParcelCancelled(call: SignedInCall, dispatch: DispatchRow) {
  // Nobody here sees whether the freight has arrived on its leader's codes.
  const mayBePaid = dispatch.paidAt !== undefined || dispatch.paymentType === collection.ownCodes
  const reader = dispatch.userId === call.user.id ? 'seller' : 'buyer'
  const refund = refundWords(mayBePaid ? costOfDispatch(dispatch) : 0, dispatch, leader, reader)
  tellOtherOfParcel(call, dispatch, `已取消${refund}`)
}
