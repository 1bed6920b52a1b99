import { parseJson } from '@/platform/http'
import { encodeMessageContent, isRecord, messageTimestamp, toIdString, type MessageInput } from '../chatStorge'

export type Row = Record<string, unknown>

const isPresent = (value: unknown) => value !== undefined && value !== null
const isSet = (value: unknown) => isPresent(value) && value !== ''

/** Servers of different age name the same thing differently: the first field that is set counts. */
const firstId = (row: Row, ...fields: string[]) => toIdString(fields.map((field) => row[field]).find(isSet))
const firstPresent = (row: Row, ...fields: string[]) => fields.map((field) => row[field]).find(isPresent)

/** A row of the server's message lists as the chat store takes it; `toUserId` is the addressee when the row has none. */
export function readServerMessage(row: Row, toUserId: string, now: number) {
  const contentType = firstPresent(row, 'contentType', 'messageType', 'msgType', 'type')
  const content = firstPresent(
    row,
    'chatGroupMessage',
    'chatMessage',
    'content',
    'messageContent',
    'contentText',
    'text',
  )
  return {
    messageId: firstId(row, 'messageId', 'chatGroupMessageId', 'chatMessageId', 'id'),
    clientMsgId: toIdString(row.clientMsgId),
    fromUserId: firstId(row, 'fromUserId', 'sendUserId', 'senderId', 'userId', 'createUserId'),
    toUserId: firstId(row, 'toUserId', 'receiveUserId', 'belongUserId', 'receiverId', 'targetUserId') || toUserId,
    fromUserName: row.fromUserName,
    fromUserProfilePictureUrl: row.fromUserProfilePictureUrl,
    content: normalizeServerContent(content, typeof contentType === 'string' ? contentType : ''),
    timestamp: messageTimestamp(
      { timestamp: firstPresent(row, 'createTime', 'chatDate', 'timestamp', 'createdAt', 'sendTime', 'updateTime') },
      now,
    ),
    isRead: Number(row.isRead) === 1,
    sendStatus: 'success',
  } satisfies MessageInput
}

/** Old rows hold the bare text and a number for its type. */
function normalizeServerContent(content: unknown, contentType: string) {
  const type = ['', '0', '1'].includes(contentType) ? 'text' : contentType
  if (isRecord(content)) return encodeMessageContent(toIdString(content.type) || type, content.content ?? '')
  const text = toIdString(content)
  const parsed = parseJson(text)
  return typeof parsed === 'object' && parsed !== null ? text : encodeMessageContent(type, text)
}

export const isGroupRow = (row: Row) => toIdString(row.type ?? row.chatType ?? row.friendType) === '1'

/** The same for lists of conversations, where some servers tell it without a type. */
export const isGroupConversation = (row: Row) =>
  isGroupRow(row) ||
  row.isGroup === true ||
  row.isGroup === 1 ||
  ['1', 'GROUP', 'group'].includes(toIdString(row.conversationType)) ||
  Boolean(row.groupId || row.chatGroupId || row.grouponId || row.toGroupId)

/** Neither a person nor a group. */
export const isNeverShown = (row: Row) => toIdString(row.type) === '2'

export const peerOf = (row: Row) => firstId(row, 'friendId', 'friendUserId', 'userId', 'targetUserId', 'id')
export const groupOf = (row: Row) =>
  firstId(row, 'groupId', 'chatGroupId', 'grouponId', 'toGroupId', 'conversationId', 'friendId', 'id')

const countIn = (value: unknown) =>
  (typeof value === 'number' || (typeof value === 'string' && value.trim())) && !Number.isNaN(Number(value))
    ? Math.max(Number(value), 0)
    : undefined

/** Undefined where the server says nothing of it, which is not 0. */
export const unreadCountOf = (row: Row) => countIn(firstPresent(row, 'unreadCount', 'noReadCount', 'unReadCount'))

/** The rows of a list answer, bare or wrapped. */
export function rowsOf<Kind = Row>(data: unknown): Kind[] {
  const lists = isRecord(data) ? [data.records, data.list, data.rows] : [data]
  return (lists.find(Array.isArray) ?? []).filter(isRecord) as Kind[]
}

/** An unread number, bare or wrapped; undefined for an answer without one. */
export const unreadNumberOf = (data: unknown) => (isRecord(data) ? unreadCountOf(data) : countIn(data))
