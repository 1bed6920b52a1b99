import type { Fen } from '../../src/utils/money'
import { table, text, type Db } from '../core'
import { dateTime } from '../core/time'

/** One trade: what somebody pays online in one go, for one order or several. */
export interface Payment {
  id: number
  /** The trade number that the app gets with the payment's parameters. */
  orderNo: string
  userId: number
  amount: Fen
  status: 'waiting' | 'paid' | 'failed'
  /** The payments of orders that it covers. */
  nodeIds: number[]
}

export const payments = table<Payment>('payments')

export const findPayment = (db: Db, orderNo: unknown) => {
  const wanted = text(orderNo, { name: '交易单号' })
  return db(payments).filter((payment) => payment.orderNo === wanted)[0]
}

/** Numbers of trades and orders: the moment, and what no other has. */
export const tradeNumber = (now: number, id: number) => dateTime(now).replace(/\D/g, '') + String(id).slice(-6)

export function openPayment(db: Db, now: number, payment: Pick<Payment, 'userId' | 'amount' | 'nodeIds'>) {
  const row = db(payments).add({ ...payment, status: 'waiting', orderNo: '' })
  row.orderNo = tradeNumber(now, row.id)
  return row
}

/** What `launchPayment` takes. Without a payment nothing is due. */
export const paymentAnswer = (payment: Payment | undefined) => ({
  success: true,
  channel: payment ? 'ALIPAY' : null,
  alipayPayParams: payment ? `orderNo=${payment.orderNo}&amount=${payment.amount / 100}` : null,
  orderNo: payment?.orderNo ?? null,
})
