import type { GrouponFigures } from '../../src/api/groupon'
import type { GrouponOrderFigures } from '../../src/api/grouponOrder'
import { groupOrderState, paymentKind, paymentState } from '../../src/utils/codes'
import type { Town } from '../core'
import { groupOrders, isLive, nodesOf, settleOrders } from './orders'

const ordersOf = (town: Town, grouponId: number) => {
  settleOrders(town)
  return town.db(groupOrders).filter((order) => order.grouponId === grouponId)
}

/** What has been paid and kept: money for cancelled orders goes back. */
export function paidFigures(town: Town, grouponId: number): GrouponFigures {
  const paid = ordersOf(town, grouponId)
    .filter(isLive)
    .map(({ id, userId }) => ({
      userId,
      nodes: nodesOf(town.db, id).filter(
        ({ status, type }) => status === paymentState.paid && type !== paymentKind.refund,
      ),
    }))
    .filter(({ nodes }) => nodes.length)
  const fen = paid.flatMap(({ nodes }) => nodes).reduce((total, { amount, discount }) => total + amount - discount, 0)
  return {
    grouponNum: new Set(paid.map(({ userId }) => userId)).size,
    grouponMoney: fen / 100,
    orderNum: paid.length,
  }
}

export function orderFigures(town: Town, grouponId: number): GrouponOrderFigures {
  const orders = ordersOf(town, grouponId)
  const count = (state: number) => orders.filter(({ status }) => status === state).length
  return {
    total: orders.length,
    waitPayCount: count(groupOrderState.unpaid),
    waitSupplementCount: count(groupOrderState.restDue),
    waitDeliveryCount: count(groupOrderState.toDispatch),
  }
}
