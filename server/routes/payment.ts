import { anyone, ok, refuse, route, signedIn, text, type Db } from '../core'
import { payments, type Payment } from '../world/payments'

const findPayment = (db: Db, orderNo: unknown) => {
  const wanted = text(orderNo, { name: '交易单号' })
  return db(payments).filter((payment) => payment.orderNo === wanted)[0]
}

/** The provider's own message that money has arrived: the app never says so itself, a payment panel does. */
route('dev/pay', anyone, ({ body, db }) => {
  const payment = findPayment(db, body.orderNo)
  if (!payment) return refuse('交易不存在')
  payment.status = 'paid'
  return ok<Payment>(payment)
})

route('grouponOrderPay/handlerPayError', signedIn, ({ user, body, db }) => {
  const payment = findPayment(db, body.tradeNo)
  // A late report must not undo a payment that did arrive.
  if (payment?.userId === user.id && payment.status === 'waiting') payment.status = 'failed'
  return ok()
})
