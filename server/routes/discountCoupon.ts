/*
 * Lists the coupons of the signed-in user: the usable ones or, with selectType 1, the others. With
 * orderBy 1 it keeps those that end within seven days, soonest first.
 */
import type { DiscountCoupon } from '../../src/api/discountCoupon'
import { couponRecord, coupons, isUsable } from '../commerce/coupons'
import { ok, page, route, signedIn } from '../core'

const past = 1
const endingSoon = 1
const soon = 7 * 24 * 3600_000

route('discountCoupon/select', signedIn, (call) => {
  const { db, user, body, clock } = call
  const { userTypes, type, selectType, orderBy } = body
  const wantsPast = Number(selectType) === past
  const wantsEndingSoon = Number(orderBy) === endingSoon
  const rows = db(coupons)
    .filter((row) => row.userId === user.id && isUsable(call, row) !== wantsPast)
    .filter((row) => type === undefined || row.type === Number(type))
    .filter((row) => !Array.isArray(userTypes) || userTypes.map(Number).includes(row.userType))
    .filter((row) => !wantsEndingSoon || row.endTime - clock.now() <= soon)
  // Sorts in place, which touches only the array that the last filter made, not the table.
  if (wantsEndingSoon) rows.sort((a, b) => a.endTime - b.endTime)
  return ok<DiscountCoupon[]>(page(rows, body).map(couponRecord))
})
