import type { DiscountCoupon } from '../../src/api/discountCoupon'
import { couponRecord, coupons, isUsable } from '../commerce/coupons'
import { ok, page, route, signedIn } from '../core'

const past = 1
const endingSoon = 1

route('discountCoupon/select', signedIn, (call) => {
  const { db, user, body } = call
  const { userTypes, type, selectType, orderBy } = body
  const wantsPast = Number(selectType) === past
  const rows = db(coupons)
    .filter((row) => row.userId === user.id && isUsable(call, row) !== wantsPast)
    .filter((row) => type === undefined || row.type === Number(type))
    .filter((row) => !Array.isArray(userTypes) || userTypes.map(Number).includes(row.userType))
  if (Number(orderBy) === endingSoon) rows.sort((a, b) => a.endTime - b.endTime)
  return ok<DiscountCoupon[]>(page(rows, body).map(couponRecord))
})
