import { storage } from '@/platform/storage'
import { myId } from '@/stores/user'
import type { ConversationRow } from './conversationRows'

const storageKey = (userId: string) => `QVN_message_conversations_${userId}`

/** The list of the last visit: it is there at once, also without a network. */
export const keptConversations = (userId: string) => storage.get<ConversationRow[]>(storageKey(userId)) ?? []

export const keepConversations = (userId: string, rows: ConversationRow[]) => storage.set(storageKey(userId), rows)

/** What the list last said of one chat, for a page whose own answer is still on its way. */
export const keptConversation = (id: string, isGroup: boolean) =>
  keptConversations(myId()).find(({ groupId, friendId }) => (isGroup ? groupId === id : !groupId && friendId === id))
