import type { Id } from '@/utils/sameId'
import { post } from './client'

/** A payment that did not go through, or a hand-over that waited for it. */
export const payFailPersonalStoreOrderPay = (payment: { tradeNo: string; id?: Id }) =>
  post('personalStoreOrderPay/payFail', payment)
