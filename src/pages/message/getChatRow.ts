import { getChatFriend, type ChatFriend } from '@/api/chatFriend'
import type { ApiResponse } from '@/api/request'
import { isGroupRow } from '@/utils/chatSync/serverRows'
import type { Id } from '@/utils/sameId'

/** My own row of a conversation, if there is one: a user and a group may have the same number, and either may come. */
export async function getChatRow(friendId: Id, isGroup: boolean): Promise<ApiResponse<ChatFriend | undefined>> {
  const answer = await getChatFriend({ friendId })
  return { ...answer, data: [answer.data].flat().find((row) => isGroupRow({ ...row }) === isGroup) }
}
