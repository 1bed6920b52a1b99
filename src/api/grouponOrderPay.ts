import type { Id } from '@/utils/sameId'
import { post } from './client'

/** Tells the server that a payment failed or was cancelled on the phone. */
export const handlerPayErrorGrouponOrderPay = (payment: { tradeNo: string; id?: Id }) =>
  post('grouponOrderPay/handlerPayError', payment)
