import { toFen } from '../../src/utils/money'
import { approve, realNames } from '../account/realNames'
import type { Arrivals } from '../commerce/incomingMoney'
import { findPayment, type Payment, type PaymentTarget } from '../commerce/payments'
import { anyone, ok, refuse, route, text } from '../core'
import { groupArrivals } from '../groupBuy/incomingMoney'
import { storeArrivals } from '../store/incomingMoney'
import { stallArrivals } from '../stall/incomingMoney'

// What providers outside tell the real backend: here the app's device panel speaks for them.

const arrivals: Arrivals<PaymentTarget['kind']> = { ...groupArrivals, ...stallArrivals, ...storeArrivals }

/** Asked before the panel opens: no other backend knows of it. */
route('dev/panel', anyone, () => ok())

/** The provider's own message that money has arrived: the app never says so itself, a payment panel does. */
route('dev/pay', anyone, (call) => {
  const payment = findPayment(call.db, call.body.orderNo)
  if (!payment) return refuse('交易不存在')
  if (payment.status === 'paid' || payment.status === 'returned') return ok<Payment>(payment)
  // Paid from an older page, whose coupon has been exchanged since: that money goes back, and the trade waits for its own.
  if (toFen(String(call.body.amount)) !== payment.amount) return ok<Payment>(payment)
  payment.status = 'paid'
  for (const { kind, id } of payment.targets) {
    if (arrivals[kind](call, id, payment) !== false) continue
    payment.status = 'returned'
    break
  }
  return ok<Payment>(payment)
})

/** The face check's own message that it was passed. */
route('dev/faceCheck', anyone, (call) => {
  const certifyId = text(call.body.certifyId, { name: '认证编号' })
  const check = call.db(realNames).filter((one) => one.certifyId === certifyId)[0]
  if (!check) return refuse('认证不存在')
  approve(call.db, check)
  return ok()
})
