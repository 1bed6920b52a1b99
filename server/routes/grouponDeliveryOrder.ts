import type { GrouponDeliveryOrder } from '../../src/api/grouponDeliveryOrder'
import type { AddressCopy } from '../../src/utils/addressCopy'
import { collection, dispatchPayment, dispatchState } from '../../src/utils/codes'
import { remind } from '../chat/notifyAbout'
import type { SignedInCall } from '../commerce/catalogue'
import { failPayment, openPayment, paymentAnswer, payments } from '../commerce/payments'
import { codeNews, keepVouchers } from '../commerce/vouchers'
import { namedIds, ok, page, refuse, Refusal, route, signedIn, text } from '../core'
import { freightTo, proposeDispatch, saveDispatch, shownGoods } from '../groupBuy/dispatchDraft'
import { costOfDispatch, dispatches, dispatchOf, firstDispatchId, type DispatchRow } from '../groupBuy/dispatches'
import { cancelDispatch, checkToShip, dispatchFor, payDispatch, receive, ship } from '../groupBuy/dispatching'
import { dispatchRecord, draftRecord } from '../groupBuy/dispatchRecord'
import { orderFor } from '../groupBuy/orderActions'
import { linesOf } from '../groupBuy/orders'
import { sends } from '../groupBuy/parcelGoods'
import { remindToDispatch } from '../groupBuy/remindToDispatch'
import { tellOtherOfParcel, tellParcelCancelled } from '../groupBuy/tell'

route('grouponDeliveryOrder/confirm', signedIn, (call) =>
  ok<GrouponDeliveryOrder>(draftRecord(call, proposeDispatch(call, call.body.deliveryIds))),
)

const newestFirst = 2

function isAskedFor({ deliveryStatusList, deliveryStatus }: Record<string, unknown>) {
  const asked = Array.isArray(deliveryStatusList) ? deliveryStatusList : [deliveryStatus ?? []].flat()
  const statuses = asked.map(Number)
  return ({ status }: DispatchRow) => !statuses.length || statuses.includes(status)
}

route('grouponDeliveryOrder/select', signedIn, (call) => {
  const { db, user, body } = call
  const rows = db(dispatches)
    .filter((row) => row.userId === user.id)
    .filter(isAskedFor(body))
    .sort((a, b) => (Number(body.orderBy) === newestFirst ? b.time - a.time : a.status - b.status || b.time - a.time))
  return ok<GrouponDeliveryOrder[]>(page(rows, body).map((row) => dispatchRecord(call, row)))
})

route('grouponDeliveryOrder/selectForGrouponOwner', signedIn, (call) => {
  const { db, user, body } = call
  const rows = db(dispatches)
    .filter(isAskedFor(body))
    .filter((row) => sends(db, row, user))
    .sort((a, b) => b.time - a.time)
  return ok<GrouponDeliveryOrder[]>(page(rows, body).map((row) => dispatchRecord(call, row)))
})

route('grouponDeliveryOrder/getForGrouponOwner/:id', signedIn, (call) =>
  ok<GrouponDeliveryOrder>(dispatchRecord(call, dispatchFor(call, call.params.id, 'leader'))),
)

route('grouponDeliveryOrder/getForUser/:id', signedIn, (call) =>
  ok<GrouponDeliveryOrder>(dispatchRecord(call, dispatchFor(call, call.params.id))),
)

function numbered(call: SignedInCall, number: unknown) {
  const wanted = text(number, { name: '排发编号' })
  const dispatch = call.db(dispatches).filter(({ deliveryNo }) => deliveryNo === wanted)[0]
  if (!dispatch) throw new Refusal('排发订单不存在')
  return dispatchFor(call, dispatch.id)
}

route('grouponDeliveryOrder/getOneByDeliveryNo/:no', signedIn, (call) =>
  ok<GrouponDeliveryOrder>(dispatchRecord(call, numbered(call, call.params.no))),
)

route('grouponDeliveryOrder/copyAddress/:id', signedIn, (call) => {
  const { addressId = 0, ...dispatch } = dispatchFor(call, call.params.id, 'either')
  const { receivePerson, receivePhone, receiveAddress, receiveAddressDetail } = dispatch
  return ok<AddressCopy>({ addressId, receivePerson, receivePhone, receiveAddress, receiveAddressDetail })
})

const idsIn = (body: Record<string, unknown>) => namedIds(shownGoods(body).map(({ id }) => id))

route('grouponDeliveryOrder/resetFreightAmount', signedIn, (call) => {
  const { body } = call
  const dispatch = body.id ? dispatchFor(call, body.id) : undefined
  return ok<number>(freightTo(call, dispatch, idsIn(body), body.addressId) / 100)
})

const targetOf = ({ id }: DispatchRow) => ({ kind: 'dispatch' as const, id })

