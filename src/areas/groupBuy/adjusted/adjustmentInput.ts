/**
 * Cleans an adjustment while it is typed. Only numbers with a sign of their own need this: phones have no such keyboard,
 * so the field takes any text.
 */
export function parseAdjustmentInput(text: string | null | undefined) {
  const typed = (text ?? '').replace(/,/g, '').trim()
  const sign = typed.startsWith('-') ? '-' : ''
  const [whole = '', ...rest] = typed.replace(/[^\d.]/g, '').split('.')
  if (!whole && !rest.length) return sign
  const count = whole.replace(/^0+(?=\d)/, '')
  return sign + (rest.length ? `${count || '0'}.${rest.join('').slice(0, 2)}` : count)
}
