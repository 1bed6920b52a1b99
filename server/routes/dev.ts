import { moneySource } from '../../src/utils/codes'
import { approve, realNames } from '../account/realNames'
import { notifyAbout } from '../chat/notifyAbout'
import { bookExpense } from '../commerce/income'
import { findPayment, type Payment } from '../commerce/payments'
import { anyone, ok, refuse, route, text } from '../core'
import { findGroupBuy } from '../groupBuy/helpers'
import { groupOrderNodes, payNode } from '../groupBuy/orders'

// What providers outside tell the real backend: here the app's device panel speaks for them.

/** The provider's own message that money has arrived: the app never says so itself, a payment panel does. */
route('dev/pay', anyone, (call) => {
  const { db, body } = call
  const payment = findPayment(db, body.orderNo)
  if (!payment) return refuse('交易不存在')
  if (payment.status === 'paid') return ok<Payment>(payment)
  payment.status = 'paid'
  for (const id of payment.nodeIds) {
    const node = db(groupOrderNodes).find(id)!
    const order = payNode(call, node)
    if (!order) continue
    bookExpense(call, {
      ...{ userId: order.userId, amount: node.amount - node.discount },
      ...{ originType: moneySource.goods, originId: order.id, originOrderNo: order.orderNo },
    })
    const { ownerId, title } = findGroupBuy(db, order.grouponId)
    notifyAbout(call, 'groupOrder', order.id, { userId: ownerId, side: 'seller' }, `「${title}」有新的付款订单`)
  }
  return ok<Payment>(payment)
})

/** The face check's own message that it was passed. */
route('dev/faceCheck', anyone, (call) => {
  const certifyId = text(call.body.certifyId, { name: '认证编号' })
  const check = call.db(realNames).filter((one) => one.certifyId === certifyId)[0]
  if (!check) return refuse('认证不存在')
  approve(call, check)
  return ok()
})
