import { getChatFriend, selectChatFriends, type ChatFriend } from '@/api/chatFriend'
import type { ApiResponse } from '@/api/request'
import { isGroupRow, rowsOf } from './chatSync/serverRows'
import { sameId, type Id } from './sameId'

/** My own row of a conversation, if there is one. */
export async function getChatRow(friendId: Id, isGroup: boolean): Promise<ApiResponse<ChatFriend | undefined>> {
  const isWanted = (row: ChatFriend) => isGroupRow({ ...row }) === isGroup
  const answer = await getChatFriend({ friendId })
  const known = [answer.data ?? []].flat()
  if (!known.length || known.some(isWanted)) return { ...answer, data: known.find(isWanted) }

  // A user and a group may have the same number, and the other one came. The catch-up's list has the deleted ones too.
  const all = await selectChatFriends({ page: 1, size: 999, selectType: 0, chatGroupMessageParam: [] })
  const rows = rowsOf<ChatFriend>(all.data)
  return { ...all, data: rows.find((row) => isWanted(row) && sameId(row.friendId, friendId)) }
}
