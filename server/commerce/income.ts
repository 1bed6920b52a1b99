import { walletFlow, type CodeOf, type moneySource } from '../../src/utils/codes'
import type { Fen } from '../../src/utils/money'
import { table, type Town } from '../core'
import { samplePurchases, sampleSales } from './sampleMoney'

/** Money that the platform took in for a record, as its seller or its buyer sees it. */
interface Trade {
  userId: number
  /** A value of `moneySource`; with `originId` it names the record. */
  originType: CodeOf<typeof moneySource>
  originId: number
  originOrderNo: string
  amount: Fen
}

export interface WalletFlow extends Trade {
  id: number
  type: typeof walletFlow.income | typeof walletFlow.expense
  time: number
}

const hour = 3600_000

export const walletFlows = table<WalletFlow>('walletFlows', (seed) => {
  const ago = (hours: number): Town => ({ db: seed.db, clock: { now: () => seed.now - hours * hour } })
  for (const { hours, ...sale } of sampleSales(seed)) bookIncome(ago(hours), sale)
  for (const { hours, ...purchase } of samplePurchases(seed)) bookExpense(ago(hours), purchase)
  return []
})

/**
 * Pays a seller when the buyer has confirmed receipt: never at payment, shipping or verification, and only what was
 * paid online. A record pays once, however often it is told.
 */
export function bookIncome({ db, clock }: Town, sale: Trade) {
  const isBooked = ({ type, originType, originId }: WalletFlow) =>
    type === walletFlow.income && originType === sale.originType && originId === sale.originId
  if (db(walletFlows).filter(isBooked).length) return
  db(walletFlows).add({ ...sale, type: walletFlow.income, time: clock.now() })
}

/** Notes what a buyer paid: one row for each payment that arrives. It was paid outside and lowers no balance. */
export const bookExpense = ({ db, clock }: Town, purchase: Trade) =>
  db(walletFlows).add({ ...purchase, type: walletFlow.expense, time: clock.now() })
