import { storage } from '@/platform/storage'
import { myId } from '@/stores/user'
import { conversationKeyOf, type ConversationRow } from './conversationRows'

const storageKey = (userId: string) => `QVN_message_conversations_${userId}`

/** The list of the last visit: it is there at once, also without a network. */
export const keptConversations = (userId: string) => storage.get<ConversationRow[]>(storageKey(userId)) ?? []

export const keepConversations = (userId: string, rows: ConversationRow[]) => storage.set(storageKey(userId), rows)

/** What the list last said of one chat, by where its messages are kept. */
export function keptConversation(conversationKey: string) {
  const me = myId()
  return keptConversations(me).find((row) => conversationKeyOf(row, me) === conversationKey)
}
