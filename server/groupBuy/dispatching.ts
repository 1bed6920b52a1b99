import { collection, dispatchPayment, dispatchState, groupOrderState, moneySource } from '../../src/utils/codes'
import type { Fen } from '../../src/utils/money'
import type { ChatPlace } from '../chat/rules'
import { noRight } from '../commerce/catalogue'
import { freeCoupons } from '../commerce/coupons'
import { bookIncome } from '../commerce/income'
import { costOf } from '../commerce/proposals'
import { Refusal, text, type Db, type Town } from '../core'
import type { Caller } from '../world/people'
import { costOfDispatch, dispatches, type DispatchRow } from './dispatches'
import { follow, linesOf, paidNodesOf } from './orders'
import { linesIn, ordersIn, sends } from './parcelGoods'
import { tellSenders } from './tell'

export function dispatchFor({ db, user }: Caller, id: unknown, side: 'member' | 'leader' | 'either' = 'member') {
  const dispatch = db(dispatches).find(id)
  if (!dispatch) throw new Refusal('排发订单不存在')
  const [isMember, isLeader] = [dispatch.userId === user.id, sends(db, dispatch, user)]
  if (!(side === 'member' ? isMember : side === 'leader' ? isLeader : isMember || isLeader)) throw new Refusal(noRight)
  return dispatch
}

export function followOrders(town: Town, dispatch: DispatchRow) {
  for (const order of ordersIn(town.db, dispatch)) follow(town, order)
}

/** Answers whether the money was for it: not for a parcel that is paid, called off, or costs another sum by now. */
export function payDispatch(town: ChatPlace, dispatch: DispatchRow, amount: Fen) {
  if (amount !== costOfDispatch(dispatch)) return false
  const paidAt = town.clock.now()
  // Its member reads there that the money came and went back.
  if (dispatch.status === dispatchState.cancelled) dispatch.paidAt ??= paidAt
  if (dispatch.status !== dispatchState.unpaid) return false
  Object.assign(dispatch, { status: dispatchState.toShip, payStatus: dispatchPayment.paid, paidAt })
  followOrders(town, dispatch)
  tellSenders(town, dispatch, '有新的排发订单，请及时发货')
  return true
}

export function cancelDispatch(town: Town, dispatch: DispatchRow) {
  if (dispatch.status === dispatchState.cancelled) throw new Refusal('该排发已取消')
  if (dispatch.status > dispatchState.toShip) throw new Refusal('已经发货，不能取消排发')
  // What was paid online goes back at once, and nobody pays any more.
  Object.assign(dispatch, { status: dispatchState.cancelled, payStatus: dispatchPayment.timedOut })
  freeCoupons(town.db, dispatch.id)
  followOrders(town, dispatch)
}

/** Only what waits for its leader can be sent, and only of that they are reminded. */
export function checkToShip({ status }: DispatchRow) {
  if (status === dispatchState.cancelled) throw new Refusal('该排发已取消，不能发货')
  if (status === dispatchState.unpaid) throw new Refusal('该排发还没有付款')
  if (status !== dispatchState.toShip) throw new Refusal('该排发已经发货')
}

const addressFields = ['addressId', 'receivePerson', 'receivePhone', 'receiveAddress', 'receiveAddressDetail'] as const

/** Whether a parcel goes where a page says. An address that was corrected since, and chosen again, has the same id. */
export const goesTo = (dispatch: DispatchRow, shown: Record<string, unknown>) =>
  addressFields.every((name) => String(dispatch[name]) === String(shown[name]))

/** Of what is sent only number and carrier count, and where it went: the label is written already. */
export function ship(town: Town, dispatch: DispatchRow, body: Record<string, unknown>) {
  const logisticsNo = text(body.logisticsNo, { name: '快递单号', most: 50 })
  const logisticsCompany = text(body.logisticsCompany, { name: '快递公司', most: 50 })
  // Sent again after a lost answer, it is the same parcel.
  if (dispatch.status === dispatchState.shipped && dispatch.logisticsNo === logisticsNo) return false
  checkToShip(dispatch)
  if (!goesTo(dispatch, body)) throw new Refusal('收货地址已变更，请重新确认')
  const now = town.clock.now()
  Object.assign(dispatch, {
    logisticsNo,
    logisticsCompany,
    status: dispatchState.shipped,
    shippedAt: now,
    payStatus: dispatchPayment.paid,
    paidAt: dispatch.paidAt ?? now,
    tracking: [{ time: now, context: '商家已发货，等待揽收' }],
  })
  followOrders(town, dispatch)
  return true
}

/**
 * What was paid online for the goods of a parcel, its freight and its storage is its leader's now. Answers false for a
 * repeat.
 */
export function receive(town: Town, dispatch: DispatchRow) {
  const { db } = town
  const { shipped, received, done } = dispatchState
  if (dispatch.status === done) return false
  if (dispatch.status !== shipped && dispatch.status !== received) throw new Refusal('还没有发货')
  dispatch.status = done
  followOrders(town, dispatch)
  if (dispatch.paymentType !== collection.platform) return true
  const goods = costOf(linesIn(db, dispatch))
  const finished = ordersIn(db, dispatch).filter(({ status }) => status === groupOrderState.done)
  const surcharges = finished.reduce((sum, { id }) => sum + surchargesOf(db, id), 0)
  bookIncome(town, {
    userId: dispatch.ownerId,
    originType: moneySource.dispatch,
    originId: dispatch.id,
    originOrderNo: dispatch.deliveryNo,
    amount: goods + surcharges + dispatch.freight + dispatch.storageFee,
  })
  return true
}

/** What an order cost beyond its goods; it comes with the last of them. */
function surchargesOf(db: Db, orderId: number) {
  const paid = paidNodesOf(db, orderId).reduce((sum, { amount }) => sum + amount, 0)
  return Math.max(0, paid - costOf(linesOf(db, orderId)))
}
