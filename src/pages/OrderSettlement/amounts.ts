import type { GrouponOrder } from '@/api/grouponOrder'
import type { GrouponOrderPay } from '@/api/grouponOrderPay'
import { paymentState } from '@/utils/codes'
import { dueOf, sumOf, toFen } from '@/utils/money'

export const isDue = ({ status }: GrouponOrderPay) => status === paymentState.due

/** A coupon worth more than a payment gives nothing back. */
export const dueIn = ({ totalAmount, discounts }: GrouponOrderPay) => dueOf(toFen(totalAmount), toFen(discounts))

/** What an order costs now. */
export const dueNow = ({ grouponOrderPayDtos }: GrouponOrder) => sumOf(grouponOrderPayDtos?.filter(isDue), dueIn)
