import { isQuiet } from '@/api/quietly'
import { isOutage } from '@/api/reasonText'
import { timeLimit } from '@/api/timeLimit'
import { privateConversationKey, systemConversationKey, toIdString } from '../chatStorge'
import { lastTimeFromOthers } from '../chatStorge/order'
import { notificationKinds, type NotificationKind } from '../messageNotificationCount'
import { eachOf } from '../eachOf'
import { createMissedState } from './missed'
import {
  conversationPageSize,
  createPulls,
  NOTIFICATION_SYNC_ORIGINS,
  Stopped,
  SYSTEM_SYNC_ORIGINS,
  systemPeer,
  type MissedMessage,
  type Run,
} from './pull'
import { groupOf, isGroupRow, peerOf, type Row } from './serverRows'
import type { Deps, SyncResult } from './deps'

/** Conversations asked at once: more would keep each other waiting until they time out. */
const conversationsAtOnce = 6
const firstRetry = 30_000
const lastRetry = 15 * 60_000
/** How far back a first message may have been lost in a chat that holds none yet. */
const firstMessageTime = 10 * 60_000

/**
 * Pulls what the phone missed after each connection. The server tells only what is unread there, so nothing may be
 * marked read on the server before the phone has it; `syncPrivateRead` and `syncSystemRead` see to that.
 */
