import type { Id } from '@/utils/sameId'
import { post } from './client'
import type { PageQuery } from './paging'

/** How many others somebody has brought to a group-buy. */
export interface GrouponShare {
  /** The rank; missing for whom nobody has helped. */
  serialNo?: number
  userId: Id
  userName: string
  userProfile: string
  helpNum: number
  isAttention: boolean
}

export const selectGrouponShare = (query: PageQuery & { grouponId: Id }) =>
  post<GrouponShare[]>('grouponShare/select', query)
/** The reader's own row. */
export const getOneGrouponShare = (grouponId: Id) =>
  post<GrouponShare | null>('grouponShare/getOne', undefined, [grouponId])
/** Answers the id under which orders count for the reader. */
export const shareGrouponShare = (grouponId: Id) => post<Id>('grouponShare/share', undefined, [grouponId])
