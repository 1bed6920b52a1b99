/*
 * Adds a group-buy by a body field, removes it by an id in the path.
 */
import type { Id } from '@/utils/sameId'
import { del, post } from './client'

export const insertGrouponCollect = (grouponId: Id) => post('grouponCollect/insert', { grouponId })
export const deleteGrouponCollect = (grouponId: Id) => del('grouponCollect/delete', undefined, [grouponId])
