import { post } from './client'

/** A checkout asks with `pageSize`, the coupon pages with `size`. */
export const selectDiscountCoupon = (query: object) => post<unknown[]>('discountCoupon/select', query)
