import { walletFlow } from '../../src/utils/codes'
import { sumOf, type Fen } from '../../src/utils/money'
import { walletFlows } from '../commerce/income'
import { Refusal, sameId, table, type Town } from '../core'
import { townspeople, type Person } from '../world/people'
import { hasFailed, withdrawals } from './withdrawals'

interface WalletRow {
  id: number
  points: number
  hasWxUnionId: boolean
  hasWxOpenId: boolean
}

/** One a person, under the person's id. What is in it is no field: the flow says it. */
export const wallets = table<WalletRow>('wallets', ({ db, between }) =>
  townspeople(db).map(({ id }) => ({
    id,
    points: between(0, 800),
    hasWxUnionId: id % 2 === 1,
    hasWxOpenId: id % 2 === 1,
  })),
)

export const walletOf = ({ db }: Town, { id }: Person) =>
  db(wallets).find(id) ?? db(wallets).add({ id, points: 0, hasWxUnionId: false, hasWxOpenId: false })

/** A path may name any wallet; only the caller's own is opened. */
export function checkOwnWallet(user: Person, walletId: unknown) {
  if (!sameId(user.id, String(walletId))) throw new Refusal('钱包不存在')
}

/** What was earned less what was taken out. A withdrawal that fails counts back by itself. */
export function balanceOf({ db, clock }: Town, { id }: Person): Fen {
  const earned = db(walletFlows).filter(({ userId, type }) => userId === id && type === walletFlow.income)
  const taken = db(withdrawals).filter((row) => row.userId === id && !hasFailed(row, clock.now()))
  const amountOf = ({ amount }: { amount: Fen }) => amount
  return sumOf(earned, amountOf) - sumOf(taken, amountOf)
}
