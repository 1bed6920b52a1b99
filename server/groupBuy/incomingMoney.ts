import { dispatchState, moneySource } from '../../src/utils/codes'
import { returnMoney, type Arrivals } from '../commerce/incomingMoney'
import { bookExpense } from '../commerce/income'
import { hasEnded, type Payment } from '../commerce/payments'
import type { Db } from '../core'
import { dispatches } from './dispatches'
import { payDispatch } from './dispatching'
import { groupOrderNodes, groupOrders, settleOrders } from './orders'
import { completePayment } from './paying'
import { accept, groupTransfers, isGivable, priceOf, transferState } from './transfers'

export const groupArrivals: Arrivals<'groupNode' | 'dispatch' | 'groupTransfer'> = {
  groupNode(place, id, payment) {
    settleOrders(place)
    const node = place.db(groupOrderNodes).find(id)!
    const { userId } = place.db(groupOrders).find(node.orderId)!
    const orderId = userId === payment.userId ? node.orderId : undefined
    if (!isAsOpened(place.db, payment)) return returnMoney(place, payment, 'groupOrder', orderId)
    const amount = node.amount - node.discount
    const order = completePayment(place, node)
    // The order keeps a record of it, and other payments of the same trade may have been wanted.
    if (!order) return amount ? void returnMoney(place, { userId, amount }, 'groupOrder', orderId) : undefined
    bookExpense(place, {
      userId,
      amount,
      originType: moneySource.goods,
      originId: order.id,
      originOrderNo: order.orderNo,
    })
  },
  dispatch(place, id, payment) {
    const { userId, amount } = payment
    const dispatch = place.db(dispatches).find(id)!
    // Storage has gone on since.
    const isLate = dispatch.status === dispatchState.unpaid && hasEnded(payment, place.clock.now())
    if (isLate || !payDispatch(place, dispatch, amount)) return returnMoney(place, payment, 'dispatch', id)
    const trade = { originType: moneySource.dispatch, originId: id, originOrderNo: dispatch.deliveryNo }
    bookExpense(place, { ...trade, userId, amount })
  },
  groupTransfer(place, id, payment) {
    const { userId, amount } = payment
    const transfer = place.db(groupTransfers).find(id)!
    const order = place.db(groupOrders).find(transfer.orderId)!
    const trade = { originType: moneySource.goods, originId: order.id, originOrderNo: order.orderNo }
    // Withdrawn meanwhile, packed for its buyer, somebody else's, or paid further: the money goes back.
    const isOpen = transfer.status === transferState.waiting && isGivable(place.db, order)
    if (!isOpen || amount !== priceOf(place.db, order)) return returnMoney(place, payment, 'groupOrder')
    accept(place, transfer, order, userId)
    bookExpense(place, { ...trade, userId, amount })
  },
}

/** Since a trade was opened, another coupon may have been chosen, or an order have gone to somebody else. */
function isAsOpened(db: Db, { userId, amount, targets }: Payment) {
  const nodes = targets.map(({ id }) => db(groupOrderNodes).find(id)!)
  const cost = nodes.reduce((sum, node) => sum + node.amount - node.discount, 0)
  return amount === cost && nodes.every(({ orderId }) => db(groupOrders).find(orderId)!.userId === userId)
}