export function createChatSync(deps: Deps) {
  const { store, api, now } = deps
  const missed = createMissedState(deps.storage)
  const pulls = createPulls(deps, missed)
  let run: { current: Run; result: Promise<SyncResult> } | undefined
  let connectedAgain = false
  let link: 'none' | 'down' | 'up' = 'none'
  /** Something may be missing, and nobody knows where. */
  let isBehind = false
  /** Whose messages the server refused to tell. */
  let refusedPeers: string[] = []
  /** The user has heard it once: in a tunnel, each connection that lasts a moment begins another run that fails. */
  let hasFailed = false
  /** What the first run finds came while the app was closed, not while the line was gone. */
  let isFirstRun = true
  let tellMissed = (_missed: MissedMessage[]) => {}
  let retryTime = firstRetry
  let stopRetry = () => {}

  /** Called on every connection, before anything else arrives on it. `tell` hears what came since the one before. */
  function startOfflineChatSync(tell = tellMissed) {
    tellMissed = tell
    link = 'up'
    isBehind = true
    const myId = deps.myId()
    if (run) {
      // The run may have passed the conversation that changed in the gap. What is missing since now is kept aside:
      // the next live message would hide it.
      connectedAgain = true
      missed.keepForNext(myId, pulls.groupCursors(myId))
    } else void syncOfflineChat()
  }

  /** Never two at a time: who asks during a run gets its result. */
  async function syncOfflineChat(): Promise<SyncResult> {
    if (run) return run.result
    stopRetry()
    if (!deps.getAccessToken()) return { skipped: true, reason: 'not-login', savedCount: 0 }
    const myId = deps.myId()
    if (!myId) return { skipped: true, reason: 'missing-user', savedCount: 0 }

    const cursors = missed.begin(myId, pulls.groupCursors(myId))
    const refused = { groups: [], peers: [] }
    const unreadUntil = pulls.unreadUntil(myId)
    const known = { chats: 0, notices: now() }
    const state = { isStopped: false, isQuiet: hasFailed || isQuiet(), isCut: false }
    const current: Run = { myId, cursors, unreadUntil, known, refused, found: [], ...state }
    connectedAgain = false
    run = { current, result: pullEverything(current) }
    deps.started()
    const result = await run.result
    if (current.isStopped) return result
    run = undefined
    finish(current, result)
    return result
  }

  function finish({ myId, refused, found, isCut, known }: Run, result: SyncResult) {
    // Where neither a gap nor a failure has kept anything back, as after a block, only old things come to light.
    const isNews = !isFirstRun && (isBehind || hasFailed)
    isFirstRun = false
    hasFailed = Boolean(result.error)
    if (result.error) {
      console.error('同步离线聊天消息失败', result.error)
      // The connection may hold for hours: without another try, nothing would ask again until it breaks.
      stopRetry = deps.after(retryTime, () => void syncOfflineChat())
      retryTime = Math.min(retryTime * 2, lastRetry)
    } else retryTime = firstRetry
    if (!isCut) {
      const counts: Record<string, number> = deps.getNotificationCounts()
      missed.complete(myId, refused, known, (key) => Boolean(counts[key] ?? store.countUnread(key, myId)))
      refusedPeers = refused.peers
      // Open chats mark themselves read as soon as they hear of the end.
      isBehind = connectedAgain
    }
    deps.done(result)
    if (isNews) tellMissed(found.filter(({ key }) => store.countUnread(key, myId)))
    if (!result.error) deps.refreshTabBarUnread()
    if (connectedAgain) void syncOfflineChat()
  }

  /** One failing conversation keeps none of the others from being pulled. */
  async function pullEverything(current: Run): Promise<SyncResult> {
    let savedCount = 0
    const errors: unknown[] = []
    const attempt = async (work: () => Promise<number>, noteRefusal?: () => unknown) => {
      try {
        const saved = await work()
        savedCount += saved
      } catch (error) {
        if (error instanceof Stopped) return
        errors.push(error)
        current.isQuiet = true
        if (noteRefusal && !isOutage(error)) noteRefusal()
        else current.isCut = true
      }
    }
    const { groups, peers } = current.refused
    async function pullConversation(row: Row) {
      await attempt(
        () => pulls.pullConversation(current, row),
        () => (isGroupRow(row) ? groups.push(groupOf(row)) : peers.push(peerOf(row))),
      )
      await attempt(
        () => pulls.confirmSent(current, row),
        () => {},
      )
    }

    await attempt(async () => {
      for (let page = 1; ; page++) {
        const rows = await pulls.pullConversations(current, page)
        await eachOf(rows, conversationsAtOnce, pullConversation)
        if (rows.length < conversationPageSize) return 0
      }
    })
    await attempt(
      () => pulls.pullSystemMessages(current),
      () => peers.push(systemPeer),
    )
    const pullCount = (kind: NotificationKind) =>
      attempt(
        () => pulls.pullCount(current, kind),
        () => {},
      )
    await Promise.all(notificationKinds.map(pullCount))

    if (!errors.length) return { skipped: false, savedCount }
    return { skipped: true, reason: 'request-error', savedCount: 0, error: errors[0] ?? new Error('同步失败') }
  }

  /**
   * False when it has to wait: the server would forget what it still has to tell. A line can be dead long before the
   * phone notices, so the next run looks once more for what came after the last message that the phone has now.
   */
  async function markReadOnServer(peerId: string, key: string, call: () => Promise<unknown>) {
    const myId = deps.myId()
    if (!myId || link === 'down' || run || isBehind || refusedPeers.includes(peerId)) return false
    const lastTime = () => lastTimeFromOthers(store.readChatStore()[key] ?? [], myId)
    missed.noteMarkedRead(myId, peerId, lastTime() || now() - firstMessageTime)
    missed.noteUnseen(myId, key, now() + timeLimit)
    try {
      await call()
    } finally {
      // A phone's clock may be slow, and the socket may bring later what came before.
      missed.noteUnseen(myId, key, Math.max(now(), lastTime()))
    }
    return true
  }

  /** Tells the server that the user has read this peer's messages. */
  function syncPrivateRead(peer: unknown) {
    const [fromUserId, receiveUserId] = [toIdString(peer), deps.myId()]
    const key = privateConversationKey(receiveUserId, fromUserId)
    return markReadOnServer(fromUserId, key, () => api.updateReadChatMessage({ fromUserId, receiveUserId }))
  }

  const syncSystemRead = () =>
    markReadOnServer(systemPeer, systemConversationKey(deps.myId()), () =>
      api.markAsReadSystemMessageRecord({ messageOrigins: SYSTEM_SYNC_ORIGINS }),
    )

  /** Tells the server that the user has read all likes, followers or comments, whose counter stands at 0. */
  async function syncNoticesRead(kind: NotificationKind) {
    const myId = deps.myId()
    missed.noteUnseen(myId, kind, 0)
    await api.markAsReadSystemMessageRecord({ messageOrigins: NOTIFICATION_SYNC_ORIGINS[kind] })
    // A run may have set the counter to what the server said before.
    if (!run && deps.myId() === myId) missed.noteUnseen(myId, kind, deps.getNotificationCounts()[kind])
  }

  return {
    startOfflineChatSync,
    syncOfflineChat,
    isChatSyncRunning: () => Boolean(run),
    syncPrivateRead,
    syncSystemRead,
    syncNoticesRead,
    /** A connection exists but is down: from now on the phone may miss something. */
    connectionLost: () => void (link = 'down'),
    /** The user signs out: late answers are dropped, the next connection starts its own run. */
    stop() {
      if (run) run.current.isStopped = true
      run = undefined
      connectedAgain = false
      link = 'none'
      isBehind = false
      refusedPeers = []
      hasFailed = false
      isFirstRun = true
      retryTime = firstRetry
      stopRetry()
    },
  }
}

export type ChatSync = ReturnType<typeof createChatSync>
