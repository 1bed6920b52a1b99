import { moneySource } from '../../src/utils/codes'
import type { Arrivals } from '../commerce/incomingMoney'
import { bookExpense } from '../commerce/income'
import { dueFor, stallOrders } from './orders'
import { payOrder } from './paying'

export const stallArrivals: Arrivals<'stallOrder'> = {
  stallOrder(place, id, { userId, amount }) {
    const order = place.db(stallOrders).find(id)!
    if (amount !== dueFor(order) || !payOrder(place, order)) return false
    const trade = { originType: moneySource.stallOrder, originId: id, originOrderNo: order.orderNo }
    bookExpense(place, { ...trade, userId, amount })
  },
}
