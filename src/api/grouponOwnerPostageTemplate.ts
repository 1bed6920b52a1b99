import type { Id } from '@/utils/sameId'
import { post } from './client'

/** The postage template that a leader's parcels go by. Without one they are sent free. */
export interface GrouponOwnerPostageTemplate {
  id: Id
  postageType: number
  /** The template's id. */
  postageModel: Id
}

type Choice = Pick<GrouponOwnerPostageTemplate, 'postageType' | 'postageModel'>

export const selectByUserIdGrouponOwnerPostageTemplate = () =>
  post<GrouponOwnerPostageTemplate | null>('grouponOwnerPostageTemplate/selectByUserId')
export const addGrouponOwnerPostageTemplate = (choice: Choice) => post('grouponOwnerPostageTemplate/add', choice)
export const updateGrouponOwnerPostageTemplate = (choice: Choice & { id: Id }) =>
  post('grouponOwnerPostageTemplate/update', choice)
export const deleteGrouponOwnerPostageTemplate = (id: Id) => post('grouponOwnerPostageTemplate/delete', undefined, [id])
