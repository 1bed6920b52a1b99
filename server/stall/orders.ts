import { randomBytes } from 'node:crypto'
import { collection, queueState, stallOrderState, stallPayment } from '../../src/utils/codes'
import type { Fen } from '../../src/utils/money'
import { freeCoupons } from '../commerce/coupons'
import type { OrderMark } from '../commerce/marks'
import { findPayment } from '../commerce/payments'
import { costOf } from '../commerce/proposals'
import { takeBack, type SoldLine } from '../commerce/selling'
import { hasUnchecked, type Proven } from '../commerce/vouchers'
import { Refusal, table, type Db } from '../core'
import { stallShelves } from './goods'
import { ticketOf } from './tickets'

export interface StallOrderRow extends Proven {
  id: number
  orderNo: string
  /** Its number at the stall; in a queue that of its buyer's ticket. */
  serialNo: number
  userId: number
  stallId: number
  /** A value of `stallOrderState`. */
  status: number
  /** A value of `stallPayment`. */
  payStatus: number
  /** A value of `collection`, as the stall had it then. */
  paymentType: number
  lines: SoldLine[]
  couponId?: number
  discount: Fen
  remark: string
  marks: OrderMark[]
  /** What its buyer shows to get the goods. */
  code: string
  time: number
  paidAt?: number
  verifiedAt?: number
  finishedAt?: number
}

// No other kind of order has these ids: coupons and money are told apart by them.
export const stallOrders = table<StallOrderRow>('stallOrders', undefined, { firstId: 300001 })

/** What no order has at first. */
export const freshOrder = () => ({
  status: stallOrderState.unpaid as number,
  payStatus: stallPayment.due as number,
  discount: 0,
  marks: [] as OrderMark[],
  vouchers: [] as string[],
  code: randomBytes(6).toString('hex'),
})

export const ordersOf = (db: Db, stallId: number) => db(stallOrders).filter((order) => order.stallId === stallId)

const { unpaid, toVerify, timedOut, cancelled, verified, done, passed } = stallOrderState
const over: number[] = [timedOut, cancelled, passed]

/** Neither cancelled, closed nor passed over: it holds what was bought. */
export const isLive = ({ status }: Pick<StallOrderRow, 'status'>) => !over.includes(status)

/** Whoever has an unpaid order can't order again from a line, also when their number has ended. */
export function checkNothingOwed(db: Db, stallId: number, userId: number) {
  const owed = ordersOf(db, stallId).filter((order) => order.userId === userId && order.status === unpaid)
  if (owed.some((order) => !hasUnchecked(order))) throw new Refusal('您有待支付的订单，请先支付或取消')
  // Asked to pay, they would do so a second time.
  if (owed[0]) throw new Refusal(`您的${owed[0].serialNo}号订单已传凭证，请等待摊主核对`)
}

/** The orders of a stall for which something is still to come. */
export const openOrdersOf = (db: Db, stallId: number) =>
  ordersOf(db, stallId).filter((order) => isLive(order) && order.status !== done)

export const costOfOrder = ({ lines }: Pick<StallOrderRow, 'lines'>) => costOf(lines)

export const dueFor = (order: StallOrderRow): Fen => costOfOrder(order) - order.discount

/** What its ticket is once an order stands there. */
const ticketStates: Record<number, number> = {
  [unpaid]: queueState.ordered,
  [toVerify]: queueState.paid,
  [timedOut]: queueState.timedOut,
  [cancelled]: queueState.cancelled,
  [verified]: queueState.verified,
  [done]: queueState.done,
  [passed]: queueState.passed,
}

/** The only way from one state to another: order and ticket never contradict each other. */
export function moveOrder(db: Db, order: StallOrderRow, status: number) {
  const ticket = ticketOf(db, order.id)
  order.status = status
  if (!ticket) return
  // Whose turn it still is may order something else, and knows that it is.
  if ((status === cancelled || status === timedOut) && ticket.status === queueState.ordered) {
    Object.assign(ticket, { status: queueState.waiting, orderId: undefined, knownTurn: ticket.turnSince })
  } else ticket.status = ticketStates[status]!
}

/** Ends an order: its goods, its gift and its coupon are free again, and what was paid online goes back. */
export function closeOrder(db: Db, order: StallOrderRow, status: number) {
  if (!isLive(order)) return
  moveOrder(db, order, status)
  takeBack(db, stallShelves, order.lines)
  freeCoupons(db, order.id)
  if (order.payStatus !== stallPayment.paid || order.paymentType !== collection.platform) return
  order.payStatus = stallPayment.refunded
  const payment = findPayment(db, order.orderNo)
  if (payment) payment.status = 'returned'
}
