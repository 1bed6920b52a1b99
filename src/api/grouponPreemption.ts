import type { Id } from '@/utils/sameId'
import { post } from './client'
import type { PageQuery } from './paging'

/** What somebody is to a group-buy; not the `role` of the group-buy's own record. */
export const preemptionRole = { admin: 0, priorityMember: 1 } as const

/** What an admin may do. All three together are the leader's rights. */
export const GroupAdminPermission = { settings: 0, goods: 1, orders: 2 } as const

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
