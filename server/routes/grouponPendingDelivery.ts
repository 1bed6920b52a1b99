import type { StockByGroupon, StockByOwner, StockByUser, StockedOrder } from '../../src/api/grouponPendingDelivery'
import { ok, page, route, signedIn, type Db } from '../core'
import type { SignedInCall } from '../commerce/catalogue'
import { stockedRecord } from '../groupBuy/dispatchRecord'
import { findGroupBuy } from '../groupBuy/helpers'
import { sells } from '../groupBuy/orderActions'
import type { GroupOrderRow } from '../groupBuy/orders'
import { stockedOrders, waitingLines } from '../groupBuy/stockpile'
import { people } from '../world/people'

const ownOrders = ({ db, user }: SignedInCall) => stockedOrders(db, ({ userId }) => userId === user.id)
/** In all group-buys whose orders the caller manages. */
const managedOrders = ({ db, user }: SignedInCall) => stockedOrders(db, (order) => sells(db, order, user))

/** Orders that belong together, by what `keyOf` says. */
function grouped(orders: GroupOrderRow[], keyOf: (order: GroupOrderRow) => number) {
  const keys = [...new Set(orders.map(keyOf))]
  return keys.map((key) => ({ key, orders: orders.filter((order) => keyOf(order) === key) }))
}

const piecesOf = ({ db }: SignedInCall, orders: GroupOrderRow[]) =>
  orders.flatMap((order) => waitingLines(db, order)).reduce((sum, { quantity }) => sum + quantity, 0)

const byGroupon = (call: SignedInCall, all: GroupOrderRow[]) =>
  page(
    grouped(all, ({ grouponId }) => grouponId),
    call.body,
  ).map(({ key, orders }) => ({
    ...{ id: key, grouponName: findGroupBuy(call.db, key).title },
    ...{ orderNum: orders.length, goodsNum: piecesOf(call, orders) },
    deliveryOrderGroupDto: orders.map((order) => stockedRecord(call, order)),
  }))

const byPerson = (call: SignedInCall, all: GroupOrderRow[], personOf: (order: GroupOrderRow) => number) =>
  page(grouped(all, personOf), call.body).map(({ key, orders }) => ({
    ...{ id: key, ...faceOf(call.db, key) },
    ...{ grouponNum: grouped(orders, ({ grouponId }) => grouponId).length, goodsNum: piecesOf(call, orders) },
    deliveryOrderGroupDto: orders.map((order) => stockedRecord(call, order)),
  }))

const byOrder = (call: SignedInCall, all: GroupOrderRow[], personOf: (order: GroupOrderRow) => number) =>
  page(all, call.body).map((order) => {
    const { name: ownerName, profile: ownerProfile } = faceOf(call.db, personOf(order))
    return { ...stockedRecord(call, order), ownerName, ownerProfile }
  })

function faceOf(db: Db, id: number) {
  const person = db(people).find(id)
  return { name: person?.name ?? '', profile: person?.profilePictureUrl ?? '' }
}

const buyerOf = ({ userId }: GroupOrderRow) => userId
const leaderOf =
  ({ db }: SignedInCall) =>
  ({ grouponId }: GroupOrderRow) =>
    findGroupBuy(db, grouponId).ownerId

route('grouponPendingDelivery/selectByGroupon', signedIn, (call) =>
  ok<StockByGroupon[]>(byGroupon(call, ownOrders(call))),
)

route('grouponPendingDelivery/selectByOwner', signedIn, (call) =>
  ok<StockByOwner[]>(
    byPerson(call, ownOrders(call), leaderOf(call)).map(({ name: ownerName, profile: ownerProfile, ...row }) => ({
      ...row,
      ...{ ownerName, ownerProfile },
    })),
  ),
)

route('grouponPendingDelivery/selectByDelivery', signedIn, (call) =>
  ok<StockedOrder[]>(byOrder(call, ownOrders(call), leaderOf(call))),
)

// The groups of the back office have no ids.

route('grouponPendingDelivery/ownerSelectByGroupon', signedIn, (call) =>
  ok<Omit<StockByGroupon, 'id'>[]>(byGroupon(call, managedOrders(call)).map(({ id: _id, ...row }) => row)),
)

route('grouponPendingDelivery/ownerSelectByUser', signedIn, (call) =>
  ok<StockByUser[]>(
    byPerson(call, managedOrders(call), buyerOf).map(({ id: _id, name: userName, profile: userProfile, ...row }) => ({
      ...row,
      ...{ userName, userProfile },
    })),
  ),
)

route('grouponPendingDelivery/ownerSelectByDelivery', signedIn, (call) =>
  ok<StockedOrder[]>(byOrder(call, managedOrders(call), buyerOf)),
)
