import type { Id } from '@/utils/sameId'
import { post } from './client'
import type { PageQuery } from './paging'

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
  /** Some records say it as the text "true" or 1. */
  used: boolean | string | number
  /** What it is good for, in whichever of them the server has written it. */
  rule?: string
  rules?: string
  remark?: string
  description?: string
}

interface CheckoutQuery {
  /** 0 for every kind of shop, beside the number of one's own; freight asks without. */
  userTypes?: number[]
  type: number
  used: false
  page: 1
  pageSize: number
}

/** All by `orderBy` 0, those about to end by 1; used and expired ones by `selectType` 1. */
type OwnQuery = PageQuery & ({ orderBy: 0 | 1; used: false } | { selectType: 1 })

/** A checkout asks with `pageSize`, the coupon pages with `size`. */
export const selectDiscountCoupon = (query: CheckoutQuery | OwnQuery) =>
  post<DiscountCoupon[]>('discountCoupon/select', query)