/** Saves what the page has and opens its payment; its number serves as that of the trade, too. */
function charge(call: SignedInCall) {
  const dispatch = saveDispatch(call, call.body, idsIn(call.body))
  const amount = costOfDispatch(dispatch)
  const { deliveryNo } = dispatch
  if (dispatch.paymentType === collection.ownCodes) return { ...paymentAnswer(undefined), orderNo: deliveryNo }
  if (!amount) {
    payDispatch(call, dispatch, amount)
    return { ...paymentAnswer(undefined), orderNo: deliveryNo }
  }
  const { db, clock, user } = call
  const payment = openPayment(db, clock.now(), { userId: user.id, amount, targets: [targetOf(dispatch)] })
  return { ...paymentAnswer(payment), orderNo: deliveryNo }
}

for (const path of ['add', 'pay']) {
  route(`grouponDeliveryOrder/${path}`, signedIn, (call) => ok<ReturnType<typeof paymentAnswer>>(charge(call)))
}

route('grouponDeliveryOrder/handlePayError', signedIn, (call) => {
  const { db, user, body } = call
  const dispatch = numbered(call, body.deliveryNo)
  const open = db(payments).filter(({ targets }) =>
    targets.some((target) => target.kind === 'dispatch' && target.id === dispatch.id),
  )
  const failed = open.some((payment) => failPayment(payment, user.id))
  if (failed && dispatch.status === dispatchState.unpaid) dispatch.payStatus = dispatchPayment.failed
  return ok()
})

route('grouponDeliveryOrder/uploadPaymentCertificatePic', signedIn, (call) => {
  const dispatch = dispatchFor(call, call.body.id, 'either')
  if (keepVouchers(call, dispatch)) tellOtherOfParcel(call, dispatch, codeNews.proven)
  return ok(null, '保存成功')
})

route('grouponDeliveryOrder/cancel/:id', signedIn, (call) => {
  const dispatch = dispatchFor(call, call.params.id, 'either')
  cancelDispatch(call, dispatch)
  tellParcelCancelled(call, dispatch)
  return ok(null, '取消成功')
})

route('grouponDeliveryOrder/refundAgain/:id', signedIn, (call) => {
  const dispatch = dispatchFor(call, call.params.id)
  // A repeat brings no second refund.
  if (dispatch.payStatus === dispatchPayment.refundAgain) dispatch.payStatus = dispatchPayment.timedOut
  return ok(null, '申请成功')
})

/** A parcel by its own id, or all those with which the goods of an order go. */
function parcels(call: SignedInCall, id: unknown, side: 'member' | 'leader') {
  if (Number(id) >= firstDispatchId && call.db(dispatches).find(id)) return [dispatchFor(call, id, side)]
  const order = orderFor(call, id, side === 'member' ? 'buyer' : 'seller')
  return [...new Set(linesOf(call.db, order.id).flatMap((line) => dispatchOf(call.db, line) ?? []))]
}

const onItsWay: number[] = [dispatchState.shipped, dispatchState.received]

route('grouponDeliveryOrder/remindGrouponOwner/:id', signedIn, (call) => {
  const asked = parcels(call, call.params.id, 'member')
  if (!asked.length) return refuse('还没有申请排发')
  const waiting = asked.filter(({ status }) => status === dispatchState.toShip)
  if (!waiting.length) checkToShip(asked[0]!)
  for (const dispatch of waiting) remind(tellOtherOfParcel, call, dispatch, '的团员提醒您发货')
  return ok(null, '提醒成功')
})

route('grouponDeliveryOrder/remindUserConfirm/:id', signedIn, (call) => {
  const sent = parcels(call, call.params.id, 'leader').filter(({ status }) => onItsWay.includes(status))
  if (!sent.length) return refuse('没有待收货的排发')
  for (const dispatch of sent) remind(tellOtherOfParcel, call, dispatch, '已发货，请及时确认收货')
  return ok(null, '提醒成功')
})

route('grouponDeliveryOrder/remindUserDelivery', signedIn, (call) => {
  remindToDispatch(
    call,
    namedIds(call.body.orderIds).map((id) => orderFor(call, id, 'seller')),
  )
  return ok(null, '提醒成功')
})

/** A repeat finds it done. */
const receivable = [...onItsWay, dispatchState.done]

route('grouponDeliveryOrder/confirmReceived/:id', signedIn, (call) => {
  const sent = parcels(call, call.params.id, 'member').filter(({ status }) => receivable.includes(status))
  if (!sent.length) return refuse('还没有发货')
  for (const dispatch of sent) if (receive(call, dispatch)) tellOtherOfParcel(call, dispatch, '已确认收货')
  return ok(null, '确认收货成功')
})

route('grouponDeliveryOrder/updateLogisticsInfo', signedIn, (call) => {
  const dispatch = dispatchFor(call, call.body.id, 'leader')
  if (ship(call, dispatch, call.body)) tellOtherOfParcel(call, dispatch, '已发货')
  return ok(null, '发货成功')
})
