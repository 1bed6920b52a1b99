import type { BoothOrder, BoothOrderFigures, BoothOrderPreview } from '../../src/api/boothOrder'
import { stallOrderState, stallPayment } from '../../src/utils/codes'
import { remind } from '../chat/notifyAbout'
import { unpaidWords } from '../commerce/dueNews'
import { readMarks } from '../commerce/marks'
import { failPayment, findPayment, paymentAnswer } from '../commerce/payments'
import { checkNothingSent, codeNews, keepVouchers } from '../commerce/vouchers'
import { ok, page, refuse, Refusal, route, sameId, signedIn, whole } from '../core'
import type { PageQuery } from '../core/page'
import { checkEntrance } from '../stall/entrance'
import { orderFigures } from '../stall/figures'
import {
  cancelOrder,
  checkProvable,
  checkReminder,
  finishOrder,
  orderFor,
  passOrder,
  setOrderStatus,
  verifyCode,
} from '../stall/orderActions'
import { buy, chargeFor, proposeOrder, readRemark } from '../stall/ordering'
import { orderRecord } from '../stall/orderRecord'
import { ordersOf, stallOrders, type StallOrderRow } from '../stall/orders'
import { changeCoupon, checkPayable } from '../stall/paying'
import { settleStalls } from '../stall/queue'
import { findStall, helpedStall } from '../stall/staff'
import { refundOf, tellBuyer, tellSellers } from '../stall/tell'

route('boothOrder/validateBuy/:id', signedIn, (call) => {
  settleStalls(call)
  checkEntrance(call, findStall(call.db, call.params.id), call.user.id)
  return ok<boolean>(true)
})

route('boothOrder/confirm/:id', signedIn, (call) =>
  ok<BoothOrderPreview>(proposeOrder(call, call.params.id, call.sent)),
)

type Charged = ReturnType<typeof paymentAnswer>

/** Both reports of a payment that came to nothing name the order by its own number. */
const charged = (call: Parameters<typeof chargeFor>[0], order: StallOrderRow): Charged => ({
  ...paymentAnswer(chargeFor(call, order)),
  orderNo: order.orderNo,
})

route('boothOrder/buy', signedIn, (call) => ok<Charged>(charged(call, buy(call, call.body)), '下单成功'))

route('boothOrder/pay', signedIn, (call) => {
  const { body } = call
  const order = orderFor(call, body.id, 'buyer')
  checkPayable(order)
  const remark = readRemark(body.remark)
  changeCoupon(call, order, body.couponId)
  order.remark = remark
  return ok<Charged>(charged(call, order))
})

/** A late report never undoes money that has come; the order keeps its coupon for the next try. */
route('boothOrder/handlerPayError', signedIn, ({ db, user, body }) => {
  failPayment(findPayment(db, body.orderNo), user.id)
  return ok()
})

function newestFirst(orders: StallOrderRow[], query: PageQuery & { status?: unknown }) {
  // An empty status means all of them, as no status does.
  const wanted = query.status === null || query.status === '' ? undefined : query.status
  const rows = orders.filter(({ status }) => wanted === undefined || status === Number(wanted))
  return page(
    rows.sort((a, b) => b.time - a.time),
    query,
  )
}

route('boothOrder/select', signedIn, (call) => {
  const { db, user, body } = call
  settleStalls(call)
  const own = db(stallOrders).filter(
    ({ userId, stallId }) => userId === user.id && (!body.boothId || sameId(stallId, Number(body.boothId))),
  )
  return ok<BoothOrder[]>(newestFirst(own, body).map((order) => orderRecord(db, order, user)))
})

route('boothOrder/selectForAdmin', signedIn, (call) => {
  const { db, user, body } = call
  settleStalls(call)
  const { id } = helpedStall(call, body.boothId)
  return ok<BoothOrder[]>(newestFirst(ordersOf(db, id), body).map((order) => orderRecord(db, order, user)))
})

