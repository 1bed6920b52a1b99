import type { Db } from '../core'
import { groupCollects } from './collects'
import { dispatches } from './dispatches'
import { groupOrderLines, groupOrderNodes, groupOrders } from './orders'

/** Their samples name group-buys, goods and addresses as they are at the start: later those may be called otherwise, or be gone. */
export function openOrders(db: Db) {
  db(groupOrders)
  db(groupOrderLines)
  db(groupOrderNodes)
  db(dispatches)
  db(groupCollects)
}
