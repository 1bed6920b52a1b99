import type { Id } from '@/utils/sameId'
import { post } from './client'
import type { PageQuery } from './paging'

/** One person stands to another. */
export interface UserOperate {
  id: Id
  /** 1 a follow, 0 a block. */
  type: number
  /** Who is followed or blocked. */
  userId: Id
  userName: string
  userPicUrl: string
  userDescribe: string
  /** Who follows or blocks. */
  operateUserId: Id
  operateUserName: string
  operatePicUrl: string
  operateDescribe: string
  /** Among followers: the signed-in user follows them too. */
  backAttention: boolean
}

export const attentionUser = (userId: Id) => post('userOperate/attention', undefined, [userId])
export const cancelAttentionUser = (userId: Id) => post('userOperate/cancelAttention', undefined, [userId])
export const blacklistUser = (userId: Id) => post('userOperate/blacklist', { userId })
export const cancelBlacklist = (userId: Id) => post('userOperate/cancelBlacklist', undefined, [userId])
/** Those whom `operateUserId` follows or blocks, or those who follow `userId`. */
export const selectUserOperate = (query: PageQuery & { type?: number; operateUserId?: Id; userId?: Id }) =>
  post<UserOperate[]>('userOperate/select', query)
