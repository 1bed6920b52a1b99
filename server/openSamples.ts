import { groupOrderState, stallOrderState } from '../src/utils/codes'
import { systemMessageRecords } from './chat/chats'
import type { Db } from './core'
import { openOrders } from './groupBuy/openOrders'
import { groupOrders } from './groupBuy/orders'
import { storeOrders } from './store/orders'
import { storeTransfers } from './store/transfers'
import { stallOrders } from './stall/orders'
import { stallTickets } from './stall/tickets'

/** Sample orders name shops and goods as they are at the start: later those may be called otherwise, or be gone. */
export function openSamples(db: Db) {
  openOrders(db)
  db(stallOrders)
  db(stallTickets)
  db(storeOrders)
  db(storeTransfers)
  linkNotices(db)
}

/** The chat knows no orders: here its sample notices get the ids of those that they tell of. */
function linkNotices(db: Db) {
  const orders: Record<string, { id: number; userId: number }[]> = {
    A2: db(groupOrders).filter(({ status }) => status === groupOrderState.shipped),
    C4: db(stallOrders).filter(({ status }) => status === stallOrderState.done),
  }
  for (const notice of db(systemMessageRecords).all()) {
    const order = orders[notice.title ?? '']?.find(({ userId }) => userId === notice.userId)
    if (order) notice.extraData = { id: order.id }
  }
}
