import type { Id } from '@/utils/sameId'
import { post } from './client'

/** What the platform takes off an order or its freight. */
export interface DiscountCoupon {
  id: Id
  /** Yuan. */
  amount: number
  /** The least amount at which it counts; 0 for none. */
  limitAmount: number
  /** A value of `couponKind`. */
  type: number
  /** A value of the code table `CouponSourceType`. */
  originType: number
  endTime: string
  used: boolean
}

interface CheckoutQuery {
  /** 0 for every kind of shop, beside the number of one's own; freight asks without. */
  userTypes?: number[]
  type: number
  used: false
  page: 1
  pageSize: number
}

/** A checkout asks with `pageSize`, the coupon pages with `size`. */
export const selectDiscountCoupon = (query: CheckoutQuery) => post<DiscountCoupon[]>('discountCoupon/select', query)
