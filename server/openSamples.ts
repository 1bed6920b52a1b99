import type { Db } from './core'
import { openOrders } from './groupBuy/openOrders'
import { storeOrders } from './personalStore/orders'
import { storeTransfers } from './personalStore/transfers'
import { stallOrders } from './stall/orders'
import { stallTickets } from './stall/tickets'

/** Sample orders name shops and goods as they are at the start: later those may be called otherwise, or be gone. */
export function openSamples(db: Db) {
  openOrders(db)
  db(stallOrders)
  db(stallTickets)
  db(storeOrders)
  db(storeTransfers)
}
