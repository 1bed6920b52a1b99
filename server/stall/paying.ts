import { collection, stallOrderState, stallPayment } from '../../src/utils/codes'
import type { ChatPlace } from '../chat/rules'
import { couponFor, coupons } from '../commerce/coupons'
import { Refusal } from '../core'
import type { Caller } from '../world/people'
import { costOfOrder, isLive, moveOrder, type StallOrderRow } from './orders'
import { settleStalls } from './queue'
import { findStall } from './staff'
import { tellSellers } from './tell'

/** Money has arrived. For an order that was closed or paid meanwhile it goes back: `false`. */
export function payOrder(town: ChatPlace, order: StallOrderRow) {
  settleStalls(town)
  const paidAt = town.clock.now()
  // Its buyer reads there that the money came and went back.
  if (!isLive(order)) Object.assign(order, { payStatus: stallPayment.refunded, paidAt })
  if (order.status !== stallOrderState.unpaid) return false
  Object.assign(order, { payStatus: stallPayment.paid, paidAt })
  moveOrder(town.db, order, stallOrderState.toVerify)
  // The next in line has the turn from now on.
  settleStalls(town)
  tellSellers(town, order, '已付款，等待核销')
  return true
}

export function checkPayable({ status, paymentType }: StallOrderRow) {
  if (status === stallOrderState.toVerify) throw new Refusal('订单已支付')
  if (status !== stallOrderState.unpaid) throw new Refusal('订单已关闭')
  if (paymentType !== collection.platform) throw new Refusal('该订单由摊主直接收款')
}

/** Takes the coupon that its buyer has chosen instead of the one before. */
export function changeCoupon(caller: Caller, order: StallOrderRow, id: unknown) {
  const { db, user } = caller
  if (String(order.couponId ?? '') === String(id ?? '')) return
  const due = costOfOrder(order)
  const { ownerId: sellerId } = findStall(db, order.stallId)
  const coupon = id ? couponFor(caller, user, id, { sellerId, userType: 2, due }) : undefined
  const former = db(coupons).find(order.couponId)
  if (former) former.orderId = undefined
  if (coupon) coupon.orderId = order.id
  Object.assign(order, { couponId: coupon?.id, discount: Math.min(coupon?.amount ?? 0, due) })
}
