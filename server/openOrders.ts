import type { Db } from './core'
import { groupCollects } from './groupBuy/collects'
import { dispatches } from './groupBuy/dispatches'
import { groupOrderLines, groupOrderNodes, groupOrders } from './groupBuy/orders'
import { storeOrders } from './personalStore/orders'
import { storeTransfers } from './personalStore/transfers'

/** Their samples name shops, goods and addresses as they are at the start: later those may be called otherwise, or be gone. */
export function openOrders(db: Db) {
  db(groupOrders)
  db(groupOrderLines)
  db(groupOrderNodes)
  db(dispatches)
  db(groupCollects)
  db(storeOrders)
  db(storeTransfers)
}
