import {
  encodeMessageContent,
  groupConversationKey,
  privateConversationKey,
  type ChatMessage,
} from '@/utils/chatStorge'
import { createChatStore } from '@/utils/chatStorge/store'
import { createChatSync } from '@/utils/chatSync/sync'
import { createNotificationCounts } from '@/utils/messageNotificationCount'
import { createSocketClient } from '@/utils/socket/client'
import type { SimulatedBackend } from './backend'
import type { Chance } from '../simulation/chance'
import { createSimulatedConnection } from './link'
import type { Timeline } from '../simulation/timeline'

interface Deps {
  timeline: Timeline
  chance: Chance
  backend: SimulatedBackend
  userId: number
  /** How far this phone's clock is ahead. */
  clockError: number
}

/** Few enough that the older ones go within one schedule. */
export const keptNotices = 4

/** What reached the disk survives a restart; values are written whole after each turn, as on a real phone. */
function createDisk() {
  const texts = new Map<string, string>()
  return function open() {
    const values = new Map<string, unknown>()
    const changed = new Set<string>()
    return {
      has: (key: string) => values.has(key) || texts.has(key),
      get<T>(key: string): T | undefined {
        if (!values.has(key) && texts.has(key)) values.set(key, JSON.parse(texts.get(key)!))
        return values.get(key) as T | undefined
      },
      set(key: string, value: unknown) {
        values.set(key, value)
        changed.add(key)
      },
      flush() {
        for (const key of changed) texts.set(key, JSON.stringify(values.get(key)))
        changed.clear()
      },
    }
  }
}

/** A phone that runs the app's own store, socket and catch-up. */
export function createPhone({ timeline, chance, backend, userId: mainUserId, clockError }: Deps) {
  const openDisk = createDisk()
  /** Messages that the user removed here, by conversation; they must stay away. */
  const removed = new Set<string>()
  /** The same for messages whose answer had not come yet: they may have reached the others. */
  const removedUnsent: string[] = []
  const clearedAt = new Map<string, number>()
  /** Conversations that the user has looked into. */
  const opened = new Set<string>()
  /** How often each text was sent in a conversation: more bubbles than that would be doubled ones. */
  const sends = new Map<string, number>()
  let openSends = 0
  let userId = mainUserId
  let isTokenGood = true
  let isOnline = true
  let app = start()

  function start() {
    let isRunning = true
    const disk = openDisk()
    let air: ReturnType<typeof createSimulatedConnection> | undefined
    const now = () => timeline.now() + clockError
    const after = (milliseconds: number, run: () => void) => timeline.after(milliseconds, () => isRunning && run())
    const myId = () => (userId ? String(userId) : '')
    const getAccessToken = () => (userId ? 'token' : '')
    const store = createChatStore(disk, { now, partSize: 7, keptNotices })
    const counts = createNotificationCounts({ storage: disk, myId, changed: () => {} })
    const sync = createChatSync({
      store,
      storage: disk,
      api: backend.createApi(() => userId),
      getAccessToken,
      myId,
      getNotificationCounts: counts.getNotificationCounts,
      setNotificationCount: counts.setNotificationCount,
      updateNoDisturbCache: () => {},
      refreshTabBarUnread: () => {},
      started: () => {},
      done: () => {},
      now,
      after,
    })
    const client = createSocketClient({
      store,
      sync,
      getAccessToken,
      myId,
      async openConnection() {
        air = createSimulatedConnection({
          timeline,
          chance,
          backend,
          getUserId: () => userId,
          isTokenGood: () => isTokenGood,
          isOnline: () => isOnline,
        })
        return air.connection
      },
      readNoDisturbCache: () => ({ privateIds: [], groupIds: [] }),
      increaseNotificationCount: counts.increaseNotificationCount,
      refreshTabBarUnread: () => {},
      notify: () => {},
      isForSeller: () => false,
      openedAt: () => 0,
      htmlToPreviewText: (html) => html,
      now,
      after,
    })
    client.connectSocket()
    return {
      store,
      sync,
      client,
      flush: () => isRunning && disk.flush(),
      drop: () => air?.drop(),
      hangUp: () => air?.hangUp(),
      kill() {
        isRunning = false
        air?.connection.disconnect()
      },
    }
  }

  function track(sending: Promise<unknown>) {
    const sender = app
    openSends++
    const settled = () => void (app === sender && openSends--)
    sending.then(settled, settled)
  }

  function noteSend(key: string, text: string) {
    const name = `${key} ${userId} ${encodeMessageContent('text', text)}`
    sends.set(name, (sends.get(name) ?? 0) + 1)
  }

  const noteRemoved = (key: string, messages: ChatMessage[]) => {
    for (const { messageId, content } of messages) {
      if (messageId) removed.add(`${key} ${messageId}`)
      else removedUnsent.push(`${key} ${content}`)
    }
  }

  return {
    userId: mainUserId,
    removed,
    removedUnsent,
    sends,
    clearedAt,
    opened,
    get app() {
      return app
    },
    openSends: () => openSends,
    flush: () => app.flush(),

    sendPrivate(text: string, peerId: number) {
      noteSend(privateConversationKey(userId, peerId), text)
      track(app.client.sendPrivateMessage(text, peerId))
    },
    sendGroup(text: string, groupId: number) {
      noteSend(groupConversationKey(userId, groupId), text)
      track(app.client.sendGroupMessage(text, groupId))
    },
    drop: () => app.drop(),
    hangUp: () => app.hangUp(),
    setOnline: (online: boolean) => void (isOnline = online),

    /** The token ends; the app's next request renews it and tells the socket. */
    expireToken() {
      isTokenGood = false
      app.drop()
    },
    foreground() {
      isTokenGood = true
      app.client.wakeSocket()
    },
    restart() {
      app.kill()
      openSends = 0
      app = start()
    },
    signInAs(nextUserId: number) {
      app.client.disconnectSocket()
      userId = nextUserId
      app.client.connectSocket()
    },

    openPrivateChat(peerId: number) {
      const key = privateConversationKey(userId, peerId)
      opened.add(key)
      app.store.markConversationRead(key, userId)
      app.sync.syncPrivateRead(peerId).catch(() => undefined)
    },
    openSystemChat: () => void app.sync.syncSystemRead().catch(() => undefined),
    clearPrivate(peerId: number) {
      const key = privateConversationKey(userId, peerId)
      noteRemoved(key, app.store.readConversation(key))
      app.store.clearConversation(key, userId)
      clearedAt.set(key, timeline.now())
    },
    clearGroup(groupId: number) {
      const key = groupConversationKey(userId, groupId)
      noteRemoved(key, app.store.readConversation(key))
      app.store.clearConversation(key, userId)
      app.store.addGroupClearMarker(userId, groupId)
      clearedAt.set(key, timeline.now())
    },
    deleteOne(key: string) {
      const message = chance.pick(app.store.readConversationWindow(key, 5).messages)
      if (!message) return
      noteRemoved(key, [message])
      app.store.deleteChatMessage(key, message.localId)
    },
  }
}

export type SimulatedPhone = ReturnType<typeof createPhone>
