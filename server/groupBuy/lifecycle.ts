import { dispatchState, groupBuyState, groupOrderState } from '../../src/utils/codes'
import { Refusal, type Town } from '../core'
import { wholeSecond } from '../core/time'
import { dispatchOf } from './dispatches'
import { cancelDispatch } from './dispatching'
import { checkEndAhead } from './grouponForm'
import type { GroupBuyRow } from './groupBuys'
import { closeOrder, groupOrders, isLive, linesOf, openOrdersOf, settleOrders } from './orders'
import { settleGroupBuy } from './settleGroupBuy'
import { waitingTransfer, withdraw } from './transfers'

const { open, closed, takenDown, abandoned } = groupBuyState

/** From one state to another; who comes second finds it done. */
function move(town: Town, groupBuy: GroupBuyRow, from: number, to: number) {
  const { status } = settleGroupBuy(groupBuy, town.clock.now())
  if (status === to) return
  if (status !== from) throw new Refusal('拼团状态已变化，请刷新后重试')
  groupBuy.status = to
}

export const takeDown = (town: Town, groupBuy: GroupBuyRow) => move(town, groupBuy, open, takenDown)

export function putBack(town: Town, groupBuy: GroupBuyRow) {
  const now = town.clock.now()
  const { status } = settleGroupBuy(groupBuy, now)
  if (status === closed) throw new Refusal('拼团已截团')
  if (status === takenDown) checkEndAhead(groupBuy, now)
  move(town, groupBuy, takenDown, open)
}

export function endNow(town: Town, groupBuy: GroupBuyRow) {
  move(town, groupBuy, open, closed)
  groupBuy.endTime = Math.min(groupBuy.endTime ?? Infinity, wholeSecond(town.clock.now()))
}

/** Whose buyers still have something to pay. */
export function unpaidOrdersOf(town: Town, groupBuy: GroupBuyRow) {
  settleOrders(town)
  const { unpaid, restDue } = groupOrderState
  return openOrdersOf(town.db, groupBuy.id).filter(({ status }) => status === unpaid || status === restDue)
}

/**
 * Calls the whole thing off: what was paid online goes back, and nobody pays for a parcel with its goods any more.
 * Answers the orders and parcels that this has ended.
 */
export function abort(town: Town, groupBuy: GroupBuyRow) {
  const { db, clock } = town
  if (settleGroupBuy(groupBuy, clock.now()).status === abandoned) return { orders: [], parcels: [] }
  settleOrders(town)
  const orders = db(groupOrders).filter((order) => order.grouponId === groupBuy.id && isLive(order))
  const lines = orders.flatMap(({ id }) => linesOf(db, id))
  const parcels = [...new Set(lines.flatMap((line) => dispatchOf(db, line) ?? []))]
  // Of an order that is still in stock, some goods may be on their way.
  const isSent =
    orders.some(({ status }) => status >= groupOrderState.toShip) ||
    parcels.some(({ status }) => status !== dispatchState.unpaid)
  if (isSent) throw new Refusal('已有订单在发货或已完成，不能流团')
  for (const parcel of parcels) cancelDispatch(town, parcel)
  for (const order of orders) {
    closeOrder(town, order, groupOrderState.cancelled)
    withdraw(waitingTransfer(db, order.id))
  }
  groupBuy.status = abandoned
  return { orders, parcels }
}
