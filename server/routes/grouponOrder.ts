import type { GrouponOrder, GrouponOrderFigures, OfferedOrder, PlacedOrder } from '../../src/api/grouponOrder'
import { collection, dispatchPayment, dispatchState, groupOrderState, memberRole } from '../../src/utils/codes'
import { remind, remindAnew } from '../chat/notifyAbout'
import { unpaidWords } from '../commerce/dueNews'
import { addMarks, isPublic, readMarks } from '../commerce/marks'
import { checkNothingSent, codeNews, keepVouchers } from '../commerce/vouchers'
import { openPayment, paymentAnswer } from '../commerce/payments'
import { namedIds, ok, page, refuse, Refusal, route, sameId, signedIn, whole, type Id } from '../core'
import { dispatches } from '../groupBuy/dispatches'
import { countStorage } from '../groupBuy/dispatchDraft'
import { dispatchFor } from '../groupBuy/dispatching'
import { orderFigures } from '../groupBuy/figures'
import { findGroupBuy, groupBuyFor, helpedGroupBuy, roleIn } from '../groupBuy/staff'
import { mergeOrders } from '../groupBuy/merging'
import { cancelOrder, orderFor, setOrderStatuses } from '../groupBuy/orderActions'
import { createOrders, proposeOrders } from '../groupBuy/ordering'
import { isOver, orderRecord } from '../groupBuy/orderRecord'
import { groupOrders, settleOrders } from '../groupBuy/orders'
import { remindToDispatch } from '../groupBuy/remindToDispatch'
import { stockToAskFor } from '../groupBuy/stockpile'
import { tellBuyer, tellCancelled, tellNextStep, tellOther, tellOtherOfParcel } from '../groupBuy/tell'
import {
  accept,
  checkGivable,
  checkWaiting,
  findTransfer,
  groupTransfers,
  hold,
  priceOf,
  release,
  startTransfer,
  transferState,
  withdraw,
} from '../groupBuy/transfers'

route('grouponOrder/confirm', signedIn, (call) => ok<GrouponOrder[]>(proposeOrders(call, call.user, call.body)))

route('grouponOrder/create', signedIn, (call) =>
  ok<ReturnType<typeof paymentAnswer>>(paymentAnswer(createOrders(call, call.user, call.sent)), '下单成功'),
)

route('grouponOrder/getOne/:id', signedIn, (call) => {
  if (!call.db(groupOrders).find(call.params.id)) return ok<PlacedOrder | null>(null, '订单不存在')
  return ok<PlacedOrder | null>(orderRecord(call, orderFor(call, call.params.id, 'reader'), call.user) as PlacedOrder)
})

route(
  'grouponOrder/selectByUser',
  signedIn,
  (call) => {
    const { db, user, query } = call
    settleOrders(call)
    const rows = db(groupOrders)
      .filter((order) => order.userId === user.id && !order.isHidden)
      .filter(({ status }) => query.status === undefined || status === Number(query.status))
      .filter(({ grouponId }) => !query.grouponId || sameId(grouponId, query.grouponId))
      .sort((a, b) => b.time - a.time)
    return ok<GrouponOrder[]>(page(rows, query).map((order) => orderRecord(call, order, user, 'payParams')))
  },
  { method: 'GET' },
)

/** The orders of a group-buy. Who doesn't help to run it sees their own. */
route('grouponOrder/select', signedIn, (call) => {
  const { db, user, body } = call
  settleOrders(call)
  const groupBuy = findGroupBuy(db, body.grouponId)
  const isStaff = roleIn(db, groupBuy, user).role !== memberRole.member
  const rows = db(groupOrders)
    .filter((order) => order.grouponId === groupBuy.id && (isStaff || (order.userId === user.id && !order.isHidden)))
    .filter(({ status }) => (body.status ?? status) == status)
    .sort((a, b) => b.time - a.time)
  return ok<GrouponOrder[]>(page(rows, body).map((order) => orderRecord(call, order, user, 'payParams')))
})

route(
  'grouponOrder/getStatisticData/:id',
  signedIn,
  (call) => ok<GrouponOrderFigures>(orderFigures(call, helpedGroupBuy(call, call.params.id).id)),
  { method: 'GET' },
)

route('grouponOrder/cancel/:id', signedIn, (call) => {
  const order = orderFor(call, call.params.id, 'either')
  if (cancelOrder(call, order)) tellCancelled(call, order)
  return ok(null, '取消成功')
})

route('grouponOrder/delete/:id', signedIn, (call) => {
  const order = orderFor(call, call.params.id, 'buyer')
  if (!isOver(order)) return refuse('当前状态不允许删除')
  order.isHidden = true
  return ok(null, '删除成功')
})

route('grouponOrder/remindGrouponOwner/:id', signedIn, (call) => {
  remind(tellOther, call, orderFor(call, call.params.id, 'buyer'), '的团员提醒您确认不再加收尾款')
  return ok(null, '提醒成功')
})

route('grouponOrder/remindUserDelivery/:id', signedIn, (call) => {
  remindToDispatch(call, [orderFor(call, call.params.id, 'seller')])
  return ok(null, '提醒成功')
})

const { unpaid, paid, restDue } = groupOrderState

