import { collection, storeOrderState } from '../../src/utils/codes'
import { dueOf, type Fen } from '../../src/utils/money'
import { freeCoupons } from '../commerce/coupons'
import type { OrderMark } from '../commerce/marks'
import type { Payment } from '../commerce/payments'
import { costOf } from '../commerce/proposals'
import type { Receiver } from '../commerce/receiver'
import { takeBack, type SoldLine } from '../commerce/selling'
import type { Proven } from '../commerce/vouchers'
import { table, type Db, type Town } from '../core'
import { storeShelves } from './goods'

/** Whose list an order has been taken out of, as `personalStoreOrder/delete` names the sides. */
export const orderSide = { store: 0, buyer: 1 } as const

export interface StoreOrderRow extends Receiver, Proven {
  id: number
  orderNo: string
  userId: number
  storeId: number
  /** A value of `storeOrderState`. */
  status: number
  /** A value of `collection`, as the store had it then. */
  paymentType: number
  remark: string
  time: number
  lines: SoldLine[]
  postage: Fen
  /** Taken off by the coupon. */
  discount: Fen
  couponId?: number
  /** What has arrived. The rest is due. */
  payments: { amount: Fen; paidAt: number }[]
  marks: OrderMark[]
  logisticsNo?: string
  logisticsCompany?: string
  /** Newest first. */
  tracking: { time: number; context: string }[]
  finishedAt?: number
  /** Values of `orderSide`. */
  hiddenFrom: number[]
}

export const storeOrders = table<StoreOrderRow>('storeOrders', undefined, { firstId: 400_001 })

/** What no order has at first. */
export const freshOrder = () => ({ payments: [], marks: [], vouchers: [], tracking: [], hiddenFrom: [] })

const { unpaid, restDue, paid, toShip, done, timedOut, cancelled } = storeOrderState

/** Neither cancelled nor closed. */
export const isLive = ({ status }: StoreOrderRow) => status !== timedOut && status !== cancelled

const isOpen = (order: StoreOrderRow) => isLive(order) && order.status !== done

export const openOrdersOf = (db: Db, storeId: number) =>
  db(storeOrders).filter((order) => order.storeId === storeId && isOpen(order))

/** Goods and freight, before the coupon. */
export const totalOf = ({ lines, postage }: StoreOrderRow): Fen => costOf(lines) + postage
export const paidOf = ({ payments }: StoreOrderRow): Fen => payments.reduce((sum, { amount }) => sum + amount, 0)
export const restOf = (order: StoreOrderRow): Fen => dueOf(totalOf(order), order.discount + paidOf(order))

/** Where an order stands once money or its sum have moved. Of what is paid online its owner never has more than it costs. */
export function follow(order: StoreOrderRow) {
  if (order.status > toShip) return
  if (order.paymentType !== collection.platform) {
    if (order.status < paid && paidOf(order)) order.status = restOf(order) ? restDue : paid
    return
  }
  let excess = paidOf(order) - dueOf(totalOf(order), order.discount)
  for (const payment of [...order.payments].reverse()) {
    const returned = Math.min(Math.max(excess, 0), payment.amount)
    payment.amount -= returned
    excess -= returned
  }
  order.status = !restOf(order) ? toShip : paidOf(order) ? restDue : unpaid
}

/** Money has arrived. Answers how much of it the order wanted: what is too much or too late goes back. */
export function receiveMoney({ clock }: Town, order: StoreOrderRow, { userId, amount }: Payment): Fen {
  const paidAt = clock.now()
  if (!isLive(order)) {
    // All that a closed order has been paid went back: its buyer reads there that this did, too.
    if (order.userId === userId) order.payments.push({ amount, paidAt })
    return 0
  }
  const kept = Math.min(amount, restOf(order))
  if (!kept) return 0
  order.payments.push({ amount: kept, paidAt })
  follow(order)
  return kept
}

/** Ends an order: its goods and its coupon are free again, and what was paid online goes back at once. */
export function closeOrder(db: Db, order: StoreOrderRow, status: typeof timedOut | typeof cancelled) {
  if (!isLive(order)) return
  order.status = status
  takeBack(db, storeShelves, order.lines)
  freeCoupons(db, order.id)
}

const timeToPay = 30 * 60_000

/** No timer closes orders: whoever wants to know of stock or orders lets the clock do it first. */
export function settleStoreOrders({ db, clock }: Town) {
  for (const order of db(storeOrders).all()) {
    const waits = order.status === unpaid && order.paymentType === collection.platform
    if (waits && order.time + timeToPay <= clock.now()) closeOrder(db, order, timedOut)
  }
}

/** What buyers have paid and the store has kept. */
export function paidFigures(town: Town, storeId: number) {
  settleStoreOrders(town)
  const orders = town.db(storeOrders).filter((order) => order.storeId === storeId && isLive(order) && paidOf(order) > 0)
  return {
    orderUserNum: new Set(orders.map(({ userId }) => userId)).size,
    totalAmount: orders.reduce((sum, order) => sum + paidOf(order), 0) / 100,
    orderNum: orders.length,
  }
}
