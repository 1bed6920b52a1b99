import { collection, storeOrderState, storeTransferState } from '../../src/utils/codes'
import { addressesOf } from '../account/addresses'
import { notifyAbout } from '../chat/notifyAbout'
import type { ChatPlace } from '../chat/rules'
import { freeCoupons } from '../commerce/coupons'
import { sendsTo } from '../commerce/freight'
import { sentTo, type Receiver } from '../commerce/receiver'
import { returnWords } from '../commerce/refundWords'
import { Refusal, sameId, secretId, table, type Db, type Id, type Town } from '../core'
import type { Caller, Person } from '../world/people'
import { orderSide, paidOf, storeOrders, totalOf, type StoreOrderRow } from './orders'
import { joinStoreChat } from './publishing'
import { stores, templateOf } from './stores'

const { reviewed: waiting, approved, refused, received, withdrawn } = storeTransferState

/** An order that its buyer gives to somebody else, if its store agrees: who gets the card first and accepts has it. */
export interface StoreTransferRow {
  id: number
  orderId: number
  /** Whose order it was when it was offered. */
  userId: number
  /** A value of `storeTransferState`. */
  status: number
  time: number
  /** Somebody is paying for it: nobody else may, until then. */
  heldBy?: number
  heldUntil?: number
}

export const storeTransfers = table<StoreTransferRow>('storeTransfers')

const isOffered = ({ status }: StoreTransferRow) => status === waiting || status === approved

export const openTransferOf = (db: Db, orderId: number) =>
  db(storeTransfers).filter((row) => row.orderId === orderId && isOffered(row))[0]

const isGivable = ({ status }: StoreOrderRow) => status === storeOrderState.paid || status === storeOrderState.toShip

function checkGivable(order: StoreOrderRow) {
  if (!isGivable(order)) throw new Refusal('当前状态不允许转单')
}

/** One open record an order: a second start answers the first. */
export function startTransfer({ db, clock, user }: Caller, order: StoreOrderRow) {
  // Its next buyer pays nothing here: the store would give away what somebody has paid for.
  if (order.paymentType === collection.ownCodes && order.userId !== user.id) throw new Refusal('只有买家可以转单')
  checkGivable(order)
  const row = { id: secretId(), orderId: order.id, userId: order.userId, status: waiting, time: clock.now() }
  return openTransferOf(db, order.id) ?? db(storeTransfers).add(row)
}

const known = (transfer: StoreTransferRow | undefined) => {
  if (!transfer) throw new Refusal('转单信息不存在')
  return transfer
}
export const findTransfer = (db: Db, id: unknown) => known(db(storeTransfers).find(id))
export const latestTransferOf = (db: Db, orderId: Id) =>
  known(
    db(storeTransfers)
      .filter((row) => sameId(row.orderId, orderId))
      .pop(),
  )

export const release = (transfer: StoreTransferRow) =>
  Object.assign(transfer, { heldBy: undefined, heldUntil: undefined })

/** Its buyer takes the offer back, or there is nothing to give any more. */
export function withdraw({ clock }: Town, transfer: StoreTransferRow) {
  if (transfer.status === received) throw new Refusal('转单已被接收')
  if (!isOffered(transfer)) return
  if ((transfer.heldUntil ?? 0) > clock.now()) throw new Refusal('有人正在接收该转单，请稍后再试')
  release(transfer).status = withdrawn
}

/** For an order that has been shipped or closed: whoever pays for it just now gets their money back. */
export function endTransfer(db: Db, orderId: number) {
  const transfer = openTransferOf(db, orderId)
  if (transfer) release(transfer).status = withdrawn
}

/** Its store agrees that somebody else gets it, or doesn't. Only an approved one can be accepted. */
export function reviewTransfer(transfer: StoreTransferRow, isApproved: boolean) {
  const wanted = isApproved ? approved : refused
  if (transfer.status === wanted) return
  if (transfer.status !== waiting) throw new Refusal('该转单已处理')
  transfer.status = wanted
}

/**
 * Where it would go from then on, or why it can't. Its new buyer isn't asked, so no other address than the usual one will
 * do. The freight has been paid and stays.
 */
function newReceiver(db: Db, order: StoreOrderRow, user: Person): Receiver | string {
  const known = addressesOf(db, user)
  const address = known.length > 1 ? known.find(({ isDefault }) => isDefault) : known[0]
  if (!address) return known.length ? '请先设置默认收货地址' : '请先添加收货地址'
  const template = templateOf(db, db(stores).find(order.storeId)!)
  return sendsTo(template, address.provinceCode) ? sentTo(db, user, address.id) : '默认收货地址不在配送范围，请先修改'
}

export function checkAcceptable({ db, clock }: Town, transfer: StoreTransferRow, order: StoreOrderRow, user: Person) {
  if (transfer.status === waiting) throw new Refusal('卖家还没有审核')
  if (transfer.status === refused) throw new Refusal('卖家已拒绝转单')
  if (transfer.status === received) throw new Refusal('转单已被接收')
  if (transfer.status === withdrawn) throw new Refusal('转单已取消')
  const isHeld = transfer.heldBy !== undefined && transfer.heldUntil! > clock.now()
  if (isHeld && transfer.heldBy !== user.id) throw new Refusal('有人正在接收该转单，请稍后再试')
  if (order.userId === user.id) throw new Refusal('不能接收自己的订单')
  checkGivable(order)
  const receiver = newReceiver(db, order, user)
  if (typeof receiver === 'string') throw new Refusal(receiver)
}

const timeToPay = 15 * 60_000

export const hold = ({ clock }: Town, transfer: StoreTransferRow, user: Person) =>
  Object.assign(transfer, { heldBy: user.id, heldUntil: clock.now() + timeToPay })

/**
 * The order is the new buyer's from now on, and goes to them. What the former one had paid goes back, with the coupon.
 * Answers whether it could still be had.
 */
export function accept(place: ChatPlace, transfer: StoreTransferRow, user: Person) {
  const { db, clock } = place
  const order = db(storeOrders).find(transfer.orderId)!
  if (transfer.status !== approved || !isGivable(order)) return false
  const receiver = newReceiver(db, order, user)
  if (typeof receiver === 'string') return false
  const refund = order.paymentType === collection.platform ? returnWords(paidOf(order)) : ''
  const former = { userId: order.userId, side: 'member' as const }
  notifyAbout(place, 'storeOrder', undefined, former, `您的转单已被接收${refund}`)
  release(transfer).status = received
  freeCoupons(db, order.id)
  Object.assign(order, {
    ...receiver,
    userId: user.id,
    vouchers: [],
    discount: 0,
    couponId: undefined,
    payments: [{ amount: totalOf(order), paidAt: clock.now() }],
    hiddenFrom: order.hiddenFrom.filter((side) => side !== orderSide.buyer),
  })
  joinStoreChat(place, db(stores).find(order.storeId)!, user)
  return true
}
