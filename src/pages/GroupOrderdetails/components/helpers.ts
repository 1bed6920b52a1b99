import type { ChatFriend } from '@/api/chatFriend'
import { isGroupConversation } from '@/utils/chatSync/serverRows'

/** Servers of different age name the same thing differently. */
type Row = ChatFriend & { friendUserId?: unknown; userId?: unknown; targetUserId?: unknown; name?: string }

/** A friend who can be asked for help; nothing for a group chat. */
export function helperOf(row: Row) {
  if (isGroupConversation({ ...row })) return undefined
  const ids = [row.friendId, row.friendUserId, row.userId, row.targetUserId, row.id]
  return {
    id: String(ids.find((id) => id !== undefined && id !== null && id !== '') ?? ''),
    name: row.remarkName || row.name || '好友',
    picture: row.profileUrl || '/static/images/headImg.png',
  }
}
