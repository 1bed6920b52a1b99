import type { PersonalStoreOrderDraft } from '../../src/api/personalStoreOrder'
import { collection, storeOrderState, storeState } from '../../src/utils/codes'
import type { Fen } from '../../src/utils/money'
import type { ChatPlace } from '../chat/rules'
import { couponFor } from '../commerce/coupons'
import { freightFor, sendsTo } from '../commerce/freight'
import { checkLines } from '../commerce/lineRules'
import { openPayment, tradeNumber, type Payment } from '../commerce/payments'
import { checkInCart, chosenLines, costOf, proposals, type Proposal } from '../commerce/proposals'
import { sentTo, usualAddress, type Receiver } from '../commerce/receiver'
import { checkPrices, sell } from '../commerce/selling'
import { codeNews } from '../commerce/vouchers'
import { Refusal, text, type Db, type Town } from '../core'
import type { Person } from '../world/people'
import { findStore } from './staff'
import { goodsFields, receiverFields, storeOf } from './orderRecord'
import { follow, freshOrder, isLive, restOf, settleStoreOrders, storeOrders, type StoreOrderRow } from './orders'
import { joinStoreChat } from './publishing'
import { storeShop } from './shop'
import { templateOf, type StoreRow } from './stores'
import { paidWords, tellSellers } from './tell'

const { catalogue, originType } = storeShop
const forStores = 3

function checkOpen({ status, systemDisable }: StoreRow) {
  if (status === storeState.ended) throw new Refusal('当前店铺已结束')
  if (status !== storeState.open || systemDisable) throw new Refusal('当前店铺暂停营业')
}

/** What a store asks for sending pieces to somebody. */
export function freightTo(db: Db, storeId: number, { provinceCode }: Receiver, lines: { quantity: number }[]): Fen {
  const template = templateOf(db, findStore(db, storeId))
  if (!sendsTo(template, provinceCode)) throw new Refusal('该地区暂不配送')
  return freightFor(
    template,
    provinceCode,
    lines.reduce((sum, { quantity }) => sum + quantity, 0),
  )
}

/** The freight of a proposal, as its buyer gets to see it. */
function quote(db: Db, proposal: Proposal, receiver: Receiver): Fen {
  const freight = freightTo(db, proposal.shopId, receiver, proposal.lines)
  proposal.freights = { ...proposal.freights, [String(receiver.addressId)]: freight }
  return freight
}

/** What somebody would get for a part of their cart, before anything is ordered. */
export function proposeOrder(
  town: Town,
  user: Person,
  { originId, ids }: Record<string, unknown>,
): PersonalStoreOrderDraft {
  const { db, clock } = town
  settleStoreOrders(town)
  const [chosen] = chosenLines(db, user, storeShop, ids).filter(({ shopId }) => shopId === Number(originId))
  if (!chosen) throw new Refusal('请选择商品')
  const store = findStore(db, chosen.shopId)
  checkOpen(store)
  checkLines(db, catalogue, chosen.lines)

  const proposal = db(proposals).add({ ...chosen, userId: user.id, originType })
  proposal.orderNo = tradeNumber(clock.now(), proposal.id)
  const receiver = sentTo(db, user, usualAddress(db, user, templateOf(db, store))?.id)
  const postage = receiver.addressId ? quote(db, proposal, receiver) : null
  return {
    orderNo: proposal.orderNo,
    paymentType: store.paymentType!,
    remark: '',
    ...storeOf(db, store.id),
    ...goodsFields(chosen.lines),
    postageAmount: postage === null ? null : postage / 100,
    couponId: null,
    couponAmount: null,
    totalAmount: (costOf(chosen.lines) + (postage ?? 0)) / 100,
    ...receiverFields(receiver),
  }
}

function ownProposal(db: Db, user: Person, orderNo: unknown) {
  const wanted = text(orderNo, { name: '订单编号' })
  const found = db(proposals).filter((one) => one.orderNo === wanted && one.userId === user.id)[0]
  if (found?.originType !== originType) throw new Refusal('订单已失效，请返回后重新提交')
  return found
}

/** The freight to another address, in yuan. */
export function freightAgain({ db }: Town, user: Person, { orderNo, addressId }: Record<string, unknown>) {
  if (!addressId) throw new Refusal('请选择收货地址')
  return quote(db, ownProposal(db, user, orderNo), sentTo(db, user, addressId)) / 100
}

/** Everything is tested before the first piece is booked. Sent again, a number answers the order that it has become. */
export function createOrder(town: ChatPlace, user: Person, sent: Record<string, unknown>): Payment | undefined {
  const { db, clock } = town
  settleStoreOrders(town)
  const proposal = ownProposal(db, user, sent.orderNo)
  const known = db(storeOrders).find(proposal.orderId)
  if (known && !isLive(known)) throw new Refusal('订单已关闭，请重新选购')
  if (known) return paymentFor(town, known)

  const store = findStore(db, proposal.shopId)
  checkOpen(store)
  checkInCart(db, proposal)
  checkLines(db, catalogue, proposal.lines)
  checkPrices(db, catalogue, proposal.lines)
  if (!sent.addressId) throw new Refusal('请选择收货地址')
  const receiver = sentTo(db, user, sent.addressId)
  const postage = freightTo(db, store.id, receiver, proposal.lines)
  const shown = proposal.freights?.[String(receiver.addressId)]
  if (shown !== undefined && shown !== postage) throw new Refusal('运费已变动，请重新确认')
  const remark = text(sent.remark, { name: '备注', least: 0, most: 20 })
  const due = costOf(proposal.lines) + postage
  const isOnline = store.paymentType === collection.platform
  const use = { sellerId: store.ownerId, userType: forStores, due }
  const coupon = sent.couponId && isOnline ? couponFor(town, user, sent.couponId, use) : undefined

  const order = db(storeOrders).add({
    ...freshOrder(),
    ...receiver,
    remark,
    postage,
    orderNo: proposal.orderNo!,
    time: clock.now(),
    userId: user.id,
    storeId: store.id,
    status: storeOrderState.unpaid,
    paymentType: store.paymentType!,
    lines: sell(db, catalogue, proposal.lines),
    discount: Math.min(coupon?.amount ?? 0, due),
    couponId: coupon?.id,
  })
  if (coupon) coupon.orderId = order.id
  proposal.orderId = order.id
  joinStoreChat(town, store, user)
  follow(order)
  if (!isOnline) tellSellers(town, order, codeNews.ordered)
  // A coupon covers all of it.
  else if (!restOf(order)) tellSellers(town, order, paidWords)
  return paymentFor(town, order)
}

/** The trade for what is due now; none when nothing is, or when the owner collects by own codes. */
export function paymentFor({ db, clock }: Town, order: StoreOrderRow) {
  const amount = restOf(order)
  if (!amount || order.paymentType !== collection.platform) return undefined
  const targets = [{ kind: 'storeOrder' as const, id: order.id }]
  return openPayment(db, clock.now(), { userId: order.userId, amount, targets })
}
