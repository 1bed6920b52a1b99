import { collection, groupOrderState, paymentKind, paymentState } from '../../src/utils/codes'
import type { Fen } from '../../src/utils/money'
import { coupons } from '../commerce/coupons'
import type { OrderMark } from '../commerce/marks'
import { takeBack, type SoldLine } from '../commerce/selling'
import type { Proven } from '../commerce/vouchers'
import { table, type Db, type Town } from '../core'
import { dispatchOf, goodsState } from './dispatches'
import { groupShelves } from './goods'

export interface GroupOrderRow extends Proven {
  id: number
  orderNo: string
  userId: number
  grouponId: number
  /** A value of `groupOrderState`. */
  status: number
  /** A value of `collection`, as the group-buy had it then. */
  paymentType: number
  remark: string
  shareId?: number
  time: number
  /** 1: somebody has handed it over to its buyer. */
  type: number
  marks: OrderMark[]
  /** 1 once its leader has said that no more will be charged. */
  additional: number
  finishedAt?: number
  /** Its buyer doesn't want to see it any more. */
  isHidden?: boolean
}

export interface GroupOrderLine extends SoldLine {
  id: number
  orderId: number
  /** Since when it waits in its leader's stock to be sent. */
  stockedAt?: number
  /** The parcel that it goes with. */
  dispatchId?: number
}

/** One payment of an order. */
export interface GroupOrderNode {
  id: number
  orderId: number
  /** A value of `paymentKind`. */
  type: number
  /** A value of `paymentState`. */
  status: number
  amount: Fen
  discount: Fen
  couponId?: number
  paidAt?: number
  note?: string
}

export const groupOrders = table<GroupOrderRow>('groupOrders')
export const groupOrderLines = table<GroupOrderLine>('groupOrderLines')
export const groupOrderNodes = table<GroupOrderNode>('groupOrderNodes')

/** What no order has at first. */
export const freshOrder = { type: 0, additional: 0, marks: [] as OrderMark[], vouchers: [] as string[] }

export const linesOf = (db: Db, orderId: number) => db(groupOrderLines).filter((row) => row.orderId === orderId)
export const nodesOf = (db: Db, orderId: number) => db(groupOrderNodes).filter((row) => row.orderId === orderId)
export const paidNodesOf = (db: Db, orderId: number) =>
  nodesOf(db, orderId).filter(({ status, type }) => status === paymentState.paid && type !== paymentKind.refund)
export const dueNodesOf = (db: Db, orderId: number) =>
  nodesOf(db, orderId).filter(({ status }) => status === paymentState.due)

const over: number[] = [groupOrderState.timedOut, groupOrderState.cancelled]

/** Neither cancelled nor closed. */
export const isLive = ({ status }: GroupOrderRow) => !over.includes(status)

const done: number[] = [groupOrderState.received, groupOrderState.done]

/** The orders of a group-buy for which something is still to come. */
export const openOrdersOf = (db: Db, grouponId: number) =>
  db(groupOrders).filter((order) => order.grouponId === grouponId && isLive(order) && !done.includes(order.status))

/** The parts of a divided order share a coupon: it is free again once none of them uses it. */
function settleCoupon(db: Db, couponId: number | undefined) {
  const coupon = couponId === undefined ? undefined : db(coupons).find(couponId)
  if (!coupon) return
  const users = db(groupOrderNodes).filter((node) => node.couponId === couponId)
  coupon.orderId = users.find(({ orderId }) => isLive(db(groupOrders).find(orderId)!))?.orderId
}

export function dropCoupon(db: Db, node: GroupOrderNode) {
  const { couponId } = node
  Object.assign(node, { couponId: undefined, discount: 0 })
  settleCoupon(db, couponId)
}

