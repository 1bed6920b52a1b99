import type { Fen } from '@/utils/money'

/** What the popups with sellers' own payment codes have in common. */
export interface CodesPopupProps {
  /** The sum to type in at the other app. */
  due?: Fen
  tips?: readonly string[]
  cancelText?: string
  confirmText?: string
}
