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

/**
 * Cleans a number while it is typed. A text too large becomes the largest allowed one. Behind whole numbers the point
 * stays, so that what follows it is not taken for more of the number.
 */
export function cleanTyped(typed: string, { decimals, max = Infinity, maxLength }: NumberRule) {
  const [whole = '', ...rest] = typed
    .replace(/[^\d.]/g, '')
    .slice(0, maxLength)
    .split('.')
  const count = whole.replace(/^0+(?=\d)/, '')
  const text = rest.length ? `${count || '0'}.${rest.join('').slice(0, decimals)}` : count
  return Number(text) > max ? String(max) : text
}

/** The number that stays when the user leaves the field, and what to tell them when it is not the one they typed. */
export function settleTyped(typed: string, rule: NumberRule): { text: string; said?: string } {
  const { decimals, min = 0, max = Infinity, emptyAs, noFractions, isShort, tooSmall, tooLarge } = rule
  if (!typed.trim()) return emptyAs === undefined ? { text: '' } : { text: String(emptyAs), said: tooSmall }
  const number = Number(typed)
  if (!(number >= min) || (noFractions && typed.includes('.'))) return { text: String(min), said: tooSmall }
  if (number > max) return { text: String(max), said: tooLarge }
  if (isShort) return { text: String(Number(number.toFixed(decimals))) }
  return { text: decimals ? number.toFixed(decimals) : String(Math.trunc(number)) }
}
