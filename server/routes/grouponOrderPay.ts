import { paymentKind, paymentState } from '../../src/utils/codes'
import { failPayment, findPayment, openPayment, paymentAnswer } from '../commerce/payments'
import { ok, refuse, route, signedIn } from '../core'
import { nodeToPay } from '../groupBuy/orderActions'
import { groupOrderNodes, groupOrders } from '../groupBuy/orders'
import { completePayment } from '../groupBuy/paying'

route('grouponOrderPay/pay', signedIn, (call) => {
  const node = nodeToPay(call, call.body)
  const amount = node.amount - node.discount
  if (!amount) {
    completePayment(call, node)
    return ok<ReturnType<typeof paymentAnswer>>(paymentAnswer(undefined))
  }
  const wanted = { userId: call.user.id, amount, targets: [{ kind: 'groupNode' as const, id: node.id }] }
  return ok<ReturnType<typeof paymentAnswer>>(paymentAnswer(openPayment(call.db, call.clock.now(), wanted)))
})

/** Only the trade ends: what was chosen for the order, also its coupon, stays until it is paid or closed. */
route('grouponOrderPay/handlerPayError', signedIn, ({ user, body, db }) => {
  failPayment(findPayment(db, body.tradeNo), user.id)
  return ok()
})

route('grouponOrderPay/refundAgain', signedIn, ({ user, body, db, clock }) => {
  const ids = Array.isArray(body.ids) ? body.ids : []
  const nodes = ids.flatMap((id) => db(groupOrderNodes).find(id) ?? [])
  const isOwn = nodes.every(({ orderId }) => db(groupOrders).find(orderId)?.userId === user.id)
  if (!nodes.length || !isOwn) return refuse('订单不存在')
  for (const node of nodes) {
    // A repeat brings no second refund.
    if (node.status !== paymentState.refundAgain) continue
    if (node.type !== paymentKind.refund && node.type !== paymentKind.difference) continue
    Object.assign(node, { status: paymentState.paid, paidAt: clock.now() })
  }
  return ok(null, '申请成功')
})
