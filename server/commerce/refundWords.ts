import { collection } from '../../src/utils/codes'
import { yuanText, type Fen } from '../../src/utils/money'

/** What somebody had paid online comes back to them. */
export const returnWords = (paid: Fen) => (paid ? `，¥${yuanText(paid)} 将原路退回` : '')

/** Closes the message by which one side hears that the other has ended what had been paid for. */
export function refundWords(
  paid: Fen,
  bought: { paymentType: number; vouchers: readonly unknown[] },
  seller: string,
  reader: 'buyer' | 'seller' = 'buyer',
) {
  if (bought.paymentType === collection.platform) return reader === 'buyer' ? returnWords(paid) : ''
  // Whoever has sent a proof has paid, also where the seller hasn't looked at it yet.
  if (!paid && !bought.vouchers.length) return ''
  return reader === 'buyer' ? `，退款请联系${seller}` : '，买家已付的款项请您自行退还'
}

/** To a buyer, where nobody knows whether anything has come to the seller's codes. */
export const ifPaidWords = (seller: string) => `，如已付款，请联系${seller}`

/** What a buyer hears of an unpaid order that has ended with its shop. To the shop's codes it may have been paid. */
export const endedWords = (shop: string, { paymentType }: { paymentType: number }, seller: string) =>
  `因${shop}结束已取消${paymentType === collection.ownCodes ? ifPaidWords(seller) : ''}`
