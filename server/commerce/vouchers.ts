import { Refusal, text } from '../core'

const most = 10

/** Pictures that show a payment, as the JSON text of their addresses. */
export function readVouchers(value: unknown): string[] {
  let pictures: unknown
  try {
    pictures = JSON.parse(text(value, { name: '付款凭证', least: 0, most: 10_000 }) || '[]')
  } catch {
    throw new Refusal('付款凭证格式错误')
  }
  if (!Array.isArray(pictures) || pictures.length > most) throw new Refusal(`最多上传${most}张付款凭证`)
  return pictures.map((picture) => text(picture, { name: '付款凭证', most: 500 }))
}
