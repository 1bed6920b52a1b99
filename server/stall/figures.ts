import type { BoothCenterStatistic, BoothFigures } from '../../src/api/booth'
import type { BoothOrderFigures } from '../../src/api/boothOrder'
import { memberRole, stallOrderState, stallState } from '../../src/utils/codes'
import type { Town } from '../core'
import { dueFor, isLive, ordersOf } from './orders'
import { settleStalls } from './queue'
import { roleIn } from './staff'
import { isShown } from './stallForm'
import { stalls } from './stalls'
import { visitedBy } from './visits'
import type { Person } from '../world/people'

/** What has been paid and kept: money for cancelled orders goes back. */
export function paidFigures(town: Town, stallId: number): BoothFigures {
  settleStalls(town)
  const paid = ordersOf(town.db, stallId).filter((order) => isLive(order) && order.paidAt !== undefined)
  return {
    boothNum: new Set(paid.map(({ userId }) => userId)).size,
    boothMoney: paid.reduce((sum, order) => sum + dueFor(order), 0) / 100,
    orderNum: paid.length,
  }
}

export function orderFigures(town: Town, stallId: number): BoothOrderFigures {
  settleStalls(town)
  const orders = ordersOf(town.db, stallId)
  const count = (state: number) => orders.filter(({ status }) => status === state).length
  return {
    total: orders.length,
    waitPayCount: count(stallOrderState.unpaid),
    waitChargeOff: count(stallOrderState.toVerify),
    waitReceive: count(stallOrderState.verified),
  }
}

/** How many stalls somebody has been to, or helps to run. */
export function centerFigures(town: Town, user: Person, mode: number): BoothCenterStatistic {
  const { db } = town
  settleStalls(town)
  if (!mode) {
    const visits = visitedBy(db, user)
    return { visited: db(stalls).filter((stall) => isShown(stall) && visits.has(stall.id)).length }
  }
  const run = db(stalls).filter((stall) => isShown(stall) && roleIn(db, stall, user).role !== memberRole.member)
  const count = (state: number) => run.filter(({ status }) => status === state).length
  const { open, closed, ended } = stallState
  return { open: count(open), close: count(closed), completed: count(ended) }
}
