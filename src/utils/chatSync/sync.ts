import type { ChatFriendQuery, GroupCursor } from '@/api/chatFriend'
import type { ApiResponse } from '@/api/request'
import {
  formatChatDateTime,
  groupConversationKey,
  isHiddenChatRecord,
  privateConversationKey,
  systemConversationKey,
  toIdString,
  type ChatMessage,
  type ChatStore,
} from '../chatStorge'
import type { ChatStorage } from '../chatStorge/parts'
import { notificationKinds, type NotificationKind } from '../messageNotificationCount'
import { numericId } from '../numericId'
import { eachOf } from './eachOf'
import { createMissedState, type Moments } from './missed'
import {
  groupOf,
  isGroupRow,
  peerOf,
  readServerMessage,
  rowsOf,
  unreadCountOf,
  unreadNumberOf,
  type Row,
} from './serverRows'

export const CHAT_SYNC_PAGE_SIZE = 20
const conversationPageSize = 999
export const SYSTEM_SYNC_ORIGINS = [0, 1, 2, 3]
export const NOTIFICATION_SYNC_ORIGINS: Record<NotificationKind, number[]> = {
  likeCollect: [4],
  follow: [5],
  commentAt: [6],
}

/** Conversations asked at once: more would keep each other waiting until they time out. */
const conversationsAtOnce = 6
const firstRetry = 30_000
const lastRetry = 15 * 60_000
const day = 24 * 3600_000
/** How far back a first message may have been lost in a chat that holds none yet. */
const firstMessageTime = 10 * 60_000

export interface SyncResult {
  skipped: boolean
  reason?: 'not-login' | 'missing-user' | 'request-error'
  savedCount: number
  error?: unknown
}

type Call<Query> = (query: Query) => Promise<Pick<ApiResponse, 'data'>>
interface Page {
  page: number
  size: number
}

export interface ChatApi {
  selectChatFriends: Call<ChatFriendQuery>
  selectChatMessage: Call<Page & { fromUserId: string; receiveUserId: string }>
  updateReadChatMessage: Call<{ fromUserId: string; receiveUserId: string }>
  selectChatGroupMessage: Call<Page & { groupId: string | number; startTime?: string; endTime?: string }>
  getUnreadCountSystemMessageRecord: Call<{ messageOrigins: number[] }>
  selectSystemMessageRecord: Call<Page & { messageOrigins: number[] }>
  markAsReadSystemMessageRecord: Call<{ messageOrigins: number[] }>
}

export interface Surroundings {
  store: ChatStore
  storage: ChatStorage
  api: ChatApi
  getAccessToken(): string
  getMyId(): string
  setNotificationCount(kind: NotificationKind, count: number): void
  refreshTabBarUnread(): void
  started(): void
  done(result: SyncResult): void
  now(): number
  after(milliseconds: number, callback: () => void): () => void
}

/** The user signed out while the server was being asked: nobody wants the answer any more. */
class Stopped extends Error {}

interface Run {
  myId: string
  /** From when on each group's messages are missing, by group id; without a time everything is. */
  cursors: Moments
  isStopped: boolean
}

/**
 * Pulls what the phone missed after each connection. The server tells only what is unread there, so nothing may be
 * marked read on the server before the phone has it; `syncPrivateRead` and `syncSystemRead` see to that.
 */
