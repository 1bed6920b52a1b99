import type { Id } from '@/utils/sameId'
import { post } from './client'

export interface Wallet {
  id: Id
  /** Yuan that can be withdrawn. */
  balance: number
  points: number
  /** WeChat is bound when both are true. */
  hasWxUnionId: boolean
  hasWxOpenId: boolean
}

export const getWalletByUserId = () => post<Wallet>('wallet/getByUserId')
