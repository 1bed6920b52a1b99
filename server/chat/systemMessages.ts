import type { SystemMessageRecord } from '../../src/api/systemMessageRecord'
import { systemMessageRecords } from './chats'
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

/** Keeps the notice as unread and tells the user's phones at once. */
export function notifyUser(
  { db, clock, push }: ChatPlace,
  userId: number,
  event: NoticeEvent,
  notice: Omit<SystemMessageRecord, 'id'>,
) {
  const row = db(systemMessageRecords).add({ ...notice, userId, isRead: false, createTime: clock.now() })
  push(userId, event, { ...row, fromUserProfilePictureUrl: row.fromUserAvatar })
  return row
}
