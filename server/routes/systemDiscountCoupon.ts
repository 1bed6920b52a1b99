import type { SystemDiscountCoupon } from '../../src/api/systemDiscountCoupon'
import { invitedBy } from '../account/invitations'
import { activityCouponsFor, claimActivityCoupon } from '../account/newcomerCoupons'
import { ok, page, route, signedIn } from '../core'
import { hotScoreOf } from '../posts/fame'

route('systemDiscountCoupon/select', signedIn, (call) =>
  ok<SystemDiscountCoupon[]>(page(activityCouponsFor(call, call.user), call.body)),
)
route('systemDiscountCoupon/getArticleHotScore', signedIn, (call) => ok<number>(hotScoreOf(call, call.user.id)))
route('systemDiscountCoupon/getInviteNumber', signedIn, ({ db, user }) => ok<number>(invitedBy(db, user)))

/** The record comes whole, but only its number counts: amounts and conditions are not for the phone to say. */
route('systemDiscountCoupon/getDiscountCoupon', signedIn, (call) => {
  claimActivityCoupon(call, call.user, call.body.id)
  return ok(null, '领取成功')
})
