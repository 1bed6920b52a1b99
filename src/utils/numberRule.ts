import { plainNumber } from './plainSigns'

/** What a number field takes. What it says when it has to correct is the page's text. */
export interface NumberRule {
  /** 0 for pieces, 1 for grams, 2 for yuan. */
  decimals: 0 | 1 | 2
  min?: number
  max?: number
  /** Characters, the point included. */
  maxLength?: number
  /** What a field that the user emptied becomes; without it the field stays empty. */
  emptyAs?: number | string
  /** A field that the user emptied gets back the text with which it was entered: nobody sells for nothing by accident. */
  keepsFormer?: boolean
  /** A fraction is a mistake here: nothing says which whole number was meant. */
  noFractions?: boolean
  /** Shown as short as the amount allows: "12.5", not "12.50". */
  isShort?: boolean
  tooSmall?: string
  tooLarge?: string
}

/** What counts while the number is typed. `decimals` may be Infinity here. */
type TypingRule = Pick<NumberRule, 'max' | 'maxLength'> & { decimals: number }

const cutFraction = (text: string, decimals: number) => {
  const [whole = '', ...rest] = text.split('.')
  const count = whole.replace(/^0+(?=\d)/, '')
  return rest.length ? `${count || '0'}.${rest.join('').slice(0, decimals)}` : count
}

/**
 * Cleans a number while it is typed, for its field to show. A text too large becomes the largest allowed one. Behind whole
 * numbers the point stays, so that what follows it is not taken for more of the number; a comma stays as long as it may
 * turn out to part thousands. `typedNumber` reads either.
 */
export function cleanTyped(typed: string, { decimals, max = Infinity, maxLength }: TypingRule) {
  const plain = plainNumber(typed)
  const number = cutFraction(plain.replace(',', '.').slice(0, maxLength), decimals)
  if (Number(number) > max) return String(max)
  return plain.includes(',') ? plain : number
}

/** The number in a cleaned text, as far as it has been typed: "12,5" is "12.5". */
export const typedNumber = (cleaned: string, { decimals }: TypingRule) => {
  const number = cutFraction(cleaned.replace(',', '.'), decimals)
  return decimals ? number : number.replace('.', '')
}

/** The number that stays when the user leaves the field, and what to tell them when it is not the one they typed. */
export function settleTyped(typed: string, rule: NumberRule): { text: string; said?: string } {
  const { decimals, min = 0, max = Infinity, emptyAs, noFractions, isShort, tooSmall, tooLarge } = rule
  if (!typed.trim()) return emptyAs === undefined ? { text: '' } : { text: String(emptyAs), said: tooSmall }
  const number = Number(typedNumber(typed, rule))
  if (!(number >= min) || (noFractions && /[.,]/.test(typed))) return { text: String(min), said: tooSmall }
  if (number > max) return { text: String(max), said: tooLarge }
  if (isShort) return { text: String(Number(number.toFixed(decimals))) }
  return { text: decimals ? number.toFixed(decimals) : String(Math.trunc(number)) }
}
