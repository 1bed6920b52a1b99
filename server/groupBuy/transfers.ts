import { collection, groupOrderKind, groupOrderState } from '../../src/utils/codes'
import type { Fen } from '../../src/utils/money'
import { notifyAbout } from '../chat/notifyAbout'
import type { ChatPlace } from '../chat/rules'
import type { SignedInCall } from '../commerce/catalogue'
import { hasUnchecked } from '../commerce/vouchers'
import { Refusal, secretId, table, type Db, type Town } from '../core'
import type { Person } from '../world/people'
import { dispatchOf } from './dispatches'
import { joinGroupChat } from './groupChat'
import { dropCoupon, linesOf, nodesOf, paidFor, paidNodesOf, type GroupOrderRow } from './orders'
import { noteTransfer } from './schedule/noteTransfer'
import { findGroupBuy } from './staff'
import { refundOf, tellOther } from './tell'

export const transferState = { waiting: 0, accepted: 1, withdrawn: 2 } as const

/** An order that its holder wants to give to somebody else; who gets the card first and accepts has it. */
interface GroupTransferRow {
  id: number
  orderId: number
  /** Who started it. */
  userId: number
  /** Whose order it was then. */
  buyerId: number
  /** A value of `transferState`. */
  status: number
  /** Somebody is paying for it: nobody else may, until then. */
  heldBy?: number
  heldUntil?: number
  /** What its former buyer had paid, which went back to them. */
  returned?: Fen
}

export const groupTransfers = table<GroupTransferRow>('groupTransfers')

export const waitingTransfer = (db: Db, orderId: number) =>
  db(groupTransfers).filter((row) => row.orderId === orderId && row.status === transferState.waiting)[0]

const { paid, restDue, restPaid, toDispatch } = groupOrderState
const givable: number[] = [paid, restDue, restPaid, toDispatch]

/** What is closed, or packed for its present buyer, is nobody else's to pay for: also not once it has been offered. */
function hindrance(db: Db, order: GroupOrderRow) {
  const { status, paymentType } = order
  if (!givable.includes(status)) return '当前状态不允许转单'
  // Its next buyer would be asked again for what may have come, and nothing would show any more who has sent it.
  if (paymentType === collection.ownCodes && status === restDue && hasUnchecked(order)) return '尾款结清后才能转单'
  return linesOf(db, order.id).some((line) => dispatchOf(db, line)) ? '请先取消排发' : ''
}
export const isGivable = (db: Db, order: GroupOrderRow) => !hindrance(db, order)

export function checkGivable(db: Db, order: GroupOrderRow) {
  const reason = hindrance(db, order)
  if (reason) throw new Refusal(reason)
}

/** Who takes an order over may pay nothing here: no helper gives away what a member has paid for. */
export function checkGiver(db: Db, order: GroupOrderRow, user: Person) {
  const isGiver = order.userId === user.id || findGroupBuy(db, order.grouponId).ownerId === user.id
  if (!isGiver) throw new Refusal('只有买家和团长可以转单')
}

/**
 * One waiting record an order: a second start answers the first. On the leader's codes whoever gives the order away
 * settles what was paid for it: there a start withdraws what the other side has offered.
 */
export function startTransfer(call: SignedInCall, order: GroupOrderRow) {
  const { db, user } = call
  checkGiver(db, order, user)
  checkGivable(db, order)
  const known = waitingTransfer(db, order.id)
  if (known && (known.userId === user.id || order.paymentType === collection.platform)) return known
  if (known) {
    checkWaiting(call, known, user)
    withdraw(known)
    tellOther(call, order, '的转单已被取消')
  }
  const row = { id: secretId(), orderId: order.id, userId: user.id, buyerId: order.userId }
  return db(groupTransfers).add({ ...row, status: transferState.waiting })
}

export const hasGivenAway = (db: Db, { id }: GroupOrderRow, user: Person) =>
  db(groupTransfers).filter(
    ({ orderId, buyerId, status }) => orderId === id && buyerId === user.id && status === transferState.accepted,
  ).length > 0

export function findTransfer(db: Db, id: unknown) {
  const transfer = db(groupTransfers).find(id)
  if (!transfer) throw new Refusal('转单信息不存在')
  return transfer
}

export function checkWaiting({ clock }: Town, transfer: GroupTransferRow, user: Person) {
  if (transfer.status === transferState.accepted) throw new Refusal('转单已被接收')
  if (transfer.status === transferState.withdrawn) throw new Refusal('转单已被取消')
  const isHeld = transfer.heldBy !== undefined && transfer.heldUntil! > clock.now()
  if (isHeld && transfer.heldBy !== user.id) throw new Refusal('有人正在接收该转单，请稍后再试')
}

const timeToPay = 15 * 60_000

export const hold = ({ clock }: Town, transfer: GroupTransferRow, user: Person) =>
  Object.assign(transfer, { heldBy: user.id, heldUntil: clock.now() + timeToPay })

export const release = (transfer: GroupTransferRow) =>
  Object.assign(transfer, { heldBy: undefined, heldUntil: undefined })

export function withdraw(transfer: GroupTransferRow | undefined) {
  if (transfer) release(transfer).status = transferState.withdrawn
}

/** What the new buyer pays: all that has been paid so far, without the former one's coupons. */
export const priceOf = (db: Db, { id }: GroupOrderRow): Fen =>
  paidNodesOf(db, id).reduce((sum, { amount }) => sum + amount, 0)

/** The new buyer has paid the same again: the former one gets back what came in online, coupons included. */
function payBack(db: Db, transfer: GroupTransferRow, order: GroupOrderRow) {
  if (order.paymentType !== collection.platform) return
  transfer.returned = paidFor(db, order)
  for (const node of nodesOf(db, order.id)) dropCoupon(db, node)
}

/**
 * Order and goods in stock are the new buyer's from now on, but not the proofs of payment: they show an account. The
 * former one can't open the order any more: the message leads them to its group-buy.
 */
export function accept(place: ChatPlace, transfer: GroupTransferRow, order: GroupOrderRow, userId: number) {
  noteTransfer(place, order, userId)
  joinGroupChat(place, findGroupBuy(place.db, order.grouponId), userId)
  const isAccepted = '您的转单已被接收'
  const byBuyer = transfer.userId === order.userId
  // What lies on the leader's codes pays for the order still: a buyer who gives it away settles that with their friend.
  const isSettled = byBuyer && order.paymentType === collection.ownCodes
  const refund = (reader: 'buyer' | 'seller') => (isSettled ? '' : refundOf(place.db, order, reader))
  const former = { userId: order.userId, side: 'member' as const }
  const toFormer = (byBuyer ? isAccepted : '您的订单已转给他人') + refund('buyer')
  notifyAbout(place, 'groupBuy', order.grouponId, former, toFormer)
  if (!byBuyer) {
    const leader = { userId: transfer.userId, side: 'seller' as const }
    // The new buyer has paid nothing here.
    const settling = refund('seller') && '，请向新买家收款，再退还原买家已付的款项'
    notifyAbout(place, 'groupOrder', order.id, leader, isAccepted + settling)
  }
  payBack(place.db, transfer, order)
  release(transfer).status = transferState.accepted
  // Its new buyer has not come through anybody's sharing.
  Object.assign(order, {
    userId,
    type: groupOrderKind.handedOver,
    isHidden: undefined,
    shareId: undefined,
    vouchers: [],
  })
}
