import { askWithRefund } from './orderKind'
import { collection } from '@/utils/codes'

/**
 * `askWithRefund` where no order stands beside the question: it also says that online money comes back by itself. No sum:
 * only the server knows how coupons and surcharges are divided.
 */
export const askWithReturn: typeof askWithRefund = (question, bought, isPaid, seller) =>
  isPaid && bought.paymentType === collection.platform
    ? `${question}\n已付的款项将原路退回`
    : askWithRefund(question, bought, isPaid, seller)
