import type { Fen } from '../../src/utils/money'
import { table, text, type Db, type Id } from '../core'
import { dateTime } from '../core/time'

/** What a trade pays for: a payment of a group-buy order, a parcel, taking an order over, or an order of a stall or a store. */
export interface PaymentTarget {
  kind: 'groupNode' | 'dispatch' | 'groupTransfer' | 'stallOrder' | 'storeOrder' | 'storeTransfer'
  id: number
}

/** One trade: what somebody pays online in one go, for one thing or several. */
export interface Payment {
  id: number
  /** The trade number that the app gets with the payment's parameters. */
  orderNo: string
  userId: number
  amount: Fen
  /** `returned`: the money came for something that didn't want it any more. */
  status: 'waiting' | 'paid' | 'failed' | 'returned'
  targets: PaymentTarget[]
  /** Missing where it has an order's own number, and ends with that order. */
  openedAt?: number
}

const timeToPay = 30 * 60_000

export const hasEnded = ({ openedAt = Infinity }: Payment, now: number) => openedAt + timeToPay <= now

export const payments = table<Payment>('payments')

export const findPayment = (db: Db, orderNo: unknown) => {
  const wanted = text(orderNo, { name: '交易单号' })
  return db(payments).filter((payment) => payment.orderNo === wanted)[0]
}

/** Numbers of trades and orders: the moment, and what no other has. */
export const tradeNumber = (now: number, id: Id) => dateTime(now).replace(/\D/g, '') + String(id).slice(-6)

const namesOf = (targets: PaymentTarget[]) =>
  targets
    .map(({ kind, id }) => `${kind} ${id}`)
    .sort()
    .join()

/** Asking again gets the same trade while its sum and its time hold: nobody pays one thing twice. */
export function openPayment(db: Db, now: number, wanted: Pick<Payment, 'userId' | 'amount' | 'targets'>) {
  const isSame = (payment: Payment) =>
    payment.status === 'waiting' &&
    !hasEnded(payment, now) &&
    payment.userId === wanted.userId &&
    payment.amount === wanted.amount &&
    namesOf(payment.targets) === namesOf(wanted.targets)
  const open = db(payments).filter(isSame)[0]
  if (open) return open
  const row = db(payments).add({ ...wanted, status: 'waiting', orderNo: '', openedAt: now })
  row.orderNo = tradeNumber(now, row.id)
  return row
}

/** The trade of an order that is always paid in one go, under the order's own number. Until then its sum may change. */
export function ownPayment(db: Db, orderNo: string, wanted: Pick<Payment, 'userId' | 'amount' | 'targets'>) {
  const known = findPayment(db, orderNo)
  if (!known) return db(payments).add({ ...wanted, orderNo, status: 'waiting' })
  return known.status === 'paid' ? known : Object.assign(known, wanted, { status: 'waiting' })
}

/** A payment that somebody gave up. A late report must not undo one that did arrive. */
export function failPayment(payment: Payment | undefined, userId: number) {
  if (payment?.userId !== userId || payment.status !== 'waiting') return undefined
  payment.status = 'failed'
  return payment
}

/** What `launchPayment` takes. Without a payment nothing is due. */
export const paymentAnswer = (payment: Payment | undefined) => ({
  success: true,
  channel: payment ? 'ALIPAY' : null,
  alipayPayParams: payment ? `orderNo=${payment.orderNo}&amount=${payment.amount / 100}` : null,
  orderNo: payment?.orderNo ?? null,
})
