import { moneySource } from '../../src/utils/codes'
import { returnMoney, type Arrivals } from '../commerce/incomingMoney'
import { bookExpense } from '../commerce/income'
import { dueFor, stallOrders } from './orders'
import { payOrder } from './paying'

export const stallArrivals: Arrivals<'stallOrder'> = {
  stallOrder(place, id, payment) {
    const { userId, amount } = payment
    const order = place.db(stallOrders).find(id)!
    if (amount !== dueFor(order) || !payOrder(place, order)) return returnMoney(place, payment, 'stallOrder', id)
    const trade = { originType: moneySource.stallOrder, originId: id, originOrderNo: order.orderNo }
    bookExpense(place, { ...trade, userId, amount })
  },
}
