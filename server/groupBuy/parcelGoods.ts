import type { Db } from '../core'
import type { Person } from '../world/people'
import type { DispatchRow } from './dispatches'
import { groupOrderLines, groupOrders, type GroupOrderLine } from './orders'
import { sellersOf } from './staff'

export const orderOf = (db: Db, line: GroupOrderLine) => db(groupOrders).find(line.orderId)!
export const linesIn = (db: Db, { id, formerLineIds = [] }: Pick<DispatchRow, 'id' | 'formerLineIds'>) =>
  db(groupOrderLines).filter((line) => line.dispatchId === id || formerLineIds.includes(line.id))
export const ordersIn = (db: Db, dispatch: DispatchRow) => [
  ...new Set(linesIn(db, dispatch).map((line) => orderOf(db, line))),
]

/** Its leader, and whoever manages the orders of all the group-buys that a parcel holds goods of. */
export function sendersOf(db: Db, dispatch: DispatchRow) {
  const groupBuys = new Set(ordersIn(db, dispatch).map(({ grouponId }) => grouponId))
  const [first = [], ...others] = [...groupBuys].map((id) => sellersOf(db, id))
  return new Set([dispatch.ownerId, ...first.filter((userId) => others.every((sellers) => sellers.includes(userId)))])
}

export const sends = (db: Db, dispatch: DispatchRow, user: Person) => sendersOf(db, dispatch).has(user.id)
