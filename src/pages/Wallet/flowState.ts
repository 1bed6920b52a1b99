import type { WalletInfo } from '@/api/walletInfo'
import { walletFlow, walletFlowState, withdrawalReview } from '@/utils/codes'
import { getCodeLabel } from '@/utils/codeTable'
import { yuanText, toFen } from '@/utils/money'
import { sameId } from '@/utils/sameId'

const { paid, settled, failed } = walletFlowState
const { waiting, refused } = withdrawalReview

/** How a row of the statement ended, or that it has not yet; nothing when it doesn't say. */
export function outcomeOf({ checkStatus, status }: Partial<WalletInfo>) {
  if (sameId(checkStatus, refused) || sameId(status, failed)) return 'failed'
  if (sameId(checkStatus, waiting)) return 'waiting'
  if (sameId(status, paid) || sameId(status, settled)) return 'done'
  return getCodeLabel('WalletFlowStatus', status) ? 'waiting' : undefined
}

export function stateText({ checkStatus, status }: Partial<WalletInfo>) {
  // Sales and purchases go through no review.
  if (sameId(checkStatus, waiting) || sameId(checkStatus, refused)) {
    return getCodeLabel('WithdrawalReviewStatus', checkStatus)
  }
  return sameId(status, failed) ? '提现失败' : getCodeLabel('WalletFlowStatus', status)
}

/** "+54.00", "-200.00". */
export const signedAmount = ({ type, amount }: WalletInfo) =>
  `${type === walletFlow.income ? '+' : '-'}${yuanText(toFen(amount))}`