/** Ends an order: its goods, its gift and its coupons are free again, and what was paid online goes back. */
export function closeOrder({ db, clock }: Town, order: GroupOrderRow, status: number) {
  if (!isLive(order)) return
  order.status = status
  takeBack(db, groupShelves, linesOf(db, order.id))
  for (const { couponId } of nodesOf(db, order.id)) settleCoupon(db, couponId)
  if (order.paymentType !== collection.platform) return
  for (const node of paidNodesOf(db, order.id)) refund(db, clock.now(), node)
}

function refund(db: Db, now: number, { orderId, amount, discount }: GroupOrderNode) {
  // A coupon had paid all of it.
  if (amount === discount) return
  db(groupOrderNodes).add({
    orderId,
    type: paymentKind.refund,
    status: paymentState.paid,
    amount: amount - discount,
    discount: 0,
    paidAt: now,
  })
}

const timeToPay = 30 * 60_000

/** No timer closes orders: whoever wants to know of stock or orders lets the clock do it first. */
export function settleOrders(town: Town) {
  const { db, clock } = town
  for (const order of db(groupOrders).all()) {
    const waits = order.status === groupOrderState.unpaid && order.paymentType === collection.platform
    if (waits && order.time + timeToPay <= clock.now()) closeOrder(town, order, groupOrderState.timedOut)
  }
}

/** Money has arrived. For an order that was closed or paid meanwhile it goes back: that is a payment of its own. */
export function payNode(town: Town, node: GroupOrderNode) {
  const { db, clock } = town
  const order = db(groupOrders).find(node.orderId)
  if (!order) return undefined
  if (node.status === paymentState.paid) {
    refund(db, clock.now(), node)
    return undefined
  }
  Object.assign(node, { status: paymentState.paid, paidAt: clock.now() })
  if (isLive(order)) {
    follow(town, order)
    return order
  }
  refund(db, clock.now(), node)
  return undefined
}

/**
 * Where an order stands once money or goods have moved: paid, with something due again, or, once its leader charges no
 * more, as far as the last of its goods has come.
 */
export function follow({ db, clock }: Town, order: GroupOrderRow) {
  if (!isLive(order)) return
  if (order.additional) beginRest(db, order)
  const { unpaid, paid, restDue, restPaid } = groupOrderState
  const isDue = dueNodesOf(db, order.id).length > 0
  if (isDue) {
    const hasPaid = nodesOf(db, order.id).some(({ status }) => status === paymentState.paid)
    // No proof from before is one for what is due only now.
    if (order.status === paid || order.status === restPaid) order.isChecked = true
    if (order.status !== unpaid || hasPaid) order.status = restDue
    return
  }
  if (order.status === unpaid) order.status = paid
  if (order.status === restDue) order.status = restPaid
  if (!order.additional) return
  const lines = linesOf(db, order.id)
  for (const line of lines) line.stockedAt ??= clock.now()
  order.status = goodsState(lines.map((line) => dispatchOf(db, line)))
  if (order.status === groupOrderState.done) order.finishedAt ??= clock.now()
}

/** What has been paid for an order, without what coupons took off. */
export const paidFor = (db: Db, { id }: GroupOrderRow): Fen =>
  paidNodesOf(db, id).reduce((sum, { amount, discount }) => sum + amount - discount, 0)

/** What waits behind a deposit, if anything does, is due once that is paid and no more will be charged. */
function beginRest(db: Db, { id }: GroupOrderRow) {
  const nodes = nodesOf(db, id)
  const { later, due } = paymentState
  if (nodes.some(({ type, status }) => type === paymentKind.deposit && status === due)) return
  for (const node of nodes.filter(({ status }) => status === later)) {
    if (node.amount) node.status = due
    else db(groupOrderNodes).remove(node.id)
  }
}

/** All that somebody has paid for orders that still stand. */
export const paidBy = (db: Db, { id }: { id: number }) =>
  db(groupOrders)
    .filter((order) => order.userId === id && isLive(order))
    .reduce((sum, order) => sum + paidFor(db, order), 0)
