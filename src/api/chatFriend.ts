import type { Id } from '@/utils/sameId'
import { post } from './client'
import type { PageQuery } from './paging'

/** The server's conversation row. Older servers name some fields otherwise. */
export interface ChatFriend {
  id: Id
  /** The peer's user id, or the group's id. */
  friendId?: Id
  /** 0 private, 1 group, 2 never shown. */
  type?: number
  remarkName?: string
  profileUrl?: string
  isTop?: boolean | number | string
  noDisturb?: boolean | number | string
  isAttention?: boolean | number
  unreadCount?: number
  /** The last message, shown while the phone holds none of its own. */
  content?: string
  createTime?: number | string
  /** Who sent a group's last message. */
  lastGroupUserName?: string
  /** A value of `chatRole`. */
  memberRole?: number | null
  groupId?: Id
  chatGroupId?: Id
}

/** From when on a group's messages are missing on this phone. */
export interface GroupCursor {
  id: Id
  startTime?: string
}

export interface ChatFriendQuery extends PageQuery {
  selectType?: 0
  hidden?: boolean
  chatGroupMessageParam?: GroupCursor[]
  username?: string
  type?: number
}

export const selectChatFriends = (query: ChatFriendQuery) => post<ChatFriend[]>('chatFriend/select', query)
export const selectChatFriendList = (query: PageQuery & { remarkName?: string }) =>
  post<ChatFriend[]>('chatFriend/selectChatFriendList', query)
/** Private friends who are not priority members of the group-buy yet. */
export const selectForGrouponChatFriend = (
  query: PageQuery & { grouponId: Id; remarkName: string; added: false; type: 0 },
) => post<ChatFriend[]>('chatFriend/selectForGroupon', query)
/** Without data when the two have never written to each other. */
export const getChatFriend = (query: { friendId: Id }) =>
  post<ChatFriend | ChatFriend[] | null>('chatFriend/getOne', query)
export const topChatFriend = (change: { id: Id; isTop: boolean }) => post('chatFriend/top', change)
export const updateNoDisturbChatFriend = (change: { ids: Id[]; noDisturb: boolean }) =>
  post('chatFriend/updateNoDisturb', change)
export const updateHiddenChatFriend = (change: { ids: Id[]; hidden: boolean }) =>
  post('chatFriend/updateHidden', change)
