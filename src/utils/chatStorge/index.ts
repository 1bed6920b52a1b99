import { emitAppEvent } from '@/platform/events'
import { storage } from '@/platform/storage'
import { createChatStore } from './store'

export * from './message'
export { systemMessageText, systemOriginLabels } from './systemMessage'
export type { ChatStore } from './store'

/** This phone's chats. */
export const chatStore = createChatStore(storage)

export const {
  readChatStore,
  writeChatStore,
  batchChatStoreWrites,
  appendChatMessage,
  appendPrivateMessage,
  appendGroupMessage,
  appendSystemMessage,
  addGroupClearMarker,
  updateMessageByClientMsgId,
  markConversationRead,
  deleteChatMessage,
  clearConversation,
  readConversation,
  readGroupMessages,
  readConversationWindow,
  hasMessageId,
  findPendingMessage,
  countUnread,
  countAllUnread,
  summarizeConversation,
  systemConversationSummary,
} = chatStore

/** Tells the tab bars to count again; senders are those who change what is unread. */
export const refreshTabBarUnread = () => emitAppEvent('tab-bar-unread-refresh')
