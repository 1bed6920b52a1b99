import type { SystemMessageRecord } from '../../src/api/systemMessageRecord'
import { systemMessageRecords, type SystemMessageRow } from './chats'
import type { Person } from '../world/people'
import type { ChatPlace } from './rules'

/** The user's notices of these origins, newest first. */
export const systemMessages = ({ db }: ChatPlace, user: Person, origins: unknown) =>
  db(systemMessageRecords)
    .filter(
      (row) => row.userId === user.id && Array.isArray(origins) && origins.map(Number).includes(row.messageOrigin),
    )
    .reverse()

export function markSystemRead(place: ChatPlace, user: Person, origins: unknown) {
  for (const row of systemMessages(place, user, origins)) row.isRead = true
}

type NoticeEvent =
  | 'system_message'
  | 'system_notice'
  | 'system_message_like_collect'
  | 'system_message_attention'
  | 'system_message_comment'

/** What can be taken back and done again, as often as somebody likes. Only the first time is news. */
const toldOnce: NoticeEvent[] = ['system_message_like_collect', 'system_message_attention']

type Notice = Omit<SystemMessageRecord, 'id'> & Pick<SystemMessageRow, 'rootWriter'>

const isSame = (one: Notice, other: Notice) =>
  (['messageOrigin', 'fromUserId', 'articleId', 'content'] as const).every((field) => one[field] === other[field])

/** Keeps the notice as unread and tells the user's phones at once. */
export function notifyUser({ db, clock, push }: ChatPlace, userId: number, event: NoticeEvent, notice: Notice) {
  const records = db(systemMessageRecords)
  const known = toldOnce.includes(event) && records.all().find((row) => row.userId === userId && isSame(row, notice))
  if (known) return known
  const row = records.add({ ...notice, userId, isRead: false, createTime: clock.now() })
  push(userId, event, { ...row, fromUserProfilePictureUrl: row.fromUserAvatar })
  return row
}
