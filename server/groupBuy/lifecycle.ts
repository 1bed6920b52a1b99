import { groupBuyState, groupOrderState } from '../../src/utils/codes'
import { Refusal, type Town } from '../core'
import type { GroupBuyRow } from './groupBuys'
import { closeOrder, isLive, openOrdersOf, settleOrders, type GroupOrderRow } from './orders'
import { settleGroupBuy } from './settleGroupBuy'

const { open, closed, takenDown, abandoned } = groupBuyState

const stateNames: Record<number, string> = { [open]: '进行中', [takenDown]: '已下架' }

/** From one state to another; who comes second finds it done. */
function move(town: Town, groupBuy: GroupBuyRow, from: number, to: number) {
  const { status } = settleGroupBuy(groupBuy, town.clock.now())
  if (status === to) return
  if (status !== from) throw new Refusal(`拼团不在${stateNames[from]}状态`)
  groupBuy.status = to
}

export const takeDown = (town: Town, groupBuy: GroupBuyRow) => move(town, groupBuy, open, takenDown)

/** Its time may have run out meanwhile. */
export function putBack(town: Town, groupBuy: GroupBuyRow) {
  if (settleGroupBuy(groupBuy, town.clock.now()).status === closed) throw new Refusal('拼团已截团')
  move(town, groupBuy, takenDown, open)
  settleGroupBuy(groupBuy, town.clock.now())
}

export function endNow(town: Town, groupBuy: GroupBuyRow) {
  move(town, groupBuy, open, closed)
  groupBuy.endTime = Math.min(groupBuy.endTime ?? Infinity, town.clock.now())
}

/** Whose buyers still have something to pay. */
export function unpaidOrdersOf(town: Town, groupBuy: GroupBuyRow) {
  settleOrders(town)
  const { unpaid, restDue } = groupOrderState
  return openOrdersOf(town.db, groupBuy.id).filter(({ status }) => status === unpaid || status === restDue)
}

/** Calls the whole thing off: what was paid online goes back. Answers the orders that this has closed. */
export function abort(town: Town, groupBuy: GroupBuyRow): GroupOrderRow[] {
  if (settleGroupBuy(groupBuy, town.clock.now()).status === abandoned) return []
  const orders = openOrdersOf(town.db, groupBuy.id).filter(isLive)
  if (orders.some(({ status }) => status >= groupOrderState.toShip)) throw new Refusal('已有订单在发货，不能流团')
  for (const order of orders) closeOrder(town, order, groupOrderState.cancelled)
  groupBuy.status = abandoned
  return orders
}
