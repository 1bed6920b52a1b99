import {
  collection,
  GroupAdminPermission,
  groupOrderState,
  memberRole,
  paymentKind,
  paymentState,
} from '../../src/utils/codes'
import { couponFor } from '../commerce/coupons'
import { orderAccess } from '../commerce/orderAccess'
import { Refusal, type Db, type Town } from '../core'
import type { Caller, Person } from '../world/people'
import { dispatchOf } from './dispatches'
import { findGroupBuy, hasRight, roleIn } from './staff'
import {
  closeOrder,
  dropCoupon,
  follow,
  groupOrders,
  linesOf,
  nodesOf,
  settleOrders,
  type GroupOrderNode,
  type GroupOrderRow,
} from './orders'
import { hasGivenAway, waitingTransfer, withdraw } from './transfers'

const { unpaid, paid, restDue, restPaid, toDispatch } = groupOrderState

export const sells = (db: Db, order: GroupOrderRow, user: Person) =>
  hasRight(db, findGroupBuy(db, order.grouponId), user, GroupAdminPermission.orders)

export const orderFor = orderAccess<GroupOrderRow>({
  orders: groupOrders,
  settle: settleOrders,
  sells,
  helps: (db, order, user) => roleIn(db, findGroupBuy(db, order.grouponId), user).role !== memberRole.member,
  hasGivenAway,
})

const cancellable: number[] = [unpaid, paid, restDue, restPaid, toDispatch]

/** Answers whether it wasn't done already. */
export function cancelOrder(caller: Caller, order: GroupOrderRow) {
  const { db, user } = caller
  const isSeller = sells(db, order, user)
  if (order.status === groupOrderState.cancelled) return false
  if (!isSeller && findGroupBuy(db, order.grouponId).grouponMemberConfig === 1) {
    throw new Refusal('该拼团下单后不允许取消订单，请联系团长')
  }
  if (!(isSeller ? cancellable : [unpaid as number]).includes(order.status)) throw new Refusal('当前状态不允许取消')
  if (linesOf(db, order.id).some((line) => dispatchOf(db, line))) throw new Refusal('请先取消排发')
  closeOrder(caller, order, groupOrderState.cancelled)
  withdraw(waitingTransfer(db, order.id))
  return true
}

const setByHand: number[] = [unpaid, paid, restDue, restPaid]

/** Where the leader collects by own codes, they alone know what has arrived. Answers what this has changed. */
export function setOrderStatuses(town: Town, orders: readonly GroupOrderRow[], wanted: number) {
  const mayBe = ({ paymentType, status }: GroupOrderRow) =>
    paymentType === collection.ownCodes && setByHand.includes(status)
  const isKnown = [unpaid, paid, restDue].some((status) => status === wanted)
  // All of them or none: whoever is refused believes that nothing has changed.
  if (!isKnown || !orders.every(mayBe)) throw new Refusal('当前状态不允许修改')
  const settled = wanted === restDue && orders.find((order) => !restOf(town.db, order).length)
  if (settled) throw new Refusal(`订单${settled.orderNo}没有待补的款项`)
  const changed = orders.filter(({ status }) => status !== wanted && !(status === restPaid && wanted === paid))
  for (const order of changed) setOrderStatus(town, order, wanted)
  // Also those that stay as they were: their seller has looked.
  for (const order of orders) order.isChecked = true
  return changed
}

const firstPayments: number[] = [paymentKind.full, paymentKind.deposit]

/** What is open behind the first payment, or the last that came: the leader takes back that it did. */
function restOf(db: Db, { id }: GroupOrderRow) {
  const behind = nodesOf(db, id).filter(({ type }) => !firstPayments.includes(type) && type !== paymentKind.refund)
  const open = behind.filter(({ status }) => status !== paymentState.paid)
  return open.length ? open : behind.slice(-1)
}

function setOrderStatus(town: Town, order: GroupOrderRow, wanted: number) {
  const { db, clock } = town
  const nodes = nodesOf(db, order.id)
  // Without its deposit nobody asks for the rest.
  const isAhead = ({ type, status }: GroupOrderNode) => type === paymentKind.rest && status === paymentState.due
  if (wanted === unpaid) for (const node of nodes.filter(isAhead)) node.status = paymentState.later
  const begun = nodes.filter(({ type, status }) => type !== paymentKind.refund && status !== paymentState.later)
  const due = wanted === unpaid ? begun : wanted === restDue ? restOf(db, order) : []
  for (const node of new Set([...begun, ...due])) {
    const isDue = due.includes(node)
    node.status = isDue ? paymentState.due : paymentState.paid
    node.paidAt = isDue ? undefined : (node.paidAt ?? clock.now())
  }
  order.status = wanted
  if (wanted === paid) follow(town, order)
}

/** The payment that somebody wants to make, with the coupon that they have chosen for it. */
export function nodeToPay(caller: Caller, body: Record<string, unknown>): GroupOrderNode {
  const { db, user } = caller
  const wanted = String(body.id)
  const order = db(groupOrders).filter(
    (one) => one.userId === user.id && nodesOf(db, one.id).some(({ id }) => String(id) === wanted),
  )[0]
  if (!order) throw new Refusal('订单不存在')
  settleOrders(caller)
  const node = nodesOf(db, order.id).find(({ id }) => String(id) === wanted)!
  if (node.status === paymentState.paid) throw new Refusal('订单已支付')
  if (node.status !== paymentState.due) throw new Refusal('未到支付日期')
  if (order.status !== unpaid && order.status !== restDue) throw new Refusal('订单已关闭')
  if (order.paymentType !== collection.platform) throw new Refusal('该订单由团长直接收款')
  takeCoupon(caller, order, node, body.couponId)
  return node
}

const takesCoupon: number[] = [paymentKind.full, paymentKind.rest]

function takeCoupon(caller: Caller, { grouponId }: GroupOrderRow, node: GroupOrderNode, id: unknown) {
  if (String(node.couponId ?? '') === String(id ?? '')) return
  dropCoupon(caller.db, node)
  if (!id || !takesCoupon.includes(node.type)) return
  const { ownerId: sellerId } = findGroupBuy(caller.db, grouponId)
  const coupon = couponFor(caller, caller.user, id, { sellerId, userType: 1, due: node.amount })
  coupon.orderId = node.orderId
  Object.assign(node, { couponId: coupon.id, discount: Math.min(coupon.amount, node.amount) })
}
