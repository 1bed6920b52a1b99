import { collection, groupOrderState, paymentKind, paymentState } from '../../src/utils/codes'
import type { Fen } from '../../src/utils/money'
import { soldFrom } from '../commerce/cart'
import { coupons } from '../commerce/coupons'
import type { ProposedLine } from '../commerce/proposals'
import { giveBack } from '../commerce/stock'
import { table, type Db, type Town } from '../core'
import { groupCatalogue } from './catalogue'
import { sampleLines, sampleNodes, sampleOrders } from './sampleOrders'

export interface GroupOrderRow {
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
}

/** A goods of an order, or what was given along. */
export interface GroupOrderLine extends Omit<ProposedLine, 'cartId'> {
  id: number
  orderId: number
  gift: number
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
}

export const groupOrders = table<GroupOrderRow>('groupOrders', sampleOrders)
export const groupOrderLines = table<GroupOrderLine>('groupOrderLines', sampleLines)
export const groupOrderNodes = table<GroupOrderNode>('groupOrderNodes', sampleNodes)

export const linesOf = (db: Db, orderId: number) => db(groupOrderLines).filter((row) => row.orderId === orderId)
export const nodesOf = (db: Db, orderId: number) => db(groupOrderNodes).filter((row) => row.orderId === orderId)

const over: number[] = [groupOrderState.timedOut, groupOrderState.cancelled]

/** Neither cancelled nor closed. */
export const isLive = ({ status }: GroupOrderRow) => !over.includes(status)

const done: number[] = [groupOrderState.received, groupOrderState.done]

/** The orders of a group-buy for which something is still to come. */
export const openOrdersOf = (db: Db, grouponId: number) =>
  db(groupOrders).filter((order) => order.grouponId === grouponId && isLive(order) && !done.includes(order.status))

/** Ends an order for which nothing was paid: its goods, its gift and its coupon are free again. */
export function closeOrder(db: Db, order: GroupOrderRow, status: number) {
  if (!isLive(order)) return
  order.status = status
  for (const line of linesOf(db, order.id)) {
    const sold = soldFrom(db, groupCatalogue, line)
    if (sold) giveBack(sold.stocked, line.quantity)
  }
  for (const coupon of db(coupons).filter(({ orderId }) => orderId === order.id)) coupon.orderId = undefined
}

const timeToPay = 30 * 60_000

/** No timer closes orders: whoever wants to know of stock or orders lets the clock do it first. */
export function settleOrders({ db, clock }: Town) {
  for (const order of db(groupOrders).all()) {
    const waits = order.status === groupOrderState.unpaid && order.paymentType === collection.platform
    if (waits && order.time + timeToPay <= clock.now()) closeOrder(db, order, groupOrderState.timedOut)
  }
}

/** Money has arrived. For an order that was closed meanwhile it goes back: that is a payment of its own. */
export function payNode({ db, clock }: Town, node: GroupOrderNode) {
  const order = db(groupOrders).find(node.orderId)
  if (!order || node.status === paymentState.paid) return undefined
  Object.assign(node, { status: paymentState.paid, paidAt: clock.now() })
  if (isLive(order)) {
    if (order.status === groupOrderState.unpaid) order.status = groupOrderState.paid
    return order
  }
  const refund = { type: paymentKind.refund, status: paymentState.paid, amount: node.amount - node.discount }
  db(groupOrderNodes).add({ ...refund, orderId: order.id, discount: 0, paidAt: clock.now() })
  return undefined
}
