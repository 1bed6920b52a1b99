import { collection } from '../../src/utils/codes'
import { attachedPictures, Refusal } from '../core'
import type { Person } from '../world/people'

/** Money on a seller's own codes is seen by its two sides alone: this is what they hear from each other. */
export const codeNews = {
  ordered: '有新的订单，等待付款',
  proven: '已上传付款凭证，请核对',
  confirmed: '已确认收款',
} as const

export interface Proven {
  /** Pictures that show what was paid to the seller's own codes. */
  vouchers: string[]
  /** The seller has looked at them, and said what has come. */
  isChecked?: boolean
}

/** Whether a proof still waits for the seller to say what has come. */
export const hasUnchecked = ({ vouchers, isChecked }: Proven) => vouchers.length > 0 && !isChecked

/** Reminded to pay, its buyer would do so a second time. */
export function checkNothingSent(order: Proven, state = '订单状态') {
  if (hasUnchecked(order)) throw new Refusal(`买家已上传付款凭证，如未到账，请重新选择${state}`)
}

/**
 * Keeps the proofs that somebody has sent of money on a seller's own codes. Answers whether there is something to check
 * again: the first one of its buyer, or the first since the seller has looked.
 */
export function keepVouchers(
  { user, body }: { user: Person; body: Record<string, unknown> },
  order: Proven & { userId: number; paymentType: number },
) {
  if (order.paymentType !== collection.ownCodes) throw new Refusal('该订单在线支付，无需上传付款凭证')
  const former = order.vouchers
  order.vouchers = attachedPictures(body.payCertificatePic, { name: '付款凭证', most: 10 })
  const hasMore = order.vouchers.some((picture) => !former.includes(picture))
  if (!hasMore || order.userId !== user.id) return false
  const isNews = !former.length || order.isChecked === true
  order.isChecked = false
  return isNews
}
