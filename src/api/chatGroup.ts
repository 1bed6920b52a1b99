/*
 * Describes chat groups and their members and sends the group calls through `client`. A group's id
 * travels in one of two ways: as the last path segment without a body (read one, join, delete), or
 * as a field of the body (members, updates, quit, remove). Reading one group is a GET, the other
 * calls are POSTs.
 */
import type { Id } from '@/utils/sameId'
import { get, post } from './client'
import type { PageQuery } from './paging'

export interface ChatGroup {
  id: Id
  groupName: string
  groupAvatarUrl: string
  notice: string
  /** 0 when the group has been dissolved. */
  valid: number
  /** 0 the owner, null for somebody who is no member. */
  memberRole: number | null
  isTop?: boolean
  noDisturb?: boolean
}

export interface ChatGroupMember {
  id: Id
  userId: Id
  /** 0 the owner. */
  memberRole: number
  userName: string
  userProfilePictureUrl: string
}

/**
 * `undefined` keeps the record's place, so that the id lands in the path: 5 gives
 * `chatGroup/getOne/5`. The answer's data may be null.
 */
export const getOneChatGroup = (groupId: Id) => get<ChatGroup | null>('chatGroup/getOne', undefined, [groupId])
export const membersChatGroup = (query: PageQuery & { groupId: Id; name?: string }) =>
  post<ChatGroupMember[]>('chatGroup/members', query)
export const updateInfoChatGroup = (change: { id: Id; groupId?: Id; groupName?: string; groupAvatarUrl?: string }) =>
  post('chatGroup/updateInfo', change)
export const updateNoticeChatGroup = (change: { id: Id; notice: string }) => post('chatGroup/updateNotice', change)
export const joinChatGroup = (groupId: Id) => post('chatGroup/joinGroup', undefined, [groupId])
export const quitChatGroup = (group: { groupId: Id }) => post('chatGroup/quit', group)
export const removeMemberChatGroup = (member: { groupId: Id; userId: Id }) => post('chatGroup/removeMember', member)
export const deleteChatGroupChatGroup = (groupId: Id) => post('chatGroup/deleteChatGroup', undefined, [groupId])
