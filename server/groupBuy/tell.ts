import { collection, groupOrderState } from '../../src/utils/codes'
import { notifyAbout, remind } from '../chat/notifyAbout'
import type { ChatPlace } from '../chat/rules'
import type { SignedInCall } from '../commerce/catalogue'
import { restDueWords } from '../commerce/dueNews'
import { ifPaidWords, refundWords } from '../commerce/refundWords'
import type { Db } from '../core'
import { costOfDispatch, type DispatchRow } from './dispatches'
import { findGroupBuy, sellersOf } from './staff'
import { paidFor, type GroupOrderRow } from './orders'
import { sendersOf } from './parcelGoods'

/** Not of an order of their own. */
export function tellSellers(place: ChatPlace, order: GroupOrderRow, content: string) {
  const { title } = findGroupBuy(place.db, order.grouponId)
  for (const userId of sellersOf(place.db, order.grouponId)) {
    if (userId === order.userId) continue
    notifyAbout(place, 'groupOrder', order.id, { userId, side: 'seller' }, `「${title}」${content}`)
  }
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
  order.userId === call.user.id ? tellSellers(call, order, content) : tellBuyer(call, order, content)

/** Not of a parcel to themselves. */
export function tellSenders(place: ChatPlace, dispatch: DispatchRow, content: string) {
  for (const userId of sendersOf(place.db, dispatch)) {
    if (userId !== dispatch.userId) notifyAbout(place, 'dispatch', dispatch.id, { userId, side: 'seller' }, content)
  }
}

export function tellOtherOfParcel(call: SignedInCall, dispatch: DispatchRow, content: string) {
  const { id, userId, deliveryNo } = dispatch
  const about = `排发订单${deliveryNo}${content}`
  if (userId === call.user.id) tellSenders(call, dispatch, about)
  else notifyAbout(call, 'dispatch', id, { userId, side: 'member' }, about)
}

const leader = '团长'

export const refundOf = (db: Db, order: GroupOrderRow, reader?: 'seller' | 'buyer') =>
  refundWords(paidFor(db, order), order, leader, reader)

/** Tells the side that didn't end an order, and what becomes of the money. */
export const tellCancelled = (call: SignedInCall, order: GroupOrderRow) =>
  tellOther(call, order, `的订单已取消${refundOf(call.db, order, order.userId === call.user.id ? 'seller' : 'buyer')}`)

export function tellParcelCancelled(call: SignedInCall, dispatch: DispatchRow) {
  // Nobody here sees whether the freight has arrived on its leader's codes.
  const isByCodes = dispatch.paymentType === collection.ownCodes
  const cost = isByCodes || dispatch.paidAt !== undefined ? costOfDispatch(dispatch) : 0
  const reader = dispatch.userId === call.user.id ? 'seller' : 'buyer'
  const isUnproven = isByCodes && cost > 0 && !dispatch.vouchers.length
  const refund = isUnproven && reader === 'buyer' ? ifPaidWords(leader) : refundWords(cost, dispatch, leader, reader)
  tellOtherOfParcel(call, dispatch, `已取消${refund}`)
}