route('boothOrder/getOne/:id', signedIn, (call) =>
  ok<BoothOrder>(orderRecord(call.db, orderFor(call, call.params.id, 'reader'), call.user)),
)

const { unpaid, toVerify, verified, done } = stallOrderState
const withCode: number[] = [toVerify, verified, done]

route('boothOrder/getOrderCode/:id', signedIn, (call) => {
  const { id, code, status } = orderFor(call, call.params.id, 'buyer')
  return withCode.includes(status) ? ok<{ id: number; code: string }>({ id, code }) : refuse('该订单暂无核销码')
})

route('boothOrder/verify', signedIn, (call) => {
  tellBuyer(call, verifyCode(call, call.body), '已核销，请清点制品后确认收货', 'stallHandover')
  return ok(null, '核销成功')
})

route('boothOrder/cancel/:id', signedIn, (call) => {
  const order = orderFor(call, call.params.id, 'either')
  if (cancelOrder(call, order)) {
    if (order.userId === call.user.id) tellSellers(call, order, `已被买家取消${refundOf(order, 'seller')}`)
    else tellBuyer(call, order, `已被摊主取消${refundOf(order)}`)
  }
  return ok(null, '取消成功')
})

route('boothOrder/passQueue/:id', signedIn, (call) => {
  const order = orderFor(call, call.params.id, 'seller')
  if (passOrder(call, order)) tellBuyer(call, order, `已过号${refundOf(order)}`, 'stallHandover')
  return ok(null, '过号成功')
})

route('boothOrder/finish/:id', signedIn, (call) => {
  finishOrder(call, orderFor(call, call.params.id, 'buyer'))
  return ok(null, '确认收货成功')
})

route('boothOrder/updateOrderStatus', signedIn, (call) => {
  const ids = Array.isArray(call.body.ids) ? call.body.ids : []
  const status = whole(call.body.status, { name: '订单状态', most: 1 })
  if (ids.length !== 1) throw new Refusal('请选择订单')
  const order = orderFor(call, ids[0], 'seller')
  if (setOrderStatus(call, order, status)) tellBuyer(call, order, codeNews.confirmed)
  return ok(null, '修改成功')
})

route('boothOrder/reminderPay/:id', signedIn, (call) => {
  const order = orderFor(call, call.params.id, 'seller')
  checkReminder(order, unpaid)
  checkNothingSent(order)
  remind(tellBuyer, call, order, unpaidWords)
  return ok(null, '提醒成功')
})

route('boothOrder/reminderConfirm/:id', signedIn, (call) => {
  const order = orderFor(call, call.params.id, 'seller')
  checkReminder(order, verified)
  remind(tellBuyer, call, order, '已核销，请确认收货', 'stallReceipt')
  return ok(null, '提醒成功')
})

const mostMarks = 20

route('boothOrder/updateMark', signedIn, (call) => {
  orderFor(call, call.body.id, 'seller').marks = readMarks(call.body.markContent, mostMarks)
  return ok(null, '标记成功')
})

route('boothOrder/uploadPaymentCertificatePic', signedIn, (call) => {
  const order = orderFor(call, call.body.id, 'reader')
  checkProvable(call, order)
  if (keepVouchers(call, order)) tellSellers(call, order, codeNews.proven)
  return ok(null, '保存成功')
})

/** For money that went back and didn't arrive. A repeat brings no second refund. */
route('boothOrder/refundAgain/:id', signedIn, (call) => {
  const order = orderFor(call, call.params.id, 'buyer')
  if (order.payStatus === stallPayment.refundLost) order.payStatus = stallPayment.refunded
  return ok(null, '申请成功')
})

route('boothOrder/getBoothOrderStatisticData/:id', signedIn, (call) =>
  ok<BoothOrderFigures>(orderFigures(call, helpedStall(call, call.params.id).id)),
)
