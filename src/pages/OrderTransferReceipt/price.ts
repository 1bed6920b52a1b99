import type { OfferedOrder } from '@/api/grouponOrder'
import type { GrouponOrderPay } from '@/api/grouponOrderPay'
import { isPaid, paymentsOf } from '@/areas/groupBuy/orders/amounts'
import { sumOf, toFen } from '@/utils/money'

/** A coupon may have paid all of it. */
const paidFor = (pay: GrouponOrderPay) => (isPaid(pay) ? toFen(pay.payAmount) + toFen(pay.discounts) : 0)

/** What has been paid so far: this is what taking the order over costs. */
export const priceOf = (order: OfferedOrder) => sumOf(paymentsOf(order), paidFor)
