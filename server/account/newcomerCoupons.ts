/*
 * Offers a fixed set of coupons, shows each person which of them they have taken, and turns a
 * claim into a row of the general `coupons` table. That row is also the record of the claim:
 * listing and claiming both look for its `activityCouponId`. Amounts are kept in fen and become
 * yuan in the listing.
 */
import type { SystemDiscountCoupon } from '../../src/api/systemDiscountCoupon'
import { couponCondition, couponKind } from '../../src/utils/codes'
import { toFen, type Fen } from '../../src/utils/money'
import { Refusal, table, type Town } from '../core'
import { coupons } from '../commerce/coupons'
import { hotScoreOf } from '../posts/fame'
import type { Person } from '../world/people'
import { invitedBy } from './invitations'

/** A coupon that everybody may earn once. */
interface ActivityCouponRow {
  id: number
  name: string
  amount: Fen
  limitAmount: Fen
  /** A value of `couponCondition`, and how much of it. */
  condition: number
  least: number
  /** From the day on which it is claimed. */
  validDays: number
}

const { free, hotPost, invitations } = couponCondition

const activityCoupons = table<ActivityCouponRow>(
  'activityCoupons',
  () => [
    { name: '新人见面礼', amount: toFen(3), limitAmount: toFen(10), condition: free, least: 0, validDays: 7 },
    { name: '人气动态奖励', amount: toFen(8), limitAmount: toFen(50), condition: hotPost, least: 100, validDays: 14 },
    {
      name: '好友同行奖励',
      amount: toFen(15),
      limitAmount: toFen(99),
      condition: invitations,
      least: 3,
      validDays: 30,
    },
  ],
  { always: true },
)

/**
 * Looks at no date or state, so an expired coupon still counts as claimed. Removing its row would
 * let the person claim it again.
 */
const isClaimed = ({ db }: Town, user: Person, { id }: ActivityCouponRow) =>
  db(coupons).filter((coupon) => coupon.userId === user.id && coupon.activityCouponId === id).length > 0

export const activityCouponsFor = (town: Town, user: Person): SystemDiscountCoupon[] =>
  town
    .db(activityCoupons)
    .all()
    .map((row) => ({
      id: row.id,
      name: row.name,
      amount: row.amount / 100,
      limitAmount: row.limitAmount / 100,
      getCondition: row.condition,
      getConditionNum: row.least,
      isGet: isClaimed(town, user, row),
    }))

/**
 * Gives the figure that is held against `least`. Infinity passes whatever the bound; a condition
 * other than the first two is counted in invitations, so a new kind needs its own branch.
 */
const reached = (town: Town, user: Person, condition: number) => {
  if (condition === free) return Infinity
  return condition === hotPost ? hotScoreOf(town, user.id) : invitedBy(town.db, user)
}

/**
 * Every refusal comes before the row is added, and nothing is awaited in between, so two requests
 * can't both pass the check for an earlier claim.
 */
export function claimActivityCoupon(town: Town, user: Person, id: unknown) {
  const row = town.db(activityCoupons).find(id)
  if (!row) throw new Refusal('优惠券不存在')
  if (isClaimed(town, user, row)) throw new Refusal('您已领取过该优惠券')
  if (reached(town, user, row.condition) < row.least) throw new Refusal('未达到领取条件')
  // Amounts are copied from the offer. The end is counted from the moment of the claim: seven days
  // are 604,800,000 ms.
  town.db(coupons).add({
    userId: user.id,
    activityCouponId: row.id,
    amount: row.amount,
    limitAmount: row.limitAmount,
    type: couponKind.goods,
    userType: 0,
    endTime: town.clock.now() + row.validDays * 24 * 3600_000,
  })
}
