import { stallOrderState, stallState } from '../../src/utils/codes'
import { Refusal, type Town } from '../core'
import { closeOrder, ordersOf, type StallOrderRow } from './orders'
import { settleStalls } from './queue'
import type { StallRow } from './stalls'

const { waiting, open: opened, closed, ended } = stallState

/** From one state to another; who comes second finds it done. The queue is told before and after: its turns stop and go on. */
function move(town: Town, stall: StallRow, from: number[], to: number) {
  settleStalls(town)
  if (stall.status === to) return
  if (stall.status === ended) throw new Refusal('摊位已结束，无法再次开摊收摊')
  if (!from.includes(stall.status)) throw new Refusal(to === opened ? '摊位还没有发布' : '摊位还没有开摊')
  Object.assign(stall, { status: to, statusSince: town.clock.now() })
  settleStalls(town)
}

export const open = (town: Town, stall: StallRow) => move(town, stall, [waiting, closed], opened)
export const close = (town: Town, stall: StallRow) => move(town, stall, [opened], closed)

/** For good: nobody is asked any more to pay there. Answers the orders that this has closed. */
export function end(town: Town, stall: StallRow) {
  const { db, clock } = town
  settleStalls(town)
  Object.assign(stall, { status: ended, statusSince: clock.now() })
  const isUnpaid = ({ status, vouchers }: StallOrderRow) => status === stallOrderState.unpaid && !vouchers.length
  const orders = ordersOf(db, stall.id).filter(isUnpaid)
  for (const order of orders) closeOrder(db, order, stallOrderState.cancelled)
  settleStalls(town)
  return orders
}
