import { parseJson } from '@/platform/http'
import { dateTimeText, readDate } from '../dates'
import { readMoment } from '../serverTime'

/** The peer of every user's system conversation. */
export const SYSTEM_CHAT_USER_ID = '__qvn_system__'

type SendStatus = 'sending' | 'success' | 'failed' | 'hidden'

/** One stored message. Stored records never change in place: a change puts a new record where the old one stood. */
export interface ChatMessage {
  readonly localId: string
  /** The server's id; empty while it is not known. */
  readonly messageId: string
  /** The id that the sending phone gave the message. */
  readonly clientMsgId: string
  readonly fromUserId: string
  readonly toUserId: string
  /** Type and content as one JSON text, the form in which messages travel. */
  readonly content: string
  readonly contentType: string
  /** A text, or a card's record. Comes from other people's phones: expect any shape. */
  readonly contentText: unknown
  readonly timestamp: number
  readonly isRead: boolean
  readonly sendStatus: SendStatus
  readonly fromUserName: string
  readonly fromUserProfilePictureUrl: string
  /** The code of a system message. */
  readonly title: string
  readonly extraData: Readonly<Record<string, unknown>>
}

/** What becomes a message: any of its fields, or a server's row with its own names for the time. */
export type MessageInput = Partial<Record<keyof ChatMessage | (typeof timeFields)[number], unknown>>

const timeFields = ['createTime', 'chatDate', 'timestamp', 'sendTime', 'updateTime'] as const

export const toIdString = (value: unknown) => (value === undefined || value === null ? '' : String(value))

export const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

export const privateConversationKey = (a: unknown, b: unknown) =>
  `private_${[toIdString(a), toIdString(b)].filter(Boolean).sort().join('_')}`
export const systemConversationKey = (myId: unknown) => `system_${toIdString(myId)}`
export const groupConversationKey = (myId: unknown, groupId: unknown) =>
  `group_${toIdString(myId)}_${toIdString(groupId)}`

export const encodeMessageContent = (type = 'text', content: unknown = '') => JSON.stringify({ type, content })

export function parseMessageContent(content: unknown): { type: string; content: unknown } {
  if (typeof content !== 'string' || !content.trim()) return { type: 'text', content: '' }
  const parsed = parseJson(content)
  if (typeof parsed !== 'object' || parsed === null) return { type: 'text', content }
  const envelope = parsed as { type?: unknown; content?: unknown }
  return {
    type: typeof envelope.type === 'string' && envelope.type ? envelope.type : 'text',
    content: envelope.content || '',
  }
}

/** The moment of a record in milliseconds: a number, a numeric text or a server's time text; `now` when unreadable. */
export function messageTimestamp(record: MessageInput, now = Date.now()) {
  const value = timeFields.map((field) => record[field]).find((one) => one !== undefined && one !== null)
  return readMoment(value)?.getTime() ?? now
}

let lastLocalId = 0

export function normalizeChatMessage(record: MessageInput, now = Date.now()): ChatMessage {
  const content =
    typeof record.content === 'string'
      ? record.content
      : encodeMessageContent(toIdString(record.contentType) || 'text', record.contentText ?? '')
  const parsed = parseMessageContent(content)
  return {
    localId: toIdString(record.localId) || `local_${now}_${++lastLocalId}`,
    messageId: toIdString(record.messageId),
    clientMsgId: toIdString(record.clientMsgId),
    fromUserId: toIdString(record.fromUserId),
    toUserId: toIdString(record.toUserId),
    content,
    contentType: parsed.type,
    contentText: parsed.content,
    timestamp: messageTimestamp(record, now),
    isRead: Boolean(record.isRead),
    sendStatus: (record.sendStatus as SendStatus) || 'success',
    fromUserName: toIdString(record.fromUserName),
    fromUserProfilePictureUrl: toIdString(record.fromUserProfilePictureUrl),
    title: toIdString(record.title),
    extraData: readExtraData(record.extraData),
  }
}

/** Some senders wrap the record in a JSON text. */
export function readExtraData(value: unknown): Record<string, unknown> {
  const record = typeof value === 'string' ? parseJson(value) : value
  return isRecord(record) ? record : {}
}

export const isHiddenChatRecord = ({ contentType, sendStatus, extraData }: ChatMessage) =>
  contentType === 'clearMarker' ||
  sendStatus === 'hidden' ||
  extraData.hidden === true ||
  extraData.clearMarker === true

/** A map, because senders choose the kind: an object would know "constructor" as well. */
const cardPreviews = new Map([
  ['groupShare', '[拼团助力分享]'],
  ['image', '[图片]'],
  ['transfer', '[转单请求]'],
  ['shopTransfer', '[转单请求]'],
])

export function messagePreviewText(message: ChatMessage | undefined): string {
  if (!message || isHiddenChatRecord(message)) return ''
  const { contentType, contentText } = message
  const text = typeof contentText === 'string' ? contentText : ''
  return cardPreviews.get(contentType) ?? (text || (contentType === 'system' ? '[系统消息]' : ''))
}

/** "2026-12-23 09:41:05" in local time; empty without a time. */
export function formatChatDateTime(milliseconds: number) {
  const date = milliseconds ? readDate(milliseconds) : undefined
  return date ? dateTimeText(date) : ''
}
