import { myId } from '@/stores/user'
import { countAllUnread } from './chatStorge'
import { getNotificationCounts, notificationKinds } from './messageNotificationCount'

/** Everything the message tab's badge counts: unread messages of all chats, likes, followers and comments. */
export function getUnreadTotal() {
  const me = myId()
  const counts = getNotificationCounts()
  const messages = me ? countAllUnread(me) : 0
  return notificationKinds.reduce((total, kind) => total + counts[kind], messages)
}

/** What a badge shows; empty for none. */
export const unreadLabel = (count: number) => (count > 99 ? '99+' : count > 0 ? String(count) : '')
