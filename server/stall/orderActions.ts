import {
  collection,
  GroupAdminPermission,
  memberRole,
  moneySource,
  stallKind,
  stallOrderState,
  stallPayment,
} from '../../src/utils/codes'
import { getCodeLabel } from '../../src/utils/codeTable'
import { bookIncome } from '../commerce/income'
import { orderAccess } from '../commerce/orderAccess'
import { Refusal, sameId, text, type Db, type Id, type Town } from '../core'
import { dateTime } from '../core/time'
import type { Caller, Person } from '../world/people'
import { closeOrder, costOfOrder, moveOrder, stallOrders, type StallOrderRow } from './orders'
import { settleStalls } from './queue'
import { findStall, hasRight, roleIn } from './staff'

const { unpaid, toVerify, cancelled, verified, done, passed } = stallOrderState

const sells = (db: Db, { stallId }: StallOrderRow, user: Person) =>
  hasRight(db, findStall(db, stallId), user, GroupAdminPermission.orders)

export const orderFor = orderAccess<StallOrderRow>({
  orders: stallOrders,
  settle: settleStalls,
  sells,
  helps: (db, { stallId }, user) => roleIn(db, findStall(db, stallId), user).role !== memberRole.member,
})

/** Two people act on one order from lists that are minutes old: whoever comes second hears how it stands. */
function checkState({ status }: StallOrderRow, wanted: number[], action: string) {
  if (!wanted.includes(status)) throw new Refusal(`订单${getCodeLabel('StallOrderStatus', status)}，不能${action}`)
}

/** Answers whether it wasn't done already; so do the others. */
export function cancelOrder(caller: Caller, order: StallOrderRow) {
  if (order.status === cancelled) return false
  checkState(order, sells(caller.db, order, caller.user) ? [unpaid, toVerify] : [unpaid], '取消')
  closeOrder(caller.db, order, cancelled)
  settleStalls(caller)
  return true
}

export function passOrder({ db }: Caller, order: StallOrderRow) {
  if (order.status === passed) return false
  if (findStall(db, order.stallId).type !== stallKind.queue) throw new Refusal('该摊位没有排号')
  checkState(order, [toVerify], '过号')
  closeOrder(db, order, passed)
  return true
}

/** Its buyer has the goods: the seller gets what was paid online. */
export function finishOrder(town: Town, order: StallOrderRow) {
  if (order.status === done) return
  checkState(order, [verified], '确认收货')
  moveOrder(town.db, order, done)
  order.finishedAt = town.clock.now()
  if (order.paymentType !== collection.platform) return
  bookIncome(town, {
    userId: findStall(town.db, order.stallId).ownerId,
    amount: costOfOrder(order),
    originType: moneySource.stallOrder,
    originId: order.id,
    originOrderNo: order.orderNo,
  })
}

/** Hands out what a buyer's code stands for, once: the code alone says which order it is. */
export function verifyCode(caller: Caller, body: Record<string, unknown>) {
  const { db, clock, user } = caller
  settleStalls(caller)
  const code = text(body.code, { name: '核销码' })
  const order = db(stallOrders).filter((one) => one.code === code)[0]
  if (!order) throw new Refusal(body.orderType === 'stall' ? '这是摊位码，请扫描买家订单里的核销码' : '核销码无效')
  // Its seller was asked about the order that the code names.
  if (body.id !== undefined && !sameId(order.id, body.id as Id)) throw new Refusal('核销码无效')
  if (!sells(db, order, user)) throw new Refusal('这不是您摊位的订单，不能核销')
  if (order.verifiedAt !== undefined) throw new Refusal(`该订单已于${dateTime(order.verifiedAt).slice(11, 16)}核销`)
  checkState(order, [toVerify], '核销')
  moveOrder(db, order, verified)
  order.verifiedAt = clock.now()
  return order
}

/** Where the seller collects by own codes, they alone know what has arrived. Answers whether it is news. */
export function setOrderStatus({ db, clock }: Town, order: StallOrderRow, wanted: number) {
  const isSame = order.status === wanted
  const mayBe = order.paymentType === collection.ownCodes && order.status === unpaid && wanted === toVerify
  if (!isSame && !mayBe) throw new Refusal('当前状态不允许修改')
  order.isChecked = true
  if (isSame) return false
  Object.assign(order, { payStatus: stallPayment.paid, paidAt: clock.now() })
  moveOrder(db, order, toVerify)
  return true
}

export function checkReminder(order: StallOrderRow, wanted: typeof unpaid | typeof verified) {
  checkState(order, [wanted], '提醒')
}

/** Once it is paid or over, only who manages the stall's orders adds to its proofs or takes from them. */
export function checkProvable({ db, user }: Caller, order: StallOrderRow) {
  if (!sells(db, order, user)) checkState(order, [unpaid], '修改付款凭证')
}
