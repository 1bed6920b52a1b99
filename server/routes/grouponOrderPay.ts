import { findPayment } from '../commerce/payments'
import { ok, route, signedIn } from '../core'

route('grouponOrderPay/handlerPayError', signedIn, ({ user, body, db }) => {
  const payment = findPayment(db, body.tradeNo)
  // A late report must not undo a payment that did arrive.
  if (payment?.userId === user.id && payment.status === 'waiting') payment.status = 'failed'
  return ok()
})
