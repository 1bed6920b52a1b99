import type { Id } from '@/utils/sameId'
import { post } from './client'
import type { PageQuery } from './paging'

/** An admin, or a member who may order first. */
export interface GrouponPreemption {
  id: Id
  grouponId: Id
  userId: Id
  /** A value of `preemptionRole`. */
  role: number
  auths?: string | number[] | null
  userName: string
  profileUrl: string
}

export const selectGrouponPreemption = (query: { grouponId: Id; role?: number } & Partial<PageQuery>) =>
  post<GrouponPreemption[]>('grouponPreemption/select', query)
export const addGrouponPreemption = (row: { grouponId: Id; userId: Id; role: number; auths?: number[] }) =>
  post('grouponPreemption/add', row)
export const deleteGrouponPreemption = (id: Id) => post('grouponPreemption/delete', undefined, [id])
