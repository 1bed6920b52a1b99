import type { StockByGroupon, StockByOwner, StockByUser, StockedOrder } from '../../src/api/grouponPendingDelivery'
import { ok, page, route, signedIn, type Db } from '../core'
import type { SignedInCall } from '../commerce/catalogue'
import { standingOf, stockedRecord } from '../groupBuy/dispatchRecord'
import { findGroupBuy } from '../groupBuy/staff'
import { sells } from '../groupBuy/orderActions'
import { groupOrders } from '../groupBuy/orders'
import { stockToAskFor, stockToKeep, type StockedGoods } from '../groupBuy/stockpile'
import { people } from '../world/people'

const ownStock = ({ db, user }: SignedInCall) =>
  stockToAskFor(
    db,
    db(groupOrders).filter(({ userId }) => userId === user.id),
  )
/** In all group-buys whose orders the caller manages. */
const managedStock = ({ db, user }: SignedInCall) =>
  stockToKeep(
    db,
    db(groupOrders).filter((order) => sells(db, order, user)),
  )

/** Orders that belong together, by what `keyOf` says. */
function grouped(stock: StockedGoods[], keyOf: (stocked: StockedGoods) => number) {
  const keys = [...new Set(stock.map(keyOf))]
  return keys.map((key) => ({ key, orders: stock.filter((stocked) => keyOf(stocked) === key) }))
}

const piecesOf = (stock: StockedGoods[]) =>
  stock.flatMap(({ lines }) => lines).reduce((sum, { quantity }) => sum + quantity, 0)

const grouponOf = ({ order }: StockedGoods) => order.grouponId

const byGroupon = (call: SignedInCall, all: StockedGoods[]) =>
  page(grouped(all, grouponOf), call.body).map(({ key, orders }) => ({
    ...standingOf(call, key),
    orderNum: orders.length,
    goodsNum: piecesOf(orders),
    deliveryOrderGroupDto: orders.map((stocked) => stockedRecord(call, stocked)),
  }))

const byPerson = (call: SignedInCall, all: StockedGoods[], personOf: (stocked: StockedGoods) => number) =>
  page(grouped(all, personOf), call.body).map(({ key, orders }) => ({
    ...faceOf(call.db, key),
    grouponNum: grouped(orders, grouponOf).length,
    goodsNum: piecesOf(orders),
    deliveryOrderGroupDto: orders.map((stocked) => stockedRecord(call, stocked)),
  }))

const byOrder = (call: SignedInCall, all: StockedGoods[], personOf: (stocked: StockedGoods) => number) =>
  page(all, call.body).map((stocked) => {
    const { name: ownerName, profile: ownerProfile } = faceOf(call.db, personOf(stocked))
    return { ...stockedRecord(call, stocked), ownerName, ownerProfile }
  })

function faceOf(db: Db, id: number) {
  const person = db(people).find(id)
  return { name: person?.name ?? '', profile: person?.profilePictureUrl ?? '' }
}

const buyerOf = ({ order }: StockedGoods) => order.userId
const leaderOf =
  ({ db }: SignedInCall) =>
  ({ order }: StockedGoods) =>
    findGroupBuy(db, order.grouponId).ownerId

route('grouponPendingDelivery/selectByGroupon', signedIn, (call) =>
  ok<StockByGroupon[]>(byGroupon(call, ownStock(call))),
)

route('grouponPendingDelivery/selectByOwner', signedIn, (call) =>
  ok<StockByOwner[]>(
    byPerson(call, ownStock(call), leaderOf(call)).map(({ name: ownerName, profile: ownerProfile, ...row }) => ({
      ...row,
      ownerName,
      ownerProfile,
    })),
  ),
)

route('grouponPendingDelivery/selectByDelivery', signedIn, (call) =>
  ok<StockedOrder[]>(byOrder(call, ownStock(call), leaderOf(call))),
)

route('grouponPendingDelivery/ownerSelectByGroupon', signedIn, (call) =>
  ok<StockByGroupon[]>(byGroupon(call, managedStock(call))),
)

route('grouponPendingDelivery/ownerSelectByUser', signedIn, (call) =>
  ok<StockByUser[]>(
    byPerson(call, managedStock(call), buyerOf).map(({ name: userName, profile: userProfile, ...row }) => ({
      ...row,
      userName,
      userProfile,
    })),
  ),
)

route('grouponPendingDelivery/ownerSelectByDelivery', signedIn, (call) =>
  ok<StockedOrder[]>(byOrder(call, managedStock(call), buyerOf)),
)
