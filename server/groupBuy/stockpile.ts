import { groupOrderState, storageFee } from '../../src/utils/codes'
import type { Fen } from '../../src/utils/money'
import type { Db, Town } from '../core'
import { dispatchOf, isInStock } from './dispatches'
import { findGroupBuy } from './staff'
import { linesOf, type GroupOrderLine, type GroupOrderRow } from './orders'

const day = 24 * 3600_000

/** How long a goods has been kept, and what that costs: more every day until its parcel is paid. */
export function storageOf({ db, clock }: Town, line: GroupOrderLine, order: GroupOrderRow) {
  const { stockpileType, stockpileLimit = 0, stockpilePrice = 0 } = findGroupBuy(db, order.grouponId)
  const until = isInStock(db, line) ? clock.now() : dispatchOf(db, line)!.storedUntil
  const days = Math.max(0, Math.floor((until - (line.stockedAt ?? until)) / day))
  const late = stockpileType === storageFee.afterDays && !line.gift ? Math.max(0, days - (stockpileLimit ?? 0)) : 0
  return { type: stockpileType, days, late, fee: (late * stockpilePrice * line.quantity) as Fen }
}

/** An order with those of its goods that lie in stock. */
export interface StockedGoods {
  order: GroupOrderRow
  lines: GroupOrderLine[]
}

const stockIn = (db: Db, orders: readonly GroupOrderRow[], isKept: (line: GroupOrderLine) => boolean): StockedGoods[] =>
  orders
    .filter(({ status }) => status === groupOrderState.toDispatch)
    .map((order) => ({ order, lines: linesOf(db, order.id).filter(isKept) }))
    .filter(({ lines }) => lines.length > 0)
    .sort((a, b) => b.order.time - a.order.time)

/** What its member can ask for. */
export const stockToAskFor = (db: Db, orders: readonly GroupOrderRow[]) =>
  stockIn(db, orders, (line) => !dispatchOf(db, line))

/** What its leader keeps. */
export const stockToKeep = (db: Db, orders: readonly GroupOrderRow[]) =>
  stockIn(db, orders, (line) => isInStock(db, line))
