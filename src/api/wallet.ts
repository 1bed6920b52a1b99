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

export interface Transfer {
  /** 1 Alipay. */
  type: number
  /** The phone number of the account that gets the money. */
  identity: string
  /** The code that this number received. */
  authCode: string
  amount: string
}

export const getWalletByUserId = () => post<Wallet | null>('wallet/getByUserId')

/** The body is the bare digits: as a text they would travel between quotation marks. */
export const sendVerifyCodeWallet = (id: Id, phone: string) => post('wallet/sendVerifyCode', Number(phone), [id])

export const transferWallet = (id: Id, transfer: Transfer) => post('wallet/transfer', transfer, [id])
