import type { GrouponOrder } from '../../src/api/grouponOrder'
import { getCodeLabel } from '../../src/utils/codeTable'
import { collection, groupOrderState, paymentKind, paymentState } from '../../src/utils/codes'
import type { ChatPlace } from '../chat/rules'
import { couponFor } from '../commerce/coupons'
import { giftFor } from '../commerce/gifts'
import { openPayment, payments, tradeNumber, type Payment } from '../commerce/payments'
import { checkInCart, chosenLines, costOf, proposals, type Proposal } from '../commerce/proposals'
import { checkGift, checkPrices, sell } from '../commerce/selling'
import { codeNews } from '../commerce/vouchers'
import { Refusal, text, type Db } from '../core'
import type { Person } from '../world/people'
import { groupCatalogue } from './catalogue'
import { joinGroupChat } from './groupChat'
import { findGroupBuy } from './staff'
import { goodsFields } from './orderRecord'
import { checkOrder } from './orderRules'
import { freshOrder, groupOrderLines, groupOrderNodes, groupOrders, isLive, nodesOf, settleOrders } from './orders'
import { completePayment } from './paying'
import { nodesFor } from './paymentNodes'
import { shareOf } from './shares'
import { groupShop } from './shop'
import { tellSellers } from './tell'

function proposalRecord(db: Db, { id, shopId, lines, giftId }: Proposal): GrouponOrder {
  const groupBuy = findGroupBuy(db, shopId)
  const total = costOf(lines)
  const gift = db(groupCatalogue.goods).find(giftId)
  return {
    id,
    grouponId: shopId,
    grouponName: groupBuy.title,
    grouponStatus: groupBuy.status,
    remark: '',
    paymentType: groupBuy.paymentType!,
    goodsDtos: lines.map((line) => ({ ...goodsFields(db, line), id: line.cartId })),
    giftDtos: gift && [{ id: gift.id, goodsFilePath: gift.filePath, goodsName: gift.name, price: 0, quantity: 1 }],
    quantity: lines.reduce((sum, { quantity }) => sum + quantity, 0),
    totalPrice: total / 100,
    grouponOrderPayDtos: nodesFor(groupBuy, total).map(({ amount, ...node }, index) => ({
      ...node,
      id: id * 10 + index,
      name: getCodeLabel('TransactionType', node.type),
      totalAmount: amount / 100,
      discounts: 0,
      couponId: null,
    })),
  }
}

/** One order a group-buy for a part of the cart, as it would be made now. */
export function proposeOrders(town: ChatPlace, user: Person, { ids, shareId }: Record<string, unknown>) {
  const { db } = town
  settleOrders(town)
  const chosen = chosenLines(db, user, groupShop, ids).map((one) => ({
    ...one,
    groupBuy: findGroupBuy(db, one.shopId),
  }))
  for (const { groupBuy, lines } of chosen) checkOrder(town, user, groupBuy, lines)
  return chosen.map(({ shopId, lines }) => {
    const share = shareOf(db, shopId, shareId)
    const gift = giftFor(db, groupCatalogue, shopId, costOf(lines))
    const { originType } = groupShop
    const row = { userId: user.id, originType, shopId, lines, shareId: share?.id, giftId: gift?.id }
    return proposalRecord(db, db(proposals).add(row))
  })
}

type Sent = Partial<GrouponOrder> & { payParams?: GrouponOrder['grouponOrderPayDtos'] }

/** Of all that is sent back, only the remark and the choice of coupons count. */
function readOrder(town: ChatPlace, user: Person, sent: Sent) {
  const { db } = town
  const proposal = db(proposals).find(sent?.id)
  if (proposal?.userId !== user.id || proposal.originType !== groupShop.originType)
    throw new Refusal('订单已失效，请返回后重新提交')
  const groupBuy = findGroupBuy(db, proposal.shopId)
  const total = costOf(proposal.lines)
  const isOnline = groupBuy.paymentType === collection.platform
  const nodes = nodesFor(groupBuy, total).map((node, index) => {
    const couponId = (sent.payParams ?? sent.grouponOrderPayDtos)?.[index]?.couponId
    const takesCoupon = isOnline && node.status === paymentState.due && node.type !== paymentKind.deposit
    const coupon =
      couponId && takesCoupon && proposal.orderId === undefined
        ? couponFor(town, user, couponId, { sellerId: groupBuy.ownerId, userType: 1, due: node.amount })
        : undefined
    return { ...node, coupon, discount: Math.min(coupon?.amount ?? 0, node.amount) }
  })
  return {
    proposal,
    groupBuy,
    isOnline,
    nodes,
    remark: text(sent.remark, { name: '备注', least: 0, most: 20 }),
    gift: giftFor(db, groupCatalogue, groupBuy.id, total),
  }
}

