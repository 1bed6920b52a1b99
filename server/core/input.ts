import { Refusal } from './answer'

interface TextRule {
  /** How the refusal calls the field. */
  name: string
  least?: number
  most?: number
  /** Keeps blanks and line breaks at both ends: an indented first line is part of a text. */
  asTyped?: boolean
}

/** A text from outside, trimmed unless it is kept as typed; refused when it is missing, no text, too short or too long. */
export function text(value: unknown, { name, least = 1, most = 200, asTyped }: TextRule): string {
  if (value !== undefined && value !== null && typeof value !== 'string' && typeof value !== 'number') {
    throw new Refusal(`${name}格式错误`)
  }
  const cleaned = asTyped ? String(value ?? '') : String(value ?? '').trim()
  if (cleaned.length < least) throw new Refusal(cleaned ? `${name}至少${least}个字` : `${name}不能为空`)
  if (cleaned.length > most) throw new Refusal(`${name}最多${most}个字`)
  return cleaned
}

/** A whole number from outside, also when it was sent as a text. */
export function whole(value: unknown, { name, least = 0, most = Number.MAX_SAFE_INTEGER }: TextRule): number {
  const number = typeof value === 'string' && value.trim() ? Number(value) : value
  if (typeof number !== 'number' || !Number.isInteger(number) || number < least || number > most) {
    throw new Refusal(`${name}格式错误`)
  }
  return number
}

/** The pictures of a form, up to six, as the JSON text in which they came. */
export function attachedPictures(value: unknown): string {
  const sent = text(value, { name: '图片', least: 0, most: 5000 }) || '[]'
  let addresses: unknown
  try {
    addresses = JSON.parse(sent)
  } catch {
    throw new Refusal('图片格式错误')
  }
  if (!Array.isArray(addresses) || addresses.some((address) => typeof address !== 'string')) {
    throw new Refusal('图片格式错误')
  }
  if (addresses.length > 6) throw new Refusal('最多上传6张图片')
  return sent
}