/** For an order or for a parcel: no two of them have the same id. */
route('grouponOrder/remindUserPay/:id/:kind', signedIn, (call) => {
  const { id } = call.params
  if (call.db(dispatches).find(id)) {
    const dispatch = dispatchFor(call, id, 'leader')
    if (dispatch.status === dispatchState.cancelled || dispatch.payStatus === dispatchPayment.paid)
      return refuse('该排发订单无需支付')
    remind(tellOtherOfParcel, call, dispatch, unpaidWords)
  } else {
    const order = orderFor(call, id, 'seller')
    // The leader's list may be older than the payment.
    if (order.status !== unpaid && order.status !== restDue) return refuse('该订单无需支付')
    // "待支付" would ask for all payments again.
    checkNothingSent(order, order.status === restDue ? '“待补款”' : undefined)
    remind(tellOther, call, order, `的订单${unpaidWords}`)
  }
  return ok(null, '提醒成功')
})

route('grouponOrder/mergeOrder', signedIn, (call) => {
  const ids = namedIds(call.body.ids)
  const orders = ids.map((id) => orderFor(call, id, 'seller'))
  for (const { grouponId } of orders) groupBuyFor(call, grouponId)
  tellOther(call, mergeOrders(call, orders), '的订单已合并')
  return ok(null, '合并成功')
})

route('grouponOrder/updateOrderStatus', signedIn, (call) => {
  const ids = namedIds(call.body.ids)
  const status = whole(call.body.status, { name: '订单状态', most: 10 })
  const orders = ids.map((id) => orderFor(call, id, 'seller'))
  for (const order of setOrderStatuses(call, orders, status)) {
    if (status === paid) tellBuyer(call, order, `的订单${codeNews.confirmed}`)
    if (status === unpaid) remindAnew(tellBuyer, call, order, `的订单${unpaidWords}`)
    // Its leader may have said before that they charge no more.
    else if (order.status !== paid) tellNextStep(call, order)
  }
  return ok(null, '修改成功')
})

route('grouponOrder/uploadPaymentCertificatePic', signedIn, (call) => {
  const order = orderFor(call, call.body.id, 'either')
  if (keepVouchers(call, order)) tellOther(call, order, `的订单${codeNews.proven}`)
  return ok(null, '保存成功')
})

const mostMarks = 5

route('grouponOrder/updateMark', signedIn, (call) => {
  orderFor(call, call.body.id, 'seller').marks = readMarks(call.body.markContent, mostMarks)
  return ok(null, '标记成功')
})

route('grouponOrder/batchInsertMarkContent', signedIn, (call) => {
  const ids = namedIds(call.body.ids)
  const orders = ids.map((id) => orderFor(call, id, 'seller'))
  addMarks(orders, readMarks(call.body.markContent, mostMarks), mostMarks)
  return ok(null, '标记成功')
})

route('grouponOrder/startTransferOrder/:id', signedIn, (call) =>
  ok<Id>(startTransfer(call, orderFor(call, call.params.id, 'either')).id),
)

/** Whoever got the card may look: the server is never told to whom it was sent. */
route('grouponOrder/viewTransferOrder/:id', signedIn, (call) => {
  const { db, user } = call
  settleOrders(call)
  const transfer = db(groupTransfers).find(call.params.id)
  if (!transfer) return ok<OfferedOrder | null>(null, '转单信息不存在')
  const order = db(groupOrders).find(transfer.orderId)!
  const record = orderRecord(call, order, user) as PlacedOrder
  const kept = stockToAskFor(db, [order]).flatMap(({ lines }) => lines)
  return ok<OfferedOrder | null>({
    ...record,
    payParams: record.grouponOrderPayDtos,
    payCertificatePic: null,
    markContent: JSON.stringify(order.marks.filter(isPublic)),
    transferOrderStatus: transfer.status,
    isUser: transfer.userId === user.id,
    stockpileAmount: countStorage(call, kept).storageFee / 100,
  })
})

route('grouponOrder/cancelTransferOrder/:id', signedIn, (call) => {
  const transfer = findTransfer(call.db, call.params.id)
  if (transfer.userId !== call.user.id) return refuse('只有发起人可以取消转单')
  if (transfer.status === transferState.withdrawn) return ok(null, '取消成功')
  checkWaiting(call, transfer, call.user)
  withdraw(transfer)
  return ok(null, '取消成功')
})

const byCodes = 4

/** Online the new buyer pays what has been paid so far; the order is theirs when the money has arrived. */
route('grouponOrder/receiveTransferOrder/:id/:payType', signedIn, (call) => {
  const { db, clock, user, params } = call
  settleOrders(call)
  const transfer = findTransfer(db, params.id)
  const order = db(groupOrders).find(transfer.orderId)!
  // Asked again after a lost answer, it is theirs already.
  if (transfer.status === transferState.accepted && order.userId === user.id)
    return ok<ReturnType<typeof paymentAnswer>>(paymentAnswer(undefined), '接受转单成功')
  checkWaiting(call, transfer, user)
  if (order.userId === user.id) return refuse('不能接收自己的订单')
  checkGivable(db, order)
  const isOnline = order.paymentType === collection.platform
  if (isOnline === (Number(params.payType) === byCodes)) throw new Refusal('支付方式不正确')
  const amount = priceOf(db, order)
  if (!isOnline || !amount) {
    accept(call, transfer, order, user.id)
    return ok<ReturnType<typeof paymentAnswer>>(paymentAnswer(undefined), '接受转单成功')
  }
  hold(call, transfer, user)
  const targets = [{ kind: 'groupTransfer' as const, id: transfer.id }]
  return ok<ReturnType<typeof paymentAnswer>>(
    paymentAnswer(openPayment(db, clock.now(), { userId: user.id, amount, targets })),
  )
})

route('grouponOrder/transferPayFail/:id', signedIn, (call) => {
  const transfer = findTransfer(call.db, call.params.id)
  if (transfer.heldBy === call.user.id) release(transfer)
  return ok()
})
