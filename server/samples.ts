import { groupOrderState, stallOrderState } from '../src/utils/codes'
import { systemMessageRecords } from './chat/chats'
import { cartLines } from './commerce/cart'
import type { Shelves } from './commerce/catalogue'
import { sampleCart } from './commerce/sampleCart'
import type { SoldLine } from './commerce/selling'
import type { Db } from './core'
import { groupCollects } from './groupBuy/collects'
import { dispatches } from './groupBuy/dispatches'
import { groupGifts, groupShelves } from './groupBuy/goods'
import { groupOrderLines, groupOrderNodes, groupOrders, isLive as isLiveGroupOrder, linesOf } from './groupBuy/orders'
import { sampleDispatches } from './groupBuy/sampleDispatches'
import { sampleGroupOrders, sampleLines, sampleNodes } from './groupBuy/sampleOrders'
import { scheduleRecords } from './groupBuy/schedule/records'
import { boxSplits } from './groupBuy/schedule/splitting'
import { groupShares } from './groupBuy/shares'
import { groupHelpers } from './groupBuy/staff'
import { articles } from './posts/articles'
import { activities } from './society/activities'
import { stallFavourites } from './stall/favourites'
import { stallGifts, stallShelves } from './stall/goods'
import { isLive as isLiveStallOrder, stallOrders } from './stall/orders'
import { sampleStallOrders } from './stall/sampleOrders'
import { sampleTickets } from './stall/sampleTickets'
import { stallAdmins } from './stall/staff'
import { stallTickets } from './stall/tickets'
import { storeShelves } from './store/goods'
import { isLive as isLiveStoreOrder, storeOrders } from './store/orders'
import { sampleStoreOrders, sampleTransfers } from './store/sampleOrders'
import { savedStores } from './store/savedStores'
import { storeAdmins } from './store/staff'
import { storeTransfers } from './store/transfers'

/** What else names a shop, a society or a circle: nobody may rename it before these have found it. */
const belongings = [
  groupHelpers,
  groupShares,
  groupGifts,
  groupCollects,
  boxSplits,
  scheduleRecords,
  stallAdmins,
  stallGifts,
  stallFavourites,
  storeAdmins,
  savedStores,
  articles,
  activities,
]

/**
 * What the town has bought. It names shops, goods and addresses as they are at the start: later those may be called
 * otherwise, or be gone.
 */
export function fillTown(db: Db) {
  db.fill(groupOrders, sampleGroupOrders)
  db.fill(groupOrderLines, sampleLines)
  db.fill(groupOrderNodes, sampleNodes)
  db.fill(dispatches, sampleDispatches)
  db.fill(stallOrders, sampleStallOrders)
  db.fill(stallTickets, sampleTickets)
  db.fill(storeOrders, sampleStoreOrders)
  db.fill(storeTransfers, sampleTransfers)
  db.fill(cartLines, sampleCart)
  for (const table of belongings) db<{ id: number }>(table)

  for (const { id } of db(groupOrders).filter(isLiveGroupOrder)) countSold(db, groupShelves, linesOf(db, id))
  for (const { lines } of db(stallOrders).filter(isLiveStallOrder)) countSold(db, stallShelves, lines)
  for (const { lines } of db(storeOrders).filter(isLiveStoreOrder)) countSold(db, storeShelves, lines)
  linkNotices(db)
}

function countSold(db: Db, { goods, specifications }: Shelves, lines: readonly SoldLine[]) {
  for (const { goodsId, specId, quantity } of lines) {
    for (const row of [db(goods).find(goodsId), db(specifications).find(specId)]) if (row) row.sold += quantity
  }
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
