import { selectChatFriends } from '@/api/chatFriend'
import { selectChatGroupMessage } from '@/api/chatGroupMessage'
import { selectChatMessage, updateReadChatMessage } from '@/api/chatMessage'
import {
  getUnreadCountSystemMessageRecord,
  markAsReadSystemMessageRecord,
  selectSystemMessageRecord,
} from '@/api/systemMessageRecord'
import { emitAppEvent } from '@/platform/events'
import { storage } from '@/platform/storage'
import { getAccessToken } from '@/stores/session'
import { myId } from '@/stores/user'
import { chatStore, refreshTabBarUnread } from '../chatStorge'
import { getNotificationCounts, setNotificationCount } from '../messageNotificationCount'
import { later } from '../later'
import { updateNoDisturbCache } from '../socket/noDisturb'
import { createChatSync } from './sync'

export const chatSync = createChatSync({
  store: chatStore,
  storage,
  api: {
    selectChatFriends,
    selectChatMessage,
    updateReadChatMessage,
    selectChatGroupMessage,
    getUnreadCountSystemMessageRecord,
    selectSystemMessageRecord,
    markAsReadSystemMessageRecord,
  },
  getAccessToken,
  myId,
  getNotificationCounts,
  setNotificationCount,
  updateNoDisturbCache,
  refreshTabBarUnread,
  started: () => emitAppEvent('chat-offline-sync-start'),
  done: (result) => emitAppEvent('chat-offline-sync-done', result),
  now: Date.now,
  after: later,
})

export const {
  startOfflineChatSync,
  syncOfflineChat,
  isChatSyncRunning,
  syncPrivateRead,
  syncSystemRead,
  syncNoticesRead,
} = chatSync
