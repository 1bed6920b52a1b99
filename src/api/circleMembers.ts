import type { Id } from '@/utils/sameId'
import { post } from './client'
import type { PageQuery } from './paging'

export interface CircleMembersQuery extends PageQuery {
  circleId: Id
  name?: string
  userRole?: number
  banSpeak?: number | boolean
  orderType?: number
}

export const selectCircleMembers = (query: CircleMembersQuery) => post<unknown[]>('circleMembers/select', query)
/** Mutes a member; `banType` is a value of the code table `ClubMuteTime`. */
export const toBanSpeakCircleMembers = (member: { userId: Id; circleId: Id; banType: number }) =>
  post('circleMembers/toBanSpeak', member)
export const removeBanSpeakCircleMembers = (member: { userId: Id; circleId: Id }) =>
  post('circleMembers/removeBanSpeak', member)
