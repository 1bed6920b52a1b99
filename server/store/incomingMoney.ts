import { moneySource, storeOrderState } from '../../src/utils/codes'
import type { ChatPlace } from '../chat/rules'
import { restDueWords } from '../commerce/dueNews'
import { returnMoney, type Arrivals } from '../commerce/incomingMoney'
import { bookExpense } from '../commerce/income'
import { people } from '../world/people'
import { receiveMoney, settleStoreOrders, storeOrders, type StoreOrderRow } from './orders'
import { paidWords, tellBuyer, tellSellers } from './tell'
import { accept, findTransfer } from './transfers'

function tell(place: ChatPlace, order: StoreOrderRow, amount: number) {
  const trade = { originType: moneySource.storeOrder, originId: order.id, originOrderNo: order.orderNo }
  bookExpense(place, { ...trade, userId: order.userId, amount })
  if (order.status !== storeOrderState.restDue) return tellSellers(place, order, paidWords)
  // The store has raised the freight while it was being paid: there is nothing to send yet.
  tellSellers(place, order, '有新的付款订单')
  tellBuyer(place, order, restDueWords)
}

export const storeArrivals: Arrivals<'storeOrder' | 'storeTransfer'> = {
  storeOrder(place, id, payment) {
    settleStoreOrders(place)
    const order = place.db(storeOrders).find(id)!
    const kept = receiveMoney(place, order, payment)
    if (!kept) return returnMoney(place, payment, 'storeOrder', order.userId === payment.userId ? id : undefined)
    tell(place, order, kept)
  },
  storeTransfer(place, id, payment) {
    const { userId, amount } = payment
    const transfer = findTransfer(place.db, id)
    if (!accept(place, transfer, place.db(people).find(userId)!)) return returnMoney(place, payment, 'storeOrder')
    tell(place, place.db(storeOrders).find(transfer.orderId)!, amount)
  },
}
