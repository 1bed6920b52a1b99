/*
 * Lists the members of a circle and changes one membership at a time: muting, removal and
 * administrator rights. Each change sends the user's and the circle's id together in the body, and
 * muting adds `banType`.
 */
import type { Id } from '@/utils/sameId'
import { del, post } from './client'
import type { PlaceMember, PlaceMembersQuery } from './place'

interface CircleMember {
  userId: Id
  circleId: Id
}

/** Without a page: all of them. */
export const selectCircleMembers = (query: PlaceMembersQuery & { circleId: Id }) =>
  post<PlaceMember[]>('circleMembers/select', query)
/** Mutes a member; `banType` is a value of the code table `ClubMuteTime`. */
export const toBanSpeakCircleMembers = (member: CircleMember & { banType: number }) =>
  post('circleMembers/toBanSpeak', member)
export const removeBanSpeakCircleMembers = (member: CircleMember) => post('circleMembers/removeBanSpeak', member)
/**
 * `del` puts its record into the body as `post` does, so both ids travel there and not in the
 * path.
 */
export const deleteCircleMembers = (member: CircleMember) => del('circleMembers/delete', member)
export const setAdministratorCircleMembers = (member: CircleMember) => post('circleMembers/setAdministrator', member)
export const cancelAdministratorCircleMembers = (member: CircleMember) =>
  post('circleMembers/cancelAdministrator', member)
