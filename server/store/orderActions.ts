import {
  collection,
  GroupAdminPermission,
  moneySource,
  storeOrderState,
  storeRole,
  storeTransferState,
} from '../../src/utils/codes'
import { getCodeLabel } from '../../src/utils/codeTable'
import { carrierName } from '../commerce/carriers'
import { bookIncome } from '../commerce/income'
import { orderAccess } from '../commerce/orderAccess'
import { sentTo } from '../commerce/receiver'
import { checkNothingSent } from '../commerce/vouchers'
import { figure, Refusal, text, type Db, type Town } from '../core'
import type { Caller, Person } from '../world/people'
import { hasRight, storeRoleOf } from './staff'
import { freightTo } from './ordering'
import {
  closeOrder,
  follow,
  orderSide,
  restOf,
  settleStoreOrders,
  storeOrders,
  totalOf,
  type StoreOrderRow,
} from './orders'
import { stores } from './stores'
import { endTransfer, storeTransfers } from './transfers'

const { unpaid, restDue, paid, toShip, shipped, received, done, timedOut, cancelled } = storeOrderState

/** As the lists of both sides call it: they say of an order whose time ran out that it was closed. */
export function stateWord(status: number) {
  if (status === timedOut) return '已关闭'
  return status === cancelled ? '已取消' : getCodeLabel('ShopOrderStatus', status)
}

export function checkState({ status }: StoreOrderRow, allowed: readonly number[], action: string) {
  if (!allowed.includes(status)) throw new Refusal(`订单${stateWord(status)}，不能${action}`)
}

/** Whether somebody may change the orders of a store. */
const sells = (db: Db, { storeId }: StoreOrderRow, user: Person) => {
  const store = db(stores).find(storeId)
  return store !== undefined && hasRight(db, store, user, GroupAdminPermission.orders)
}

const helps = (db: Db, { storeId }: StoreOrderRow, user: Person) => {
  const store = db(stores).find(storeId)
  return store !== undefined && storeRoleOf(db, store, user) !== storeRole.buyer
}

export const orderFor = orderAccess<StoreOrderRow>({
  orders: storeOrders,
  settle: settleStoreOrders,
  sells,
  helps,
  hasGivenAway: (db, order, user) =>
    db(storeTransfers).filter(
      (row) => row.orderId === order.id && row.userId === user.id && row.status === storeTransferState.received,
    ).length > 0,
})

export function cancelOrder({ db, user }: Caller, order: StoreOrderRow) {
  if (order.status === cancelled) return false
  checkState(order, sells(db, order, user) ? [unpaid, restDue, paid, toShip] : [unpaid], '取消')
  closeOrder(db, order, cancelled)
  endTransfer(db, order.id)
  return true
}

/** What was paid online is the store's from now on; the coupon is not at its expense. */
export function confirmReceipt(town: Town, order: StoreOrderRow) {
  if (order.status === done) return false
  checkState(order, [shipped, received], '确认收货')
  Object.assign(order, { status: done, finishedAt: town.clock.now() })
  const store = town.db(stores).find(order.storeId)
  if (order.paymentType === collection.platform && store) {
    const trade = { originType: moneySource.storeOrder, originId: order.id, originOrderNo: order.orderNo }
    bookIncome(town, { ...trade, userId: store.ownerId, amount: totalOf(order) })
  }
  return true
}

/**
 * Where the owner collects by own codes, the store alone knows what has arrived. All of them or none; answers those that
 * this has changed.
 */
export function setStatuses({ clock }: Town, orders: readonly StoreOrderRow[], wanted: number) {
  const mayBe = ({ paymentType, status }: StoreOrderRow) => paymentType === collection.ownCodes && status <= paid
  if ((wanted !== unpaid && wanted !== paid) || !orders.length || !orders.every(mayBe)) {
    throw new Refusal('当前状态无法操作')
  }
  const changed = new Set(orders.filter(({ status }) => status !== wanted))
  for (const order of changed) {
    if (wanted === paid) order.payments.push({ amount: restOf(order), paidAt: clock.now() })
    // Only the last payment is taken back. Where an order waits for its rest, that alone hasn't come.
    else if (order.status === paid) order.payments.pop()
    order.status = wanted
  }
  // Also those that stay as they were: their seller has looked.
  for (const order of orders) order.isChecked = true
  return changed
}

/** On own codes the seller says with it what has come for an order that was unpaid: only the rest is due then. */
export function setPostage({ clock }: Town, order: StoreOrderRow, body: Record<string, unknown>) {
  checkState(order, [unpaid, restDue], '修改运费')
  const postage = figure(body.postageAmount, { name: '运费', decimals: 2, most: 9999 })
  if (order.paymentType === collection.ownCodes && order.status === unpaid && body.receivedAmount !== undefined) {
    const amount = figure(body.receivedAmount, { name: '已收金额', decimals: 2, most: 9_999_999 })
    if (amount) order.payments.push({ amount, paidAt: clock.now() })
    order.isChecked = true
  } else checkNothingSent(order)
  order.postage = postage
  follow(order)
}

/** The freight that the store has set by hand stays within a province. */
export function changeReceiver({ db, user }: Caller, order: StoreOrderRow, addressId: unknown) {
  checkState(order, [unpaid], '修改地址')
  if (!addressId) throw new Refusal('请选择收货地址')
  const receiver = sentTo(db, user, addressId)
  const postage = freightTo(db, order.storeId, receiver, order.lines)
  if (receiver.provinceCode !== order.provinceCode) order.postage = postage
  Object.assign(order, receiver)
  follow(order)
}

const byCarrier = 0

/** Of what is sent only number and carrier count, and where it went: the label is written already. */
export function ship({ db, clock }: Town, order: StoreOrderRow, body: Record<string, unknown>) {
  const isSent = Number(body.deliveryType) === byCarrier
  const logisticsNo = isSent ? text(body.logisticsNo, { name: '快递单号', most: 50 }) : ''
  const logisticsCompany = isSent ? text(body.logisticsCompany, { name: '快递公司', most: 50 }) : ''
  if (isSent && !carrierName(logisticsCompany)) throw new Refusal('请选择快递公司')
  // Sent again after a lost answer, it is the same parcel.
  if (order.status === shipped && order.logisticsNo === logisticsNo) return false
  checkState(order, [paid, toShip], '发货')
  if (String(body.addressId ?? '') !== String(order.addressId ?? '')) throw new Refusal('收货地址已变更，请重新确认')
  Object.assign(order, {
    status: shipped,
    logisticsNo,
    logisticsCompany,
    tracking: [{ time: clock.now(), context: isSent ? '商家已发货，等待揽收' : '商家已发货，无需物流' }],
  })
  endTransfer(db, order.id)
  return true
}

/** Gone from one side's lists only. */
export function hideOrder(order: StoreOrderRow, side: number) {
  checkState(order, [done, timedOut, cancelled], '删除')
  if (!order.hiddenFrom.includes(side)) order.hiddenFrom.push(side)
}

export const isShownTo = (side: keyof typeof orderSide, { hiddenFrom }: StoreOrderRow) =>
  !hiddenFrom.includes(orderSide[side])
