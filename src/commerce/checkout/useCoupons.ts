import { shallowRef } from 'vue'
import { selectDiscountCoupon, type DiscountCoupon } from '@/api/discountCoupon'
import { couponKind } from '@/utils/codes'

/** The user's unused coupons for goods of these kinds; missing while they are on their way. */
export function useCoupons(userTypes: number[]) {
  const coupons = shallowRef<DiscountCoupon[]>()
  selectDiscountCoupon({ userTypes, type: couponKind.goods, used: false, page: 1, pageSize: 999 }).then(
    (answer) => (coupons.value = answer.data ?? []),
    () => (coupons.value = []),
  )
  return coupons
}
