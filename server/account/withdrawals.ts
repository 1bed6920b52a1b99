import { walletFlowState, withdrawalReview } from '../../src/utils/codes'
import { toFen, type Fen } from '../../src/utils/money'
import { tradeNumber } from '../commerce/payments'
import { table, type Seed } from '../core'
import { personNamed } from '../world/people'

export interface Withdrawal {
  id: number
  userId: number
  orderNo: string
  amount: Fen
  appliedAt: number
  /** When the review ends and when the money arrives. No timer brings them: whoever reads looks at the clock. */
  reviewedAt: number
  paidAt: number
  /** Why the review ends in a refusal, or the bank sends the money back. */
  refusal?: string
  failure?: string
}

/** The one way out so far. */
export const alipay = 1

const minute = 60_000
const hour = 60 * minute
const day = 24 * hour

/** How long after the application. */
export const reviewTime = 2 * minute
export const payoutTime = 5 * minute

export const withdrawals = table<Withdrawal>('withdrawals', sampleWithdrawals)

/** Two of them are slower than any other, so that every state stays to be seen. */
function sampleWithdrawals({ db, now }: Seed) {
  const { id: userId } = personNamed(db, '林小满')
  const samples: [yuan: number, appliedAt: number, end: Partial<Withdrawal>][] = [
    [200, now - 9 * day, {}],
    [88, now - 8 * day, { refusal: '支付宝账号未实名' }],
    [66.6, now - 6 * day, { failure: '收款账户状态异常' }],
    [104.5, now - 26 * hour, { paidAt: now + 2 * day }],
    [50, now - 3 * hour, { reviewedAt: now + day, paidAt: now + 2 * day }],
  ]
  return samples.map(([yuan, appliedAt, end], index) => ({
    userId,
    appliedAt,
    amount: toFen(yuan),
    orderNo: tradeNumber(appliedAt, 800001 + index),
    reviewedAt: appliedAt + reviewTime,
    paidAt: appliedAt + payoutTime,
    ...end,
  }))
}

/** Where it stands, in the statement's own fields. */
export function stateOf({ reviewedAt, paidAt, refusal, failure }: Withdrawal, now: number) {
  const { waiting, approved, refused } = withdrawalReview
  const { applied, paying, paid, failed } = walletFlowState
  if (now < reviewedAt) return { checkStatus: waiting, status: applied }
  if (refusal) return { checkStatus: refused, status: applied, checkMessage: refusal }
  if (now < paidAt) return { checkStatus: approved, status: paying }
  return failure
    ? { checkStatus: approved, status: failed, checkMessage: failure }
    : { checkStatus: approved, status: paid }
}

export function hasFailed(row: Withdrawal, now: number) {
  const { checkStatus, status } = stateOf(row, now)
  return checkStatus === withdrawalReview.refused || status === walletFlowState.failed
}
