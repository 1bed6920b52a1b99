import { moneySource } from '../../src/utils/codes'
import { approve, realNames } from '../account/realNames'
import { notifyAbout } from '../chat/notifyAbout'
import type { ChatPlace } from '../chat/rules'
import { bookExpense } from '../commerce/income'
import { findPayment, type Payment, type PaymentTarget } from '../commerce/payments'
import { anyone, ok, refuse, route, text } from '../core'
import { findGroupBuy } from '../groupBuy/helpers'
import { dispatches } from '../groupBuy/dispatches'
import { payDispatch } from '../groupBuy/dispatching'
import { groupOrderNodes, groupOrders, payNode, type GroupOrderRow } from '../groupBuy/orders'
import { accept, groupTransfers, isGivable, transferState } from '../groupBuy/transfers'
import { storeArrivals } from '../personalStore/arrivals'

// What providers outside tell the real backend: here the app's device panel speaks for them.

/** `false`: the money goes back. */
type Arrival = (place: ChatPlace, id: number, payment: Payment) => false | void

/** What money is for, and whom it concerns besides the payer. */
const arrivals: Record<PaymentTarget['kind'], Arrival> = {
  groupNode(place, id) {
    const node = place.db(groupOrderNodes).find(id)!
    const order = payNode(place, node)
    if (!order) return
    bookExpense(place, {
      ...{ userId: order.userId, amount: node.amount - node.discount },
      ...{ originType: moneySource.goods, originId: order.id, originOrderNo: order.orderNo },
    })
    tellLeader(place, order, '有新的付款订单')
  },
  dispatch(place, id, { userId, amount }) {
    const dispatch = place.db(dispatches).find(id)!
    if (!payDispatch(place, dispatch, amount)) return false
    const trade = { originType: moneySource.freight, originId: id, originOrderNo: dispatch.deliveryNo }
    bookExpense(place, { ...trade, userId, amount })
    notifyAbout(place, 'dispatch', id, { userId: dispatch.ownerId, side: 'seller' }, '有新的排发订单，请及时发货')
  },
  groupTransfer(place, id, { userId, amount }) {
    const transfer = place.db(groupTransfers).find(id)!
    const order = place.db(groupOrders).find(transfer.orderId)!
    const trade = { originType: moneySource.goods, originId: order.id, originOrderNo: order.orderNo }
    // Withdrawn meanwhile, packed for its buyer, or somebody else's: the money goes back.
    if (transfer.status !== transferState.waiting || !isGivable(place.db, order)) return false
    accept(place, transfer, order, userId)
    bookExpense(place, { ...trade, userId, amount })
  },
  ...storeArrivals,
}

function tellLeader(place: ChatPlace, order: GroupOrderRow, content: string) {
  const { ownerId, title } = findGroupBuy(place.db, order.grouponId)
  notifyAbout(place, 'groupOrder', order.id, { userId: ownerId, side: 'seller' }, `「${title}」${content}`)
}

/** The provider's own message that money has arrived: the app never says so itself, a payment panel does. */
route('dev/pay', anyone, (call) => {
  const payment = findPayment(call.db, call.body.orderNo)
  if (!payment) return refuse('交易不存在')
  if (payment.status === 'paid' || payment.status === 'returned') return ok<Payment>(payment)
  payment.status = 'paid'
  for (const { kind, id } of payment.targets) {
    if (arrivals[kind](call, id, payment) === false) payment.status = 'returned'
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
