import type { Id } from '@/utils/sameId'
import { post } from './client'
import type { PageQuery } from './paging'

export const attentionUser = (userId: Id) => post('userOperate/attention', undefined, [userId])
export const cancelAttentionUser = (userId: Id) => post('userOperate/cancelAttention', undefined, [userId])
export const cancelBlacklist = (userId: Id) => post('userOperate/cancelBlacklist', undefined, [userId])
export const selectUserOperate = (query: PageQuery & { type?: number; operateUserId?: Id }) =>
  post<unknown[]>('userOperate/select', query)
