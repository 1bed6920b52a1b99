import type { CodeOf, moneySource, walletFlow } from '@/utils/codes'
import type { Id } from '@/utils/sameId'
import { post } from './client'
import type { PageQuery } from './paging'

/** One row of the statement. What is only known of sales and purchases, or of withdrawals, is missing in the others. */
export interface WalletInfo {
  id: Id
  type: CodeOf<typeof walletFlow>
  originType?: CodeOf<typeof moneySource> | null
  originId?: Id | null
  originOrderNo?: string | null
  orderNo?: string | null
  /** Yuan. */
  amount: number
  createTime: string
  accountingTime?: string | null
  checkStatus?: number | null
  checkMessage?: string | null
  status?: number | null
  transferType?: number | null
  transferPayId?: string | null
}

interface WalletInfoQuery extends PageQuery {
  walletId: Id
  /** `null` for all. */
  type: WalletInfo['type'] | null
}

export const listWalletInfo = (query: WalletInfoQuery) => post<WalletInfo[] | null>('walletInfo/list', query)