type ReadOrder = ReturnType<typeof readOrder>

/** All of them or none: everything is tested before the first piece is booked. */
export function createOrders(town: ChatPlace, user: Person, sent: unknown): Payment | undefined {
  const { db } = town
  settleOrders(town)
  if (!Array.isArray(sent) || !sent.length) throw new Refusal('请选择商品')
  const orders = sent.map((one: Sent) => readOrder(town, user, one))
  // What one of them takes would be missing for the next.
  if (new Set(orders.map(({ groupBuy }) => groupBuy)).size < orders.length) throw new Refusal('订单重复')

  const known = orders.filter(({ proposal }) => proposal.orderId !== undefined)
  const isClosed = known.some(({ proposal }) => !isLive(db(groupOrders).find(proposal.orderId)!))
  if (isClosed) throw new Refusal('订单已关闭，请重新选购')
  if (known.length === orders.length) return paymentFor(db, known)
  if (known.length) throw new Refusal('部分订单已提交，请到全部订单查看')

  for (const order of orders) {
    checkInCart(db, order.proposal)
    checkPrices(db, groupCatalogue, order.proposal.lines)
    checkOrder(town, user, order.groupBuy, order.proposal.lines)
    checkGift(db, groupCatalogue, order.proposal)
  }
  const spent = orders.flatMap(({ nodes }) => nodes.flatMap(({ coupon }) => coupon ?? []))
  if (new Set(spent).size < spent.length) throw new Refusal('一张优惠券只能使用一次')

  for (const order of orders) book(town, user, order)
  return charge(
    town,
    user,
    orders.filter(({ isOnline }) => isOnline),
  )
}

/** The trade that was opened when they were made. */
const paymentFor = (db: Db, orders: ReadOrder[]) => {
  const ids = orders.flatMap(({ proposal }) => nodesOf(db, proposal.orderId!).map(({ id }) => id))
  return db(payments).filter(
    ({ targets, status }) => status !== 'paid' && targets.some(({ id }) => ids.includes(id)),
  )[0]
}

function book(town: ChatPlace, user: Person, { proposal, groupBuy, nodes, remark, gift }: ReadOrder) {
  const { db, clock } = town
  const order = db(groupOrders).add({
    ...freshOrder,
    orderNo: '',
    userId: user.id,
    grouponId: groupBuy.id,
    status: groupOrderState.unpaid,
    remark,
    paymentType: groupBuy.paymentType!,
    shareId: proposal.shareId,
    time: clock.now(),
  })
  order.orderNo = tradeNumber(order.time, order.id)
  proposal.orderId = order.id

  for (const line of sell(db, groupCatalogue, proposal.lines, gift)) {
    db(groupOrderLines).add({ ...line, orderId: order.id })
  }
  for (const { coupon, ...node } of nodes) {
    db(groupOrderNodes).add({ ...node, orderId: order.id, couponId: coupon?.id })
    if (coupon) coupon.orderId = order.id
  }
  joinGroupChat(town, groupBuy, user.id)
  if (order.paymentType === collection.ownCodes) tellSellers(town, order, codeNews.ordered)
}

/** One trade for all that is paid online. What costs nothing is paid at once. */
function charge(town: ChatPlace, user: Person, orders: ReadOrder[]) {
  const due = orders
    .flatMap(({ proposal }) => nodesOf(town.db, proposal.orderId!))
    .filter(({ status }) => status === paymentState.due)
  const costing = due.filter(({ amount, discount }) => amount > discount)
  for (const node of due) if (!costing.includes(node)) completePayment(town, node)
  if (!costing.length) return undefined
  const amount = costing.reduce((sum, node) => sum + node.amount - node.discount, 0)
  const targets = costing.map(({ id }) => ({ kind: 'groupNode' as const, id }))
  return openPayment(town.db, town.clock.now(), { userId: user.id, amount, targets })
}
