import type { Id } from '@/utils/sameId'
import { post } from './client'
import type { PageQuery } from './paging'

export interface CorporationMembersQuery extends PageQuery {
  corporationId: Id
  name?: string
  orderType?: number
  userRole?: number
  isBlack?: number | boolean
  banSpeak?: number | boolean
}

/** A row of the member list. */
export interface CorporationMemberRow {
  id: Id
  userId: Id
  name: string
  profilePictureUrl: string
  userRole: number
}

interface CorporationMember {
  userId: Id
  corporationId: Id
}

export const selectCorporationMembers = (query: CorporationMembersQuery) =>
  post<CorporationMemberRow[]>('corporationMembers/select', query)
export const toBlackListCorporationMembers = (member: CorporationMember) =>
  post('corporationMembers/toBlackList', member)
export const removeBlackListCorporationMembers = (member: CorporationMember) =>
  post('corporationMembers/removeBlackList', member)
/** Mutes a member; `banType` is a value of the code table `ClubMuteTime`. */
export const toBanSpeakCorporationMembers = (member: CorporationMember & { banType: number }) =>
  post('corporationMembers/toBanSpeak', member)
export const removeBanSpeakCorporationMembers = (member: CorporationMember) =>
  post('corporationMembers/removeBanSpeak', member)