export function createChatSync(around: Surroundings) {
  const { store, api, now } = around
  const missed = createMissedState(around.storage)
  let run: Run | undefined
  let connectedAgain = false
  let link: 'none' | 'down' | 'up' = 'none'
  let isBehind = false
  let retryTime = firstRetry
  let stopRetry = () => {}

  // Runs

  /** Called on every connection, before anything else arrives on it. */
  function startOfflineChatSync() {
    link = 'up'
    isBehind = true
    const myId = around.getMyId()
    if (run) {
      // The run may have passed the conversation that changed in the gap. What is missing since now is kept aside:
      // the next live message would hide it.
      connectedAgain = true
      missed.keepForNext(myId, groupCursors(myId))
    } else void syncOfflineChat()
  }

  async function syncOfflineChat(): Promise<SyncResult> {
    stopRetry()
    if (!around.getAccessToken()) return { skipped: true, reason: 'not-login', savedCount: 0 }
    const myId = around.getMyId()
    if (!myId) return { skipped: true, reason: 'missing-user', savedCount: 0 }

    const current: Run = { myId, cursors: missed.begin(myId, groupCursors(myId)), isStopped: false }
    run = current
    connectedAgain = false
    around.started()
    const result = await pullEverything(current)
    if (current.isStopped) return result
    run = undefined
    finish(current, result)
    return result
  }

  function finish({ myId }: Run, result: SyncResult) {
    if (result.error) console.error('同步离线聊天消息失败', result.error)
    else missed.complete(myId)
    around.done(result)
    if (!result.error) around.refreshTabBarUnread()

    if (connectedAgain) void syncOfflineChat()
    else if (!result.error) {
      isBehind = false
      retryTime = firstRetry
    } else {
      // The connection may hold for hours: without another try, nothing would ask again until it breaks.
      stopRetry = around.after(retryTime, () => void syncOfflineChat())
      retryTime = Math.min(retryTime * 2, lastRetry)
    }
  }

  /** One failing conversation keeps none of the others from being pulled. */
  async function pullEverything(current: Run): Promise<SyncResult> {
    let savedCount = 0
    const errors: unknown[] = []
    const attempt = async (work: () => Promise<number>) => {
      try {
        savedCount += await work()
      } catch (error) {
        if (!(error instanceof Stopped)) errors.push(error)
      }
    }

    await attempt(async () => {
      for (let page = 1; ; page++) {
        const rows = rowsOf(await ask(current, api.selectChatFriends, conversationQuery(current, page)))
        await eachOf(rows, conversationsAtOnce, (row) => attempt(() => syncConversationRow(current, row)))
        if (rows.length < conversationPageSize) return 0
      }
    })
    await attempt(() => pullSystemMessages(current))
    await Promise.all(notificationKinds.map((kind) => attempt(() => pullCount(current, kind))))

    if (!errors.length) return { skipped: false, savedCount }
    return { skipped: true, reason: 'request-error', savedCount: 0, error: errors[0] ?? new Error('同步失败') }
  }

  async function ask<Query>(current: Run, call: Call<Query>, query: Query) {
    if (current.isStopped) throw new Stopped()
    const { data } = await call(query)
    if (current.isStopped) throw new Stopped()
    return data
  }

  // Conversations

  /** The last message from others: my own ones carry this phone's clock. 0 when there is none. */
  function lastTimeFromOthers(messages: ChatMessage[], myId: string) {
    let at = messages.length - 1
    while (at >= 0 && messages[at]!.fromUserId === myId && !isHiddenChatRecord(messages[at]!)) at--
    return messages[at]?.timestamp ?? 0
  }

  function groupCursors(myId: string) {
    const prefix = groupConversationKey(myId, '')
    const cursors: Moments = {}
    for (const [key, messages] of Object.entries(store.readChatStore())) {
      const groupId = key.startsWith(prefix) ? key.slice(prefix.length) : ''
      if (groupId) cursors[groupId] = lastTimeFromOthers(messages, myId)
    }
    return cursors
  }

  /** A group that was emptied in the meantime starts at that moment. */
  const cursorOf = ({ myId, cursors }: Run, groupId: string) =>
    Math.max(cursors[groupId] ?? 0, store.clearedAt(groupConversationKey(myId, groupId)) ?? 0)

  function conversationQuery(current: Run, page: number): ChatFriendQuery {
    const chatGroupMessageParam = Object.keys(current.cursors).map((groupId): GroupCursor => {
      const startTime = formatChatDateTime(cursorOf(current, groupId))
      return { id: numericId(groupId), ...(startTime && { startTime }) }
    })
    return { page, size: conversationPageSize, selectType: 0, chatGroupMessageParam }
  }

  const syncConversationRow = (current: Run, row: Row) =>
    isGroupRow(row) ? pullGroupMessages(current, row) : pullPrivateMessages(current, row)

  interface Pages {
    ask(page: number): Promise<unknown>
    /** The server's number of unread rows: their pages are asked in any case. */
    unread: number
    /** Whether rows may still be missing behind a page that ends with this one. */
    goesOn(oldest: Row): boolean
    /** `rank` counts from the newest row. */
    store(row: Row, rank: number): boolean
  }

  /** Walks a list from its newest page on, storing each page in one go. Answers how many rows were stored. */
  async function pullPages({ ask, unread, goesOn, store: storeRow }: Pages) {
    let saved = 0
    for (let page = 1; ; page++) {
      const rows = rowsOf(await ask(page))
      const firstRank = (page - 1) * CHAT_SYNC_PAGE_SIZE
      saved += store.batchChatStoreWrites(() => rows.filter((row, at) => storeRow(row, firstRank + at)).length)
      const oldest = rows[CHAT_SYNC_PAGE_SIZE - 1]
      if (!oldest || (page * CHAT_SYNC_PAGE_SIZE >= unread && !goesOn(oldest))) return saved
    }
  }

  async function pullPrivateMessages(current: Run, row: Row) {
    const { myId } = current
    const peerId = peerOf(row)
    const unread = unreadCountOf(row)
    const markedRead = missed.markedReadSince(myId, peerId)
    if (!peerId || (!unread && markedRead === undefined)) return 0

    const key = privateConversationKey(myId, peerId)
    const query = { size: CHAT_SYNC_PAGE_SIZE, fromUserId: peerId, receiveUserId: myId }
    const isMissing = (message: Row) => readServerMessage(message, myId, now()).timestamp > (markedRead ?? Infinity)
    return pullPages({
      ask: (page) => ask(current, api.selectChatMessage, { ...query, page }),
      unread,
      // Messages that arrive meanwhile push unread ones to the next page.
      goesOn: (oldest) => isSaidUnread(oldest) || isMissing(oldest),
      store(row, rank) {
        const message = readServerMessage(row, myId, now())
        const isWanted = rank < pagesFor(unread) * CHAT_SYNC_PAGE_SIZE || isSaidUnread(row) || isMissing(row)
        return isWanted && storePulled(key, { ...message, isRead: message.isRead || message.toUserId !== myId }, myId)
      },
    })
  }

  async function pullGroupMessages(current: Run, row: Row) {
    const { myId } = current
    const groupId = groupOf(row)
    const unread = unreadCountOf(row)
    if (Number(row.memberRole) === 3 || !unread || !groupId) return 0

    const key = groupConversationKey(myId, groupId)
    const cursor = cursorOf(current, groupId)
    // A day ahead: a phone whose clock is slow must not cut off the newest messages.
    const window = cursor && { startTime: formatChatDateTime(cursor), endTime: formatChatDateTime(now() + day) }
    const query = { groupId: numericId(groupId), ...(window || {}), size: CHAT_SYNC_PAGE_SIZE }
    // The server's number counts other people's messages; the pages hold mine too, and new ones push old ones back.
    let fromOthers = 0
    const stored = () => store.readChatStore()[key]?.length ?? 0
    let expected = stored()
    const arrived = () => stored() - expected
    return pullPages({
      ask: (page) => ask(current, api.selectChatGroupMessage, { ...query, page }),
      unread,
      // A window is read to its end; without one a page more than the numbers ask for makes sure.
      goesOn: () => Boolean(cursor) || fromOthers < unread + arrived() + CHAT_SYNC_PAGE_SIZE,
      store(row) {
        const message = readServerMessage(row, myId, now())
        const isMine = message.fromUserId === myId
        if (!isMine) fromOthers++
        // Without a cursor the pages reach back behind what is new.
        const isRead = message.isRead || isMine || (!cursor && fromOthers > unread)
        const before = stored()
        const isStored = storePulled(key, { ...message, toUserId: isMine ? groupId : myId, isRead }, myId)
        expected += stored() - before
        return isStored
      },
    })
  }

  /** False for a row without a sender and for one that the user removed from this phone. */
  function storePulled(key: string, message: ReturnType<typeof readServerMessage>, myId: string) {
    const { messageId, clientMsgId, timestamp, fromUserId, toUserId, content } = message
    if (!fromUserId || store.wasRemoved(key, messageId, timestamp)) return false
    // A message of mine whose answer got lost stands here as failed.
    const sent =
      fromUserId === myId
        ? (store.findByClientMsgId(key, clientMsgId) ??
          store.findByMessageId(key, messageId) ??
          store.findPendingMessage(key, fromUserId, toUserId, content))
        : undefined
    if (sent?.clientMsgId) {
      store.updateMessageByClientMsgId(key, sent.clientMsgId, { messageId, timestamp, sendStatus: 'success' })
    } else store.appendChatMessage(key, message)
    return true
  }

  // System messages and counters

  async function pullSystemMessages(current: Run) {
    const { myId } = current
    const origins = { messageOrigins: SYSTEM_SYNC_ORIGINS }
    const unread = unreadNumberOf(await ask(current, api.getUnreadCountSystemMessageRecord, origins))
    const markedRead = missed.markedReadSince(myId, systemPeer)
    if (!unread && markedRead === undefined) return 0

    const key = systemConversationKey(myId)
    const timeOf = (row: Row) => readServerMessage(row, myId, now()).timestamp
    const isMissing = (row: Row) => timeOf(row) > (markedRead ?? Infinity)
    return pullPages({
      ask: (page) => ask(current, api.selectSystemMessageRecord, { ...origins, page, size: CHAT_SYNC_PAGE_SIZE }),
      unread,
      goesOn: isMissing,
      store(row, rank) {
        const isWanted = rank < pagesFor(unread) * CHAT_SYNC_PAGE_SIZE || isMissing(row)
        if (!isWanted || store.wasRemoved(key, readServerMessage(row, myId, now()).messageId, timeOf(row))) return false
        return Boolean(store.appendSystemMessage(myId, row, { isRead: rank >= unread }))
      },
    })
  }

  async function pullCount(current: Run, kind: NotificationKind) {
    const messageOrigins = NOTIFICATION_SYNC_ORIGINS[kind]
    const unread = unreadNumberOf(await ask(current, api.getUnreadCountSystemMessageRecord, { messageOrigins }))
    // The server's number holds all of them, also those that the counter knows already.
    if (unread) around.setNotificationCount(kind, unread)
    return 0
  }

  // Marking read on the server

  /**
   * False when it has to wait: the server would forget what it still has to tell. A line can be dead long before the
   * phone notices, so the next run looks once more for what came after the last message that the phone has now.
   */
  async function markReadOnServer(peerId: string, key: string, call: () => Promise<unknown>) {
    if (link === 'down' || isBehind) return false
    const myId = around.getMyId()
    const lastTime = lastTimeFromOthers(store.readChatStore()[key] ?? [], myId)
    missed.noteMarkedRead(myId, peerId, lastTime || now() - firstMessageTime)
    await call()
    return true
  }

  /** Tells the server that the user has read this peer's messages. */
  function syncPrivateRead(peer: unknown) {
    const [fromUserId, receiveUserId] = [toIdString(peer), around.getMyId()]
    const key = privateConversationKey(receiveUserId, fromUserId)
    return markReadOnServer(fromUserId, key, () => api.updateReadChatMessage({ fromUserId, receiveUserId }))
  }

  const syncSystemRead = () =>
    markReadOnServer(systemPeer, systemConversationKey(around.getMyId()), () =>
      api.markAsReadSystemMessageRecord({ messageOrigins: SYSTEM_SYNC_ORIGINS }),
    )

  return {
    startOfflineChatSync,
    syncOfflineChat,
    isChatSyncRunning: () => Boolean(run),
    syncPrivateRead,
    syncSystemRead,
    /** A connection exists but is down: from now on the phone may miss something. */
    connectionLost: () => void (link = 'down'),
    /** The user signs out: late answers are dropped, the next connection starts its own run. */
    stop() {
      if (run) run.isStopped = true
      run = undefined
      connectedAgain = false
      link = 'none'
      isBehind = false
      retryTime = firstRetry
      stopRetry()
    },
  }
}

const systemPeer = 'system'

const pagesFor = (rows: number) => Math.ceil(rows / CHAT_SYNC_PAGE_SIZE)

/** Only an explicit "unread" counts: some servers leave the field out. */
const isSaidUnread = ({ isRead }: Row) => isRead === false || isRead === 0 || isRead === '0'

export type ChatSync = ReturnType<typeof createChatSync>
