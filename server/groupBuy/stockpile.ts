import { groupOrderState } from '../../src/utils/codes'
import type { Fen } from '../../src/utils/money'
import type { Db, Town } from '../core'
import { dispatchOf } from './dispatches'
import { findGroupBuy } from './helpers'
import { groupOrders, linesOf, type GroupOrderLine, type GroupOrderRow } from './orders'

const day = 24 * 3600_000
const withFee = 2

/** How long a goods has been kept, and what that costs. */
export function storageOf({ db, clock }: Town, line: GroupOrderLine, order: GroupOrderRow) {
  const { stockpileType, stockpileLimit = 0, stockpilePrice = 0 } = findGroupBuy(db, order.grouponId)
  // Once somebody has asked for it, it costs no more.
  const until = dispatchOf(db, line)?.time ?? clock.now()
  const days = Math.max(0, Math.floor((until - (line.stockedAt ?? until)) / day))
  const late = stockpileType === withFee && !line.gift ? Math.max(0, days - (stockpileLimit ?? 0)) : 0
  return { type: stockpileType, days, late, fee: (late * stockpilePrice * line.quantity) as Fen }
}

/** The goods of an order that wait to be asked for. */
export const waitingLines = (db: Db, order: GroupOrderRow) =>
  order.status === groupOrderState.toDispatch ? linesOf(db, order.id).filter((line) => !dispatchOf(db, line)) : []

/** The orders of a member, or of a leader's members, with goods that wait to be asked for. */
export const stockedOrders = (db: Db, isWanted: (order: GroupOrderRow) => boolean) =>
  db(groupOrders)
    .filter((order) => isWanted(order) && waitingLines(db, order).length > 0)
    .sort((a, b) => b.time - a.time)
