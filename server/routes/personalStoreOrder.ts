import type {
  PersonalStoreOrder,
  PersonalStoreOrderDraft,
  PersonalStoreOrderFigures,
} from '../../src/api/personalStoreOrder'
import { collection, storeOrderState } from '../../src/utils/codes'
import { paymentAnswer } from '../commerce/payments'
import { ok, page, pageOrAll, refuse, route, signedIn } from '../core'
import { helpedStore } from '../personalStore/helpers'
import { checkState, isShownTo, orderFor } from '../personalStore/orderActions'
import { createOrder, freightAgain, paymentFor, proposeOrder } from '../personalStore/ordering'
import { storeOrderRecord } from '../personalStore/orderRecord'
import { paidFigures, settleStoreOrders, storeOrders } from '../personalStore/orders'
import { isWanted } from '../personalStore/orderSearch'

const { unpaid, restDue } = storeOrderState

route('personalStoreOrder/confirm', signedIn, (call) =>
  ok<PersonalStoreOrderDraft>(proposeOrder(call, call.user, call.body)),
)

route('personalStoreOrder/resetPostageAmount', signedIn, (call) => ok<number>(freightAgain(call, call.user, call.body)))

type Paying = ReturnType<typeof paymentAnswer>

route('personalStoreOrder/createOrder', signedIn, (call) =>
  ok<Paying>(paymentAnswer(createOrder(call, call.user, call.body)), '下单成功'),
)

route('personalStoreOrder/continuePay', signedIn, (call) => {
  const order = orderFor(call, call.body.id, 'buyer')
  checkState(order, [unpaid, restDue], '支付')
  if (order.paymentType !== collection.platform) return refuse('该订单由店主直接收款')
  return ok<Paying>(paymentAnswer(paymentFor(call, order)))
})

route('personalStoreOrder/select', signedIn, (call) => {
  const { db, user, body } = call
  settleStoreOrders(call)
  const rows = db(storeOrders)
    .filter((order) => order.userId === user.id && isShownTo('buyer', order))
    .filter(({ status }) => (body.status ?? status) == status)
    .sort((a, b) => b.time - a.time)
  return ok<PersonalStoreOrder[]>(page(rows, body).map((order) => storeOrderRecord(db, order, user)))
})

route('personalStoreOrder/selectForStore', signedIn, (call) => {
  const { db, user, body } = call
  settleStoreOrders(call)
  const { id } = helpedStore(call, body.storeId)
  const rows = db(storeOrders)
    .filter((order) => order.storeId === id && isShownTo('store', order))
    .filter(({ status }) => (body.status ?? status) == status)
    .filter((order) => isWanted(db, order, body))
    .sort((a, b) => b.time - a.time)
  return ok<PersonalStoreOrder[]>(pageOrAll(rows, body).map((order) => storeOrderRecord(db, order, user)))
})

route('personalStoreOrder/select/:id', signedIn, (call) => {
  const order = orderFor(call, call.params.id, 'reader')
  return ok<PersonalStoreOrder>(storeOrderRecord(call.db, order, call.user))
})

route('personalStoreOrder/selectStatisticData', signedIn, (call) =>
  ok<PersonalStoreOrderFigures>(paidFigures(call, helpedStore(call, call.body.storeId).id)),
)
