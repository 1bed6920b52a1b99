import type { BoothOrderPreview } from '../../src/api/boothOrder'
import { collection, queueState } from '../../src/utils/codes'
import type { ChatPlace } from '../chat/rules'
import { couponFor } from '../commerce/coupons'
import { giftFor } from '../commerce/gifts'
import { checkLines } from '../commerce/lineRules'
import { ownPayment, tradeNumber } from '../commerce/payments'
import { checkInCart, chosenLines, costOf, proposals, type Proposal } from '../commerce/proposals'
import { checkGift, checkPrices, sell } from '../commerce/selling'
import { codeNews } from '../commerce/vouchers'
import { Refusal, text, type Db } from '../core'
import type { Caller } from '../world/people'
import { stallCatalogue } from './catalogue'
import { checkEntrance } from './entrance'
import { dueFor, freshOrder, isLive, ordersOf, stallOrders, type StallOrderRow } from './orders'
import { payOrder } from './paying'
import { settleStalls } from './queue'
import { stallShop } from './shop'
import { findStall } from './staff'
import type { StallRow } from './stalls'
import { tellOfNew } from './tell'
import { ownTicket } from './tickets'

/** Everything that must hold for an order: tested when it is confirmed, and again when it is made. */
function checkOrder(caller: Caller, stall: StallRow, { lines }: Pick<Proposal, 'lines'>) {
  const { db, user } = caller
  checkEntrance(caller, stall, user.id)
  const before = ordersOf(db, stall.id).filter((order) => order.userId === user.id && isLive(order))
  const bought = before.flatMap((order) => order.lines).filter(({ gift }) => !gift)
  checkLines(db, stallCatalogue, lines, bought)
}

/** What its buyer would get, before anything is ordered. */
export function proposeOrder(caller: Caller, stallId: unknown, cartIds: unknown): BoothOrderPreview {
  const { db, user } = caller
  settleStalls(caller)
  const stall = findStall(db, stallId)
  const [chosen] = chosenLines(db, user, stallShop, cartIds)
  if (chosen?.shopId !== stall.id) throw new Refusal('请选择商品')
  checkOrder(caller, stall, chosen)
  const total = costOf(chosen.lines)
  const gift = giftFor(db, stallCatalogue, stall.id, total)
  const { originType } = stallShop
  const { id } = db(proposals).add({ ...chosen, userId: user.id, originType, giftId: gift?.id })
  const bought = chosen.lines.map((line) => ({
    id: line.cartId,
    goodsName: line.name,
    specName: line.specName,
    goodsFilePath: line.filePath,
    price: line.price / 100,
    quantity: line.quantity,
    gift: 0,
  }))
  const given = gift && {
    id: `gift-${gift.id}`,
    goodsName: gift.name,
    specName: '',
    goodsFilePath: gift.filePath,
    price: 0,
    quantity: 1,
    gift: 1,
  }
  return {
    id,
    boothName: stall.title,
    paymentType: stall.paymentType!,
    remark: '',
    totalAmount: total / 100,
    boothOrderGoodsDto: given ? [...bought, given] : bought,
  }
}

export const readRemark = (value: unknown) => text(value, { name: '备注', least: 0, most: 20 })

/**
 * Makes an order of what was proposed. Of all that is sent back only the remark and the coupon count. The same proposal
 * once more, after a lost answer, is the same order.
 */
export function buy(caller: Caller & ChatPlace, sent: Record<string, unknown>): StallOrderRow {
  const { db, user } = caller
  settleStalls(caller)
  const proposal = db(proposals).find(sent.id)
  if (proposal?.userId !== user.id || proposal.originType !== stallShop.originType)
    throw new Refusal('订单已失效，请返回后重新提交')
  const known = db(stallOrders).find(proposal.orderId)
  if (known && !isLive(known)) throw new Refusal('订单已关闭，请重新选购')
  if (known) return known

  const stall = findStall(db, proposal.shopId)
  checkInCart(db, proposal)
  checkPrices(db, stallCatalogue, proposal.lines)
  checkOrder(caller, stall, proposal)
  checkGift(db, stallCatalogue, proposal)
  return book(caller, stall, proposal, sent)
}

/** Everything has been tested but the coupon: from here on nothing waits, so that no piece is sold twice. */
function book(caller: Caller & ChatPlace, stall: StallRow, proposal: Proposal, sent: Record<string, unknown>) {
  const { db, clock, user } = caller
  const total = costOf(proposal.lines)
  const paymentType = stall.paymentType!
  const remark = readRemark(sent.remark)
  const usesCoupon = sent.couponId && paymentType === collection.platform
  const use = { sellerId: stall.ownerId, userType: 2, due: total }
  const coupon = usesCoupon ? couponFor(caller, user, sent.couponId, use) : undefined
  const ticket = ownTicket(db, stall.id, user.id)
  const order = db(stallOrders).add({
    ...freshOrder(),
    orderNo: '',
    userId: user.id,
    stallId: stall.id,
    paymentType,
    remark,
    time: clock.now(),
    serialNo: ticket?.serialNo ?? nextNumber(db, stall.id),
    couponId: coupon?.id,
    discount: Math.min(coupon?.amount ?? 0, total),
    lines: sell(db, stallCatalogue, proposal.lines, giftFor(db, stallCatalogue, stall.id, total)),
  })
  order.orderNo = tradeNumber(order.time, order.id)
  proposal.orderId = order.id
  if (coupon) coupon.orderId = order.id
  if (ticket) Object.assign(ticket, { orderId: order.id, status: queueState.ordered })
  if (paymentType === collection.ownCodes) tellOfNew(caller, order, codeNews.ordered)
  return order
}

const nextNumber = (db: Db, stallId: number) =>
  ordersOf(db, stallId).reduce((highest, { serialNo }) => Math.max(highest, serialNo), 0) + 1

/** The trade for an order that is paid online; none when nothing is due any more. What costs nothing is paid at once. */
export function chargeFor(town: ChatPlace, order: StallOrderRow) {
  if (order.paymentType !== collection.platform || order.paidAt !== undefined) return undefined
  const amount = dueFor(order)
  if (!amount) {
    payOrder(town, order)
    return undefined
  }
  const targets = [{ kind: 'stallOrder' as const, id: order.id }]
  return ownPayment(town.db, order.orderNo, { userId: order.userId, amount, targets })
}
