import { collection } from '../../src/utils/codes'
import { yuanText, type Fen } from '../../src/utils/money'

/** What somebody had paid online comes back to them. */
export const returnWords = (paid: Fen) => (paid ? `，¥${yuanText(paid)} 将原路退回` : '')

/** Closes the message by which a buyer hears that the seller has ended what they had paid for. */
export function refundWords(paid: Fen, bought: { paymentType: number; vouchers: readonly unknown[] }, seller: string) {
  if (bought.paymentType === collection.platform) return returnWords(paid)
  // Whoever has sent a proof has paid, also where the seller hasn't looked at it yet.
  return paid || bought.vouchers.length ? `，退款请联系${seller}` : ''
}
