import { paymentKind, paymentState } from '../../src/utils/codes'
import type { Fen } from '../../src/utils/money'
import type { GroupBuyRow } from './groupBuys'

/** What a new order is paid in. A deposit is rounded once; the rest is what is left. */
export function nodesFor({ payType, payPercent }: Pick<GroupBuyRow, 'payType' | 'payPercent'>, total: Fen) {
  const { due, later } = paymentState
  if (!payType) return [{ type: paymentKind.full, status: due, amount: total }]
  const deposit = Math.round((total * (payPercent ?? 0)) / 100)
  return [
    { type: paymentKind.deposit, status: due, amount: deposit },
    { type: paymentKind.rest, status: later, amount: total - deposit },
  ]
}
