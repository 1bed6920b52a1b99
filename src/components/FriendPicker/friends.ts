import type { ChatFriend } from '@/api/chatFriend'
import { SYSTEM_CHAT_USER_ID, toIdString } from '@/utils/chatStorge'
import { isGroupConversation, isNeverShown } from '@/utils/chatSync/serverRows'
import type { Id } from '@/utils/sameId'

/** Somebody who can be asked into a group. */
export interface Friend {
  friendId: string
  remarkName: string
  profileUrl: string
}

/** Servers of different age name the same thing differently. */
type Row = Partial<ChatFriend> &
  Partial<Record<'friendUserId' | 'userId' | 'targetUserId', Id>> & { nickname?: string; name?: string }

const nobody = ['', SYSTEM_CHAT_USER_ID, 'system']

/** The people among the server's conversation rows. */
export const friendsOf = (rows: unknown): Friend[] =>
  (Array.isArray(rows) ? (rows as Row[]) : [])
    .filter((row) => !isGroupConversation({ ...row }) && !isNeverShown(row))
    .map((row) => ({
      friendId: toIdString(row.friendId || row.friendUserId || row.userId || row.targetUserId || row.id),
      remarkName: row.remarkName || row.nickname || row.name || '好友',
      profileUrl: row.profileUrl || '/static/images/headImg.png',
    }))
    .filter(({ friendId }) => !nobody.includes(friendId))

export function findFriends(friends: readonly Friend[], typed: string) {
  const wanted = typed.trim().toLowerCase()
  return friends.filter(({ remarkName }) => remarkName.toLowerCase().includes(wanted))
}
