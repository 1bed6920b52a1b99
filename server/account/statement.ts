/*
 * Builds the wallet statement out of two tables, trades and withdrawals, by bringing both to the
 * same record shape. Each record travels with its time in milliseconds, which serves for sorting
 * and is dropped at the end. A withdrawal's state is worked out from the clock at each reading, so
 * the same row can read differently later.
 */
import type { WalletInfo } from '../../src/api/walletInfo'
import { walletFlow, walletFlowState } from '../../src/utils/codes'
import { walletFlows, type WalletFlow } from '../commerce/income'
import type { Town } from '../core'
import { dateTime } from '../core/time'
import type { Person } from '../world/people'
import { alipay, stateOf, withdrawals, type Withdrawal } from './withdrawals'

const tradeRow = ({ id, type, originType, originId, originOrderNo, amount, time }: WalletFlow): WalletInfo => ({
  id,
  type,
  originType,
  originId,
  originOrderNo,
  amount: amount / 100,
  createTime: dateTime(time),
  checkStatus: null,
  status: walletFlowState.settled,
})

function withdrawalRow(row: Withdrawal, now: number): WalletInfo {
  const { id, orderNo, amount, appliedAt, paidAt } = row
  const state = stateOf(row, now)
  // The last two fields exist only once the money is paid, since spreading `false` adds nothing.
  // For id 42 the payment number is the order number followed by 00000000000042.
  const isPaid = state.status === walletFlowState.paid
  return {
    id,
    orderNo,
    type: walletFlow.withdrawal,
    transferType: alipay,
    amount: amount / 100,
    createTime: dateTime(appliedAt),
    ...state,
    ...(isPaid && { accountingTime: dateTime(paidAt), transferPayId: `${orderNo}${String(id).padStart(14, '0')}` }),
  }
}

/** Everything that moved somebody's money, the newest first; `type` null for all of it. */
export function statementOf({ db, clock }: Town, user: Person, type: unknown) {
  const isMine = ({ userId }: { userId: number }) => userId === user.id
  const rows = [
    ...db(walletFlows)
      .filter(isMine)
      .map((row) => ({ time: row.time, record: tradeRow(row) })),
    ...db(withdrawals)
      .filter(isMine)
      .map((row) => ({ time: row.appliedAt, record: withdrawalRow(row, clock.now()) })),
  ]
  // The type may come as a number or as text. Sorting is stable, so at equal times trades stay
  // ahead of withdrawals.
  return rows
    .filter(({ record }) => type === null || type === undefined || record.type === Number(type))
    .sort((a, b) => b.time - a.time)
    .map(({ record }) => record)
}
