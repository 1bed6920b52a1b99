import { collection } from '../../src/utils/codes'
import { attachedPictures, Refusal } from '../core'
import type { Person } from '../world/people'

/** Money on a seller's own codes is seen by its two sides alone: this is what they hear from each other. */
export const codeNews = {
  ordered: '有新的订单，等待付款',
  proven: '已上传付款凭证，请核对',
  confirmed: '已确认收款',
} as const

/** Keeps the proofs that somebody has sent of money on a seller's own codes. Answers whether they are the first ones of its buyer. */
export function keepVouchers(
  { user, body }: { user: Person; body: Record<string, unknown> },
  order: { userId: number; paymentType: number; vouchers: string[] },
) {
  if (order.paymentType !== collection.ownCodes) throw new Refusal('该订单在线支付，无需上传付款凭证')
  const hadNone = !order.vouchers.length
  order.vouchers = attachedPictures(body.payCertificatePic, { name: '付款凭证', most: 10 })
  return hadNone && order.vouchers.length > 0 && order.userId === user.id
}
