import type { StockByGroupon, StockByOwner, StockedOrder } from '../../src/api/grouponPendingDelivery'
import { ok, page, route, signedIn } from '../core'
import type { SignedInCall } from '../commerce/catalogue'
import { stockedRecord } from '../groupBuy/dispatchRecord'
import { findGroupBuy } from '../groupBuy/helpers'
import type { GroupOrderRow } from '../groupBuy/orders'
import { stockedOrders, waitingLines } from '../groupBuy/stockpile'
import { people } from '../world/people'

const ownOrders = ({ db, user }: SignedInCall) => stockedOrders(db, ({ userId }) => userId === user.id)

/** Orders that belong together, by what `keyOf` says. */
function grouped(orders: GroupOrderRow[], keyOf: (order: GroupOrderRow) => number) {
  const keys = [...new Set(orders.map(keyOf))]
  return keys.map((key) => ({ key, orders: orders.filter((order) => keyOf(order) === key) }))
}

const piecesOf = ({ db }: SignedInCall, orders: GroupOrderRow[]) =>
  orders.flatMap((order) => waitingLines(db, order)).reduce((sum, { quantity }) => sum + quantity, 0)

route('grouponPendingDelivery/selectByGroupon', signedIn, (call) => {
  const groups = grouped(ownOrders(call), ({ grouponId }) => grouponId)
  return ok<StockByGroupon[]>(
    page(groups, call.body).map(({ key, orders }) => ({
      ...{ id: key, grouponName: findGroupBuy(call.db, key).title },
      ...{ orderNum: orders.length, goodsNum: piecesOf(call, orders) },
      deliveryOrderGroupDto: orders.map((order) => stockedRecord(call, order)),
    })),
  )
})

route('grouponPendingDelivery/selectByOwner', signedIn, (call) => {
  const leaderOf = ({ grouponId }: GroupOrderRow) => findGroupBuy(call.db, grouponId).ownerId
  return ok<StockByOwner[]>(
    page(grouped(ownOrders(call), leaderOf), call.body).map(({ key, orders }) => {
      const leader = call.db(people).find(key)
      return {
        ...{ id: key, ownerName: leader?.name ?? '', ownerProfile: leader?.profilePictureUrl ?? '' },
        ...{ grouponNum: grouped(orders, ({ grouponId }) => grouponId).length, goodsNum: piecesOf(call, orders) },
        deliveryOrderGroupDto: orders.map((order) => stockedRecord(call, order)),
      }
    }),
  )
})

route('grouponPendingDelivery/selectByDelivery', signedIn, (call) =>
  ok<StockedOrder[]>(
    page(ownOrders(call), call.body).map((order) => {
      const leader = call.db(people).find(findGroupBuy(call.db, order.grouponId).ownerId)
      return {
        ...stockedRecord(call, order),
        ...{ ownerName: leader?.name, ownerProfile: leader?.profilePictureUrl },
      }
    }),
  ),
)
