import { anyone, ok, refuse, route } from '../core'
import { findPayment, type Payment } from '../world/payments'

// What providers outside tell the real backend: here the app's device panel speaks for them.

/** The provider's own message that money has arrived: the app never says so itself, a payment panel does. */
route('dev/pay', anyone, ({ body, db }) => {
  const payment = findPayment(db, body.orderNo)
  if (!payment) return refuse('交易不存在')
  payment.status = 'paid'
  return ok<Payment>(payment)
})
