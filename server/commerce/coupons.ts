import type { DiscountCoupon } from '../../src/api/discountCoupon'
import { couponKind } from '../../src/utils/codes'
import { toFen, type Fen } from '../../src/utils/money'
import { Refusal, table, type Db, type Town } from '../core'
import { dateTime } from '../core/time'
import { personNamed, type Person } from '../world/people'

export interface CouponRow {
  id: number
  userId: number
  amount: Fen
  limitAmount: Fen
  /** A value of `couponKind`. */
  type: number
  /** 0 for every kind of shop, 1 group-buys, 2 stalls, 3 stores. */
  userType: number
  endTime: number
  /** The order or the parcel that it was spent on. */
  orderId?: number
  /** The newcomers' coupon that it was claimed as. */
  activityCouponId?: number
}

/** Belongs to no order that could be cancelled and give its coupon back. */
const ordersBeforeTheTown = 0

const day = 24 * 3600_000
const groupBuys = 1
const stalls = 2
const stores = 3

/** 林小满's: yuan, from how many on, for which kind of shop, for how many days. */
const sample: [amount: number, from: number, userType: number, days: number, type?: number][] = [
  [20, 0, groupBuys, 30],
  [10, 100, groupBuys, 20],
  [5, 0, groupBuys, 1],
  [5, 10, groupBuys, 14, couponKind.freight],
  [10, 55, stores, 25],
  ...[2, 3, 4, 5, 6, 8].map((amount): [number, number, number, number] => [amount, amount * 5, stalls, 10 + amount]),
  [15, 80, groupBuys, -3],
]

export const coupons = table<CouponRow>('coupons', ({ db, now }) => {
  const { id: userId } = personNamed(db, '林小满')
  const usable = sample.map(([amount, from, userType, days, type = couponKind.goods]) => ({
    userId,
    userType,
    type,
    endTime: now + days * day,
    amount: toFen(amount),
    limitAmount: toFen(from),
  }))
  const spent = { ...usable[0]!, amount: toFen(12), endTime: now + 5 * day, orderId: ordersBeforeTheTown }
  return [...usable, spent]
})

export const isUsable = ({ clock }: Pick<Town, 'clock'>, coupon: CouponRow) =>
  coupon.orderId === undefined && coupon.endTime > clock.now()

const ruleOf = ({ type, userType }: CouponRow) =>
  type === couponKind.freight
    ? '申请排发、支付邮费时可用，每次支付限用一张。'
    : `${['拼团、摆摊和店铺', '拼团', '摆摊', '店铺'][userType]}下单时可用，每笔订单限用一张。`

export function couponRecord(coupon: CouponRow): DiscountCoupon {
  const { id, amount, limitAmount, type, endTime, orderId } = coupon
  return {
    id,
    type,
    originType: 0,
    used: orderId !== undefined,
    endTime: dateTime(endTime),
    rule: ruleOf(coupon),
    amount: amount / 100,
    limitAmount: limitAmount / 100,
  }
}

interface CouponUse {
  /** Who sells it: the platform pays them what a coupon takes off. */
  sellerId: number
  userType: number
  due: Fen
  /** A value of `couponKind`. */
  type?: number
}

/** A coupon that somebody wants to take off an amount. */
export function couponFor(
  town: Town,
  user: Person,
  id: unknown,
  { sellerId, userType, due, type = couponKind.goods }: CouponUse,
) {
  // It would be turned into money.
  if (sellerId === user.id) throw new Refusal('优惠券不能用于自己出售的商品')
  const coupon = town.db(coupons).find(id)
  if (coupon?.userId !== user.id || !isUsable(town, coupon)) throw new Refusal('优惠券已失效')
  const isFor = !coupon.userType || coupon.userType === userType
  if (coupon.type !== type || !isFor || coupon.limitAmount > due) throw new Refusal('优惠券不能用于该订单')
  return coupon
}

/** For an order or a parcel that is called off. */
export function freeCoupons(db: Db, spentOn: number) {
  for (const coupon of db(coupons).filter(({ orderId }) => orderId === spentOn)) coupon.orderId = undefined
}
