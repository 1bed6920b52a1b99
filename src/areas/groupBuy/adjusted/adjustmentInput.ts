import { cleanTyped } from '@/utils/numberRule'
import { plainSigns } from '@/utils/plainSigns'

/**
 * Cleans an adjustment while it is typed. Only numbers with a sign of their own need this: phones have no such keyboard,
 * so the field takes any text.
 */
export function parseAdjustmentInput(text: string | null | undefined) {
  const typed = plainSigns(text ?? '').trim()
  return (typed.startsWith('-') ? '-' : '') + cleanTyped(typed, { decimals: 2 })
}
