import type { PersonalStoreTransferRecord } from '../../src/api/personalStoreTransferRecord'
import { collection, GroupAdminPermission, storeTransferState } from '../../src/utils/codes'
import { openPayment, paymentAnswer } from '../commerce/payments'
import { ok, page, refuse, route, signedIn, whole, type Db } from '../core'
import { dateTime } from '../core/time'
import { storeFor } from '../store/staff'
import { offeredRecord } from '../store/orderRecord'
import { settleStoreOrders, storeOrders, totalOf } from '../store/orders'
import {
  accept,
  checkAcceptable,
  findTransfer,
  hold,
  latestTransferOf,
  reviewTransfer,
  storeTransfers,
  withdraw,
  type StoreTransferRow,
} from '../store/transfers'
import type { Person } from '../world/people'

const orderOf = (db: Db, { orderId }: StoreTransferRow) => db(storeOrders).find(orderId)!

function transferRecord(db: Db, transfer: StoreTransferRow, reader: Person): PersonalStoreTransferRecord {
  const { id, status, userId: orderUserId, time } = transfer
  const transferOrder = offeredRecord(db, orderOf(db, transfer), reader)
  return { id, status, orderUserId, createTime: dateTime(time), transferOrder }
}

/** What a store has to decide on, by order: whoever knows a record's own id can take the order. */
route('personalStoreTransferRecord/select', signedIn, (call) => {
  const { db, user, body } = call
  const store = storeFor(call, body.storeId, GroupAdminPermission.orders)
  const rows = db(storeTransfers)
    .filter((transfer) => orderOf(db, transfer).storeId === store.id)
    .filter(({ status }) => (body.status ?? status) == status)
    .sort((a, b) => b.time - a.time)
  return ok<PersonalStoreTransferRecord[]>(
    page(rows, body).map((transfer) => ({ ...transferRecord(db, transfer, user), id: transfer.orderId })),
  )
})

/** Whoever got the card may look: the server is never told to whom it was sent. */
route('personalStoreTransferRecord/select/:id', signedIn, (call) => {
  settleStoreOrders(call)
  const transfer = call.db(storeTransfers).find(call.params.id)
  if (!transfer) return ok<PersonalStoreTransferRecord | null>(null, '转单信息不存在')
  return ok<PersonalStoreTransferRecord | null>(transferRecord(call.db, transfer, call.user))
})

const approves = 1
const refuses = 4

route('personalStoreTransferRecord/audit/:orderId/:result', signedIn, (call) => {
  const transfer = latestTransferOf(call.db, call.params.orderId)
  storeFor(call, orderOf(call.db, transfer).storeId, GroupAdminPermission.orders)
  const result = whole(call.params.result, { name: '审核结果' })
  if (result !== approves && result !== refuses) return refuse('审核结果格式错误')
  reviewTransfer(transfer, result === approves)
  return ok(null, '操作成功')
})

route('personalStoreTransferRecord/cancelTransferOrder/:id', signedIn, (call) => {
  const transfer = findTransfer(call.db, call.params.id)
  if (transfer.userId !== call.user.id) return refuse('只有发起人可以取消转单')
  withdraw(call, transfer)
  return ok(null, '取消成功')
})

const byCodes = 4

/** Online the new buyer pays the whole sum; the order is theirs when the money has arrived. */
route('personalStoreTransferRecord/receiveTransferOrder/:id/:payType', signedIn, (call) => {
  const { db, clock, user, params } = call
  settleStoreOrders(call)
  const transfer = findTransfer(db, params.id)
  const order = orderOf(db, transfer)
  // Asked again after a lost answer, it is theirs already.
  if (transfer.status === storeTransferState.received && order.userId === user.id)
    return ok<ReturnType<typeof paymentAnswer>>(paymentAnswer(undefined), '接受转单成功')
  checkAcceptable(call, transfer, order, user)
  const isOnline = order.paymentType === collection.platform
  if (isOnline === (Number(params.payType) === byCodes)) return refuse('支付方式不正确')
  const amount = totalOf(order)
  if (!isOnline || !amount) {
    accept(call, transfer, user)
    return ok<ReturnType<typeof paymentAnswer>>(paymentAnswer(undefined), '接受转单成功')
  }
  hold(call, transfer, user)
  const targets = [{ kind: 'storeTransfer' as const, id: transfer.id }]
  const payment = openPayment(db, clock.now(), { userId: user.id, amount, targets })
  return ok<ReturnType<typeof paymentAnswer>>(paymentAnswer(payment))
})
