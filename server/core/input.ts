import { keptText, withoutHalves } from '../../src/utils/keptText'
import { Refusal } from './answer'

interface TextRule {
  /** How the refusal calls the field. */
  name: string
  least?: number
  most?: number
  /** Keeps blanks and line breaks at both ends, as an indented first line is part of a text, and which way words run. */
  asTyped?: boolean
}

const hasNothingToSee = /^[\s\p{Default_Ignorable_Code_Point}]*$/u

/** A text from outside, trimmed unless it is kept as typed; refused when it is missing, no text, too short or too long. */
export function text(value: unknown, { name, least = 1, most = 200, asTyped }: TextRule): string {
  if (value !== undefined && value !== null && typeof value !== 'string' && typeof value !== 'number') {
    throw new Refusal(`${name}格式错误`)
  }
  const sent = String(value ?? '')
  const kept = asTyped ? withoutHalves(sent) : keptText(sent)
  const cleaned = hasNothingToSee.test(kept) ? '' : kept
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

/** A figure from outside in whole units of its last decimal: yuan as fen, grams as tenths. */
export function figure(value: unknown, { name, decimals, most }: { name: string; decimals: number; most: number }) {
  const number = typeof value === 'string' && value.trim() ? Number(value) : value
  if (typeof number !== 'number' || !Number.isFinite(number)) throw new Refusal(`${name}格式错误`)
  if (number < 0) throw new Refusal(`${name}不能低于0`)
  if (number > most) throw new Refusal(`${name}不能超过${most}`)
  return Math.round(number * 10 ** decimals)
}

/** The ids that a call names. What is named twice is still one. */
export const namedIds = (value: unknown) => [...new Set(Array.isArray(value) ? value.map(String) : [])]

const isEmpty = (value: unknown) => value === null || value === ''

/** For fields that may be empty. */
export const orNone =
  <Value>(read: (value: unknown) => Value) =>
  (value: unknown) =>
    isEmpty(value) ? undefined : read(value)

export type Readers<Row> = { [Field in keyof Row]?: (value: unknown) => Row[Field] }

/** The fields of a form that were sent. What is missing stays as it is: pages send only what they know. */
export function readFields<Row>(body: Record<string, unknown>, readers: Readers<Row>): Partial<Row> {
  const given = Object.keys(readers).filter((field) => body[field] !== undefined) as (keyof Row & string)[]
  return Object.fromEntries(given.map((field) => [field, readers[field]!(body[field])])) as Partial<Row>
}

/**
 * The address of a picture or a video that this server keeps. Any other server would learn who looks at it, when and from
 * where.
 */
export function ownFile(value: unknown, { name, least }: Pick<TextRule, 'name' | 'least'>): string {
  const address = text(value, { name, least, most: 500 })
  if (address && !/^\/app\/(files|pictures)\//.test(address)) throw new Refusal(`${name}格式错误`)
  return address
}

/** The pictures of a form, from the JSON text in which they come. */
export function attachedPictures(value: unknown, { name = '图片', most = 6 } = {}): string[] {
  const sent = text(value, { name, least: 0, most: 10_000 }) || '[]'
  let addresses: unknown
  try {
    addresses = JSON.parse(sent)
  } catch {
    throw new Refusal(`${name}格式错误`)
  }
  if (!Array.isArray(addresses)) throw new Refusal(`${name}格式错误`)
  if (addresses.length > most) throw new Refusal(`最多上传${most}张${name}`)
  return addresses.map((address) => ownFile(address, { name }))
}
