/*
 * Sets up paged coupon lists for a filter, and reads rows, used state and rule text from the
 * differing forms they may come in.
 */
import { selectDiscountCoupon, type DiscountCoupon } from '@/api/discountCoupon'
import { usePagedList } from '@/composables/usePagedList'

type Filter = { orderBy: 0 | 1; used: false } | { selectType: 1 }

/** Some servers wrap the list once more; what holds none counts as no coupons. */
function couponRows(data: unknown): DiscountCoupon[] {
  // The payload itself is tried first, then records, list and rows; the first array wins, even an
  // empty one.
  const { records, list, rows } = (data ?? {}) as Record<string, unknown>
  return ([data, records, list, rows].find(Array.isArray) as DiscountCoupon[] | undefined) ?? []
}

export const couponList = (filter: Filter) =>
  usePagedList<DiscountCoupon, unknown>({
    load: (page, size) => selectDiscountCoupon({ page, size, ...filter }),
    rowsOf: couponRows,
  })

export const isUsed = ({ used }: DiscountCoupon) => [true, 'true', 1].includes(used)

export const ruleOf = ({ rule, rules, remark, description }: DiscountCoupon) =>
  rule || rules || remark || description || '请在有效期内使用，具体使用门槛以优惠券展示信息和下单页可用状态为准。'
