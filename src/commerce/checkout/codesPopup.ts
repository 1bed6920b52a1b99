/** What the popups with sellers' own payment codes have in common. */
export interface CodesPopupProps {
  tips?: readonly string[]
  cancelText?: string
  confirmText?: string
}
