import type { PaymentData, PayType } from '@/utils/payment'
import type { Id } from '@/utils/sameId'
import { post } from './client'

/** One payment of a group-buy order. */
export interface GrouponOrderPay {
  id: Id
  name?: string
  /** A value of `paymentKind`. */
  type: number
  /** A value of `paymentState`. */
  status: number
  /** Yuan. */
  totalAmount: number | string
  /** Taken off by the coupon. */
  discounts?: number | string | null
  couponId?: Id | null
  /** Yuan that were paid, and when. */
  payAmount?: number | string
  payTime?: string
  note?: string | null
}

/** Starts the payment of a due node; the server counts what it costs. */
export const payGrouponOrderPay = (node: GrouponOrderPay & { phoneType: number; payType: PayType }) =>
  post<PaymentData>('grouponOrderPay/pay', node)
export const refundAgainGrouponOrderPay = (ids: Id[]) => post('grouponOrderPay/refundAgain', { ids })

/** Tells the server that a payment failed or was cancelled on the phone. */
export const handlerPayErrorGrouponOrderPay = (payment: { tradeNo: string; id?: Id }) =>
  post('grouponOrderPay/handlerPayError', payment)
