import { collection } from '../../src/utils/codes'
import { Refusal, text } from '../core'
import type { Person } from '../world/people'

/** Money on a seller's own codes is seen by its two sides alone: this is what they hear from each other. */
export const codeNews = {
  ordered: '有新的订单，等待付款',
  proven: '已上传付款凭证，请核对',
  confirmed: '已确认收款',
} as const

const most = 10

/** Pictures that show a payment, as the JSON text of their addresses. */
function readVouchers(value: unknown): string[] {
  let pictures: unknown
  try {
    pictures = JSON.parse(text(value, { name: '付款凭证', least: 0, most: 10_000 }) || '[]')
  } catch {
    throw new Refusal('付款凭证格式错误')
  }
  if (!Array.isArray(pictures) || pictures.length > most) throw new Refusal(`最多上传${most}张付款凭证`)
  return pictures.map((picture) => text(picture, { name: '付款凭证', most: 500 }))
}

/** Keeps the proofs that somebody has sent of money on a seller's own codes. Answers whether they are the first ones of its buyer. */
export function keepVouchers(
  { user, body }: { user: Person; body: Record<string, unknown> },
  order: { userId: number; paymentType: number; vouchers: string[] },
) {
  if (order.paymentType !== collection.ownCodes) throw new Refusal('该订单在线支付，无需上传付款凭证')
  const hadNone = !order.vouchers.length
  order.vouchers = readVouchers(body.payCertificatePic)
  return hadNone && order.vouchers.length > 0 && order.userId === user.id
}
