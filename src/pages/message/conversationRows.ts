import type { ChatFriend } from '@/api/chatFriend'
import { useUserStore } from '@/stores/user'
import { asHtml } from '@/utils/asHtml'
import {
  chatStore,
  groupConversationKey,
  messagePreviewText,
  normalizeChatMessage,
  privateConversationKey,
  summarizeConversation,
  SYSTEM_CHAT_USER_ID,
  systemConversationKey,
  toIdString,
} from '@/utils/chatStorge'
import { groupOf, isGroupConversation, isNeverShown, peerOf } from '@/utils/chatSync/serverRows'
import { dateTimeText } from '@/utils/dates'
import { readMoment } from '@/utils/serverTime'
import { isSwitchedOn } from '@/utils/isSwitchedOn'
import { htmlToPreviewText } from '@/utils/validate'

/** Servers of different age name the same thing differently. */
type ServerRow = Partial<ChatFriend> &
  Partial<
    Record<
      'nickName' | 'userName' | 'groupName' | 'avatar' | 'headUrl' | 'profilePictureUrl' | 'groupAvatarUrl',
      unknown
    >
  >

/** One conversation of the message tab. */
export interface ConversationRow extends Partial<ChatFriend> {
  /** Tells the group 12 from the user 12. */
  listRowKey: string
  friendId: string
  /** Empty for a private chat. */
  groupId: string
  remarkName: string
  profileUrl: string
}

/** What the tab shows of a row: the server says who is in the list, the messages on this phone say the rest. */
interface Conversation {
  row: ConversationRow
  isSystem: boolean
  isTop: boolean
  preview: string
  time: string
  /** The moment that `time` tells; 0 without one. */
  timestamp: number
  unreadCount: number
}

const firstText = (...values: unknown[]) => toIdString(values.find(Boolean))

export function normalizeConversationRow(row: ServerRow): ConversationRow {
  const fields = { ...row }
  const groupId = isGroupConversation(fields) ? groupOf(fields).trim() : ''
  const friendId = peerOf(fields)
  return {
    ...row,
    listRowKey: groupId ? `g-${groupId}` : `u-${friendId}`,
    groupId,
    friendId,
    remarkName: firstText(row.remarkName, row.nickName, row.userName, '聊天对象'),
    profileUrl: firstText(row.profileUrl, row.avatar, row.headUrl, '/static/images/logo/102x102.png'),
  }
}

/** Lays newer rows over the ones that are there, each in its first place. */
export function mergeConversationRows(current: readonly ConversationRow[], fresh: readonly ServerRow[]) {
  const rows = new Map(current.map((row) => [row.listRowKey, row]))
  for (const row of fresh) {
    if (isNeverShown(row)) continue
    const normal = normalizeConversationRow(row)
    rows.set(normal.listRowKey, { ...rows.get(normal.listRowKey), ...normal })
  }
  return [...rows.values()]
}

/** The rows of the conversations that lie on this phone, as far as their messages tell. */
export function rowsOfMessages(myId: string) {
  const groupPrefix = groupConversationKey(myId, '')
  const rows = Object.keys(chatStore.readChatStore()).flatMap((key) => {
    const [last] = chatStore.readConversationWindow(key, 1).messages
    if (!last) return []
    if (key.startsWith(groupPrefix)) return buildConversationRow({}, key.slice(groupPrefix.length), true)
    const peerId = last.fromUserId === myId ? last.toUserId : last.fromUserId
    // The system's row is always there, and others who signed in on this phone have chats of their own.
    if (key !== privateConversationKey(myId, peerId)) return []
    const theirs = chatStore.readConversation(key).filter(({ fromUserId }) => fromUserId === peerId)
    return buildConversationRow({ ...theirs.pop() }, peerId, false)
  })
  return rows.map(normalizeConversationRow)
}

export const systemRow: ConversationRow = {
  ...normalizeConversationRow({ friendId: SYSTEM_CHAT_USER_ID, remarkName: '系统消息' }),
  profileUrl: '/static/images/message/system.png',
}

export function conversationKeyOf({ friendId, groupId }: ConversationRow, myId: string) {
  if (groupId) return groupConversationKey(myId, groupId)
  return friendId === SYSTEM_CHAT_USER_ID ? systemConversationKey(myId) : privateConversationKey(myId, friendId)
}

function describe(row: ConversationRow, myId: string): Conversation {
  const key = conversationKeyOf(row, myId)
  const { lastMessage, latestContent, unreadCount } = summarizeConversation(key, myId)
  // The server still knows what was deleted here.
  const content = chatStore.isKnown(key)
    ? latestContent
    : messagePreviewText(normalizeChatMessage({ content: row.content ?? '' }))
  // My own messages have no name until the server sends them back.
  const unnamed = lastMessage?.fromUserId === myId ? useUserStore().getUserInfo()?.name : row.lastGroupUserName
  const speaker = row.groupId && (lastMessage?.fromUserName || unnamed)
  const timestamp = lastMessage?.timestamp ?? readMoment(row.createTime)?.getTime() ?? 0
  const isSystem = row.friendId === SYSTEM_CHAT_USER_ID
  return {
    row,
    isSystem,
    isTop: isSwitchedOn(row.isTop),
    preview: conversationPreviewText(isSystem ? content : asHtml(content), speaker),
    time: conversationTimeLabel(timestamp),
    timestamp,
    unreadCount,
  }
}

/** Pinned ones first, then the latest. */
export function listConversations(rows: readonly ConversationRow[], myId: string) {
  const system = describe(systemRow, myId)
  const all = rows.map((row) => describe(row, myId))
  if (myId && system.timestamp) all.push(system)
  return all.sort((a, b) => Number(b.isTop) - Number(a.isTop) || b.timestamp - a.timestamp)
}

export function conversationPreviewText(content: string, speaker = '') {
  const text = htmlToPreviewText(content.replace(/<(style|script)\b[^]*?<\/\1\s*>/gi, ''))
  if (!text) return '暂无消息'
  return speaker ? `${speaker}: ${text}` : text
}

/** "09:41" today, "12月3日" this year, "2025年12月3日" before. */
export function conversationTimeLabel(value: unknown, now = new Date()) {
  const date = readMoment(value)
  if (!date) return ''
  if (date.toDateString() === now.toDateString()) return dateTimeText(date).slice(11, 16)
  const day = `${date.getMonth() + 1}月${date.getDate()}日`
  return date.getFullYear() === now.getFullYear() ? day : `${date.getFullYear()}年${day}`
}

type SocketMessage = Record<string, unknown>

/** The row of a conversation that only a message has told of; `known` is what the server says about it. */
export function buildConversationRow(message: SocketMessage, id: string, isGroup: boolean, known: ServerRow = {}) {
  const row = isGroup
    ? {
        type: 1,
        groupId: id,
        friendId: id,
        remarkName: firstText(known.remarkName, known.groupName, message.groupName, '群聊'),
        profileUrl: firstText(known.profileUrl, known.groupAvatarUrl, known.avatar),
      }
    : {
        type: 0,
        friendId: id,
        remarkName: firstText(known.remarkName, known.nickName, known.userName, message.fromUserName),
        profileUrl: firstText(
          known.profileUrl,
          known.profilePictureUrl,
          known.avatar,
          message.fromUserProfilePictureUrl,
          '/static/images/headImg.png',
        ),
      }
  return { ...known, ...row }
}
