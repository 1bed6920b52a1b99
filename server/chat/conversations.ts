import { lookingFor } from '../core'
import type { GroupCursor } from '../../src/api/chatFriend'
import { chatRole } from '../../src/utils/codes'
import { readDateTime } from '../core/time'
import { chatFriends, chatGroups, chatMessages, type ChatFriendRow, type GroupMessageRow } from './chats'
import { people, type Person } from '../world/people'
import { openEnvelope } from './envelope'
import { groupMessages, isFrom, memberOf, type ChatPlace } from './rules'

interface FriendQuery {
  chatGroupMessageParam?: unknown
  username?: unknown
  type?: unknown
}

/** The user's conversations, also the deleted ones, the latest activity first. */
export function conversationRows(place: ChatPlace, user: Person, query: FriendQuery) {
  const cursors = Array.isArray(query.chatGroupMessageParam)
    ? (query.chatGroupMessageParam as GroupCursor[])
    : undefined
  const isWanted = lookingFor(query.username)
  return place
    .db(chatFriends)
    .filter((row) => row.ownerId === user.id)
    .filter((row) => query.type === undefined || row.type === Number(query.type))
    .map((row) => describeRow(place, user, row, cursors))
    .filter((row) => isWanted(row.remarkName))
    .sort((a, b) => b.createTime - a.createTime)
}

export function describeRow(place: ChatPlace, user: Person, row: ChatFriendRow, cursors: GroupCursor[] = []) {
  const described = row.type === 1 ? describeGroup(place, user, row, cursors) : describePrivate(place, user, row)
  // Nobody can open a deleted conversation to read it.
  return row.hidden ? { ...described, unreadCount: 0 } : described
}

function describePrivate({ db }: ChatPlace, user: Person, row: ChatFriendRow) {
  const peer = db(people).find(row.friendId)
  const [sent, received] = [isFrom(user.id, row.friendId), isFrom(row.friendId, user.id)]
  const messages = db(chatMessages).filter((message) => sent(message) || received(message))
  const last = messages[messages.length - 1]
  return {
    ...row,
    remarkName: peer?.name ?? '',
    profileUrl: peer?.profilePictureUrl ?? '',
    unreadCount: messages.filter((message) => received(message) && !message.isRead).length,
    content: last ? previewOf(last.content) : '',
    createTime: last?.createTime ?? row.createTime,
  }
}

function describeGroup(place: ChatPlace, user: Person, row: ChatFriendRow, cursors: GroupCursor[]) {
  const { db } = place
  const group = db(chatGroups).find(row.friendId)
  const member = memberOf(place, row.friendId, user.id)
  const messages = member ? groupMessages(place, member) : []
  const last = messages[0]
  const since = readDateTime(cursors.find((cursor) => String(cursor.id) === String(row.friendId))?.startTime)
  const isNew = ({ fromUserId, createTime }: GroupMessageRow) => fromUserId !== user.id && createTime >= (since ?? 0)
  return {
    ...row,
    groupId: row.friendId,
    remarkName: group?.groupName ?? '',
    profileUrl: group?.groupAvatarUrl ?? '',
    memberRole: member?.memberRole ?? chatRole.left,
    unreadCount: messages.filter(isNew).length,
    content: last ? previewOf(last.content) : '',
    lastGroupUserName: last ? db(people).find(last.fromUserId)?.name : undefined,
    createTime: last?.createTime ?? member?.createTime ?? row.createTime,
  }
}

function previewOf(message: string) {
  const { type, content } = openEnvelope(message)
  if (type === 'image') return '[图片]'
  return typeof content === 'string' ? content : '[卡片]'
}
