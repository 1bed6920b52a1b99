import { table, text, type Db, type Id } from '../core'

/** What somebody was asked to pay online. Orders look here for whether it was paid. */
export interface Payment {
  id: number
  /** The trade number that the app gets with the payment's parameters. */
  orderNo: string
  userId: Id
  /** Yuan. */
  amount: number
  status: 'waiting' | 'paid' | 'failed'
}

export const payments = table<Payment>('payments')

export const findPayment = (db: Db, orderNo: unknown) => {
  const wanted = text(orderNo, { name: '交易单号' })
  return db(payments).filter((payment) => payment.orderNo === wanted)[0]
}
