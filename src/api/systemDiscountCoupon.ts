import type { Id } from '@/utils/sameId'
import { post } from './client'

/** A coupon that newcomers earn, and whether the signed-in user has claimed it. */
export interface SystemDiscountCoupon {
  id: Id
  name: string
  /** Yuan. */
  amount: number
  limitAmount: number
  /** A value of `couponCondition`. */
  getCondition: number
  getConditionNum: number | null
  isGet: boolean
}

export const selectSystemDiscountCoupon = () =>
  post<SystemDiscountCoupon[]>('systemDiscountCoupon/select', { page: 1, size: 10 })
export const getArticleHotScoreSystemDiscountCoupon = () => post<number>('systemDiscountCoupon/getArticleHotScore', {})
/** How many have signed up with the user's code. */
export const getInviteNumberSystemDiscountCoupon = () => post<number>('systemDiscountCoupon/getInviteNumber')
export const getDiscountCouponSystemDiscountCoupon = (coupon: SystemDiscountCoupon) =>
  post('systemDiscountCoupon/getDiscountCoupon', coupon)
