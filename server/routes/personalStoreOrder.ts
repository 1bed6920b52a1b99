import type {
  PersonalStoreOrder,
  PersonalStoreOrderDraft,
  PersonalStoreOrderFigures,
} from '../../src/api/personalStoreOrder'
import { collection, GroupAdminPermission, storeOrderState } from '../../src/utils/codes'
import { remind, remindAnew } from '../chat/notifyAbout'
import { restDueWords, unpaidWords } from '../commerce/dueNews'
import { addMarks, readMarks } from '../commerce/marks'
import { paymentAnswer } from '../commerce/payments'
import { checkNothingSent, codeNews, hasUnchecked, keepVouchers } from '../commerce/vouchers'
import { namedIds, ok, page, pageOrAll, refuse, route, signedIn, whole, type Id } from '../core'
import { sendWorkbook } from '../core/workbook'
import { helpedStore, storeFor } from '../store/staff'
import {
  cancelOrder,
  changeReceiver,
  checkState,
  confirmReceipt,
  hideOrder,
  isShownTo,
  orderFor,
  setPostage,
  setStatuses,
  ship,
} from '../store/orderActions'
import { createOrder, freightAgain, paymentFor, proposeOrder } from '../store/ordering'
import { storeOrderRecord } from '../store/orderRecord'
import { orderSide, paidFigures, settleStoreOrders, storeOrders } from '../store/orders'
import { isWanted } from '../store/orderSearch'
import { orderSheet } from '../store/orderSheet'
import { tellBuyer, tellCancelled, tellOther } from '../store/tell'
import { startTransfer } from '../store/transfers'

const { unpaid, restDue, paid, toShip, shipped, received } = storeOrderState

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
  if (order.paymentType !== collection.platform) return refuse('该订单由店长直接收款')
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

route('personalStoreOrder/cancel', signedIn, (call) => {
  const order = orderFor(call, call.body.id, 'either')
  if (cancelOrder(call, order)) tellCancelled(call, order)
  return ok(null, '取消成功')
})

route('personalStoreOrder/confirmReceive', signedIn, (call) => {
  const order = orderFor(call, call.body.id, 'buyer')
  if (confirmReceipt(call, order)) tellOther(call, order, '已确认收货')
  return ok(null, '确认收货成功')
})

/** Some pages send the order, others its id alone. */
const sentId = (sent: unknown) => (typeof sent === 'object' && sent ? (sent as { id?: unknown }).id : sent)

const reminder = (path: string, side: 'buyer' | 'staff', states: number[], action: string, content: string) =>
  route(`personalStoreOrder/${path}`, signedIn, (call) => {
    const order = orderFor(call, sentId(call.sent), side)
    // A list may be older than what it reminds of.
    checkState(order, states, action)
    if (content === unpaidWords) checkNothingSent(order)
    remind(side === 'staff' ? tellBuyer : tellOther, call, order, content)
    return ok(null, '提醒成功')
  })
reminder('remindDelivery', 'buyer', [paid, toShip], '提醒发货', '的买家提醒您发货')
reminder('remindPay', 'staff', [unpaid, restDue], '提醒支付', unpaidWords)
reminder('remindConfirm', 'staff', [shipped, received], '提醒收货', '已发货，请及时确认收货')

route('personalStoreOrder/delete/:id/:side', signedIn, (call) => {
  const side = whole(call.params.side, { name: '订单列表', most: 1 })
  hideOrder(orderFor(call, call.params.id, side === orderSide.store ? 'seller' : 'buyer'), side)
  return ok(null, '删除成功')
})

route('personalStoreOrder/updatePostage', signedIn, (call) => {
  const order = orderFor(call, call.body.id, 'seller')
  const { status } = order
  const isProven = hasUnchecked(order)
  setPostage(call, order, call.body)
  const news = { [restDue]: restDueWords, [paid]: codeNews.confirmed }[order.status]
  if (news && order.status !== status) tellBuyer(call, order, news)
  // Its seller has looked at the proof in vain.
  else if (isProven) remindAnew(tellBuyer, call, order, unpaidWords)
  return ok(null, '运费修改成功')
})

const ordersIn = (call: Parameters<typeof orderFor>[0] & { body: Record<string, unknown> }, side: 'seller' | 'staff') =>
  namedIds(call.body.ids).map((id) => orderFor(call, id, side))

route('personalStoreOrder/batchUpdateOrderStatus', signedIn, (call) => {
  const status = whole(call.body.status, { name: '订单状态', most: 8 })
  for (const order of setStatuses(call, ordersIn(call, 'seller'), status)) {
    if (order.userId === call.user.id) continue
    if (status === paid) tellBuyer(call, order, codeNews.confirmed)
    else remindAnew(tellBuyer, call, order, unpaidWords)
  }
  return ok(null, '修改成功')
})

const mostMarks = 5

route('personalStoreOrder/updateMark', signedIn, (call) => {
  orderFor(call, call.body.id, 'staff').marks = readMarks(call.body.markContent, mostMarks)
  return ok(null, '标记成功')
})

route('personalStoreOrder/batchUpdateMark', signedIn, (call) => {
  addMarks(ordersIn(call, 'staff'), readMarks(call.body.markContent, mostMarks), mostMarks)
  return ok(null, '标记成功')
})

route('personalStoreOrder/uploadPaymentCertificatePic', signedIn, (call) => {
  const order = orderFor(call, call.body.id, 'either')
  if (keepVouchers(call, order)) tellOther(call, order, codeNews.proven)
  return ok(null, '保存成功')
})

route('personalStoreOrder/changeReceiveAddress', signedIn, (call) => {
  changeReceiver(call, orderFor(call, call.body.id, 'buyer'), call.body.addressId)
  return ok(null, '修改成功')
})

route('personalStoreOrder/delivery', signedIn, (call) => {
  const order = orderFor(call, call.body.id, 'seller')
  if (ship(call, order, call.body)) tellOther(call, order, '已发货')
  return ok(null, '发货成功')
})

route('personalStoreOrder/export', signedIn, (call) => {
  const { db, body } = call
  settleStoreOrders(call)
  const store = storeFor(call, body.storeId, GroupAdminPermission.orders)
  const ids = namedIds(body.ids)
  const isChosen = ({ id, status }: { id: number; status: number }) =>
    body.isSelectAll ? (body.status ?? status) == status : ids.includes(String(id))
  const orders = db(storeOrders)
    .filter((order) => order.storeId === store.id && isShownTo('store', order) && isChosen(order))
    .sort((a, b) => b.time - a.time)
  if (!orders.length) return refuse('请选择要操作的订单')
  return sendWorkbook(call.request, '店铺订单数据', orderSheet(db, orders, call.user))
})

route('personalStoreOrder/startTransferOrder/:id', signedIn, (call) =>
  ok<Id>(startTransfer(call, orderFor(call, call.params.id, 'either')).id),
)
