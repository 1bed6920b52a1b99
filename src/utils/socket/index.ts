import { watch } from 'vue'
import { quietly } from '@/api/quietly'
import { appShown } from '@/platform/app'
import { onAppEvent } from '@/platform/events'
import { notify } from '@/platform/notifications'
import { getAccessToken } from '@/stores/session'
import { setSocketTeardownHook } from '@/stores/user'
import { myId } from '@/stores/user'
import { chatStore, refreshTabBarUnread } from '../chatStorge'
import { chatSync } from '../chatSync'
import { later } from '../later'
import { increaseNotificationCount } from '../messageNotificationCount'
import { isForSeller } from '../systemMessageRoutes'
import { htmlToPreviewText } from '../validate'
import { createSocketClient } from './client'
import { openConnection } from './connection'
import { readNoDisturbCache } from './noDisturb'

export { readNoDisturbCache, updateNoDisturbCache } from './noDisturb'

const startedAt = Date.now()
let openedAt = startedAt

const client = createSocketClient({
  store: chatStore,
  sync: chatSync,
  getAccessToken,
  myId,
  openConnection,
  readNoDisturbCache,
  increaseNotificationCount,
  refreshTabBarUnread,
  notify: (notification) => void notify(notification).catch((error: unknown) => console.warn('通知发送失败', error)),
  isForSeller,
  // A look at the app on a dead line has shown nothing: in a pocket all of it is news.
  openedAt: () => (appShown.value ? openedAt : startedAt),
  htmlToPreviewText,
  now: Date.now,
  after: later,
})

export const {
  connectSocket,
  disconnectSocket,
  onSocketEvent,
  sendPrivateMessage,
  sendGroupMessage,
  createChatGroup,
  setActiveChat,
  clearActiveChat,
} = client

setSocketTeardownHook(disconnectSocket)
onAppEvent('login', client.wakeSocket)
onAppEvent('server-reached', client.wakeSocket)
// The numbers of notices go by what the server still shows.
onAppEvent('block-changed', () => void quietly(chatSync.syncOfflineChat))
watch(appShown, (shown) => {
  if (!shown) return
  openedAt = Date.now()
  client.wakeSocket()
})
