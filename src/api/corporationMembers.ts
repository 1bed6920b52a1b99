/*
 * Lists the members of a society and changes one membership at a time: blacklist, muting, removal
 * and administrator rights. The steps that can be undone come as pairs of calls which take the
 * same two ids.
 */
import type { Id } from '@/utils/sameId'
import { del, post } from './client'
import type { PlaceMember, PlaceMembersQuery } from './place'

/**
 * Names a membership by user and society together. It is sent as the body of each change.
 */
interface CorporationMember {
  userId: Id
  corporationId: Id
}

export const selectCorporationMembers = (query: PlaceMembersQuery & { corporationId: Id }) =>
  post<PlaceMember[]>('corporationMembers/select', query)
export const toBlackListCorporationMembers = (member: CorporationMember) =>
  post('corporationMembers/toBlackList', member)
export const removeBlackListCorporationMembers = (member: CorporationMember) =>
  post('corporationMembers/removeBlackList', member)
/** Mutes a member; `banType` is a value of the code table `ClubMuteTime`. */
export const toBanSpeakCorporationMembers = (member: CorporationMember & { banType: number }) =>
  post('corporationMembers/toBanSpeak', member)
/**
 * Takes the two ids alone; `banType` is needed only when muting.
 */
export const removeBanSpeakCorporationMembers = (member: CorporationMember) =>
  post('corporationMembers/removeBanSpeak', member)
/**
 * Sent by DELETE with the ids in the body, unlike the POSTs around it.
 */
export const deleteCorporationMembers = (member: CorporationMember) => del('corporationMembers/delete', member)
/** Makes a member a vice owner. */
export const setAdministratorCorporationMembers = (member: CorporationMember) =>
  post('corporationMembers/setAdministrator', member)
export const cancelAdministratorCorporationMembers = (member: CorporationMember) =>
  post('corporationMembers/cancelAdministrator', member)
