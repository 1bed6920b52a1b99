import type { ChatFriendQuery, GroupCursor } from '@/api/chatFriend'
import { quietly } from '@/api/quietly'
import { isOutage } from '@/api/reasonText'
import { groupConversationKey, messageTimestamp, privateConversationKey, systemConversationKey } from '../chatStorge'
import { lastTimeFromOthers } from '../chatStorge/order'
import { chatRole } from '../codes'
import type { NotificationKind } from '../messageNotificationCount'
import { numericId } from '../numericId'
import { clockError, serverTimeText } from '../serverTime'
import type { Known, MissedState, Moments, Refused } from './missed'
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
import type { Call, Deps } from './deps'

export const CHAT_SYNC_PAGE_SIZE = 20
export const conversationPageSize = 999
/** Group-buys, stalls, societies, giveaways and stores: what each tells a phone that is there, it tells it later, too. */
export const SYSTEM_SYNC_ORIGINS = [0, 1, 2, 3, 7]
export const NOTIFICATION_SYNC_ORIGINS: Record<NotificationKind, number[]> = {
  likeCollect: [4],
  follow: [5],
  commentAt: [6],
}

/** Stands for the peer of the system conversation among the conversations marked read. */
export const systemPeer = 'system'

const day = 24 * 3600_000

/** The user signed out while the server was being asked: nobody wants the answer any more. */
export class Stopped extends Error {}

/** A new message, with the fields of the event that would have brought it, and its conversation. */
export type MissedMessage = Row & { key: string; timestamp: number }

export interface Run {
  myId: string
  /** What it has found that is still unread. */
  found: MissedMessage[]
  /** From when on each group's messages are missing, by group id; without a time everything is. */
  cursors: Moments
  /** The newest message of each conversation that had unread ones when the run began, by its key. */
  unreadUntil: Moments
  isStopped: boolean
  /** The user has heard that it fails. */
  isQuiet: boolean
  /** What the server refuses to tell, perhaps for good. */
  refused: Refused
  /** The line failed, or there is no list of conversations: what is missing may be anywhere. */
  isCut: boolean
  known: Known
}

/** Asks the server for what one run still misses, and stores it page by page. */
export function createPulls(deps: Deps, missed: MissedState) {
  const { store, api, now } = deps

  async function ask<Query>(current: Run, call: Call<Query>, query: Query) {
    if (current.isStopped) throw new Stopped()
    const send = () => call(query)
    const { data } = await (current.isQuiet ? quietly(send) : send())
    if (current.isStopped) throw new Stopped()
    return data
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

  function unreadUntil(myId: string) {
    const unread = Object.entries(store.readChatStore()).filter(([key]) => store.countUnread(key, myId))
    return Object.fromEntries(unread.map(([key, messages]) => [key, lastTimeFromOthers(messages, myId)]))
  }

  /** The server may call it read only because this phone told of its own reading meanwhile. */
  const isUnseen = ({ myId }: Run, key: string, time: number) => time <= missed.unseen(myId, key)

  /** The same for what this phone hasn't got yet: what was there at the last catch-up was read on another one. */
  const wasMissed = (current: Run, kind: keyof Known, key: string, time: number) =>
    time > missed.knownUntil(current.myId, kind) && isUnseen(current, key, time)

  /** The server calls read what came until then: what this phone still counts was read on another one. */
  function markReadElsewhere(current: Run, key: string, until = 0) {
    if (!isUnseen(current, key, until)) store.markConversationRead(key, current.myId, until)
  }

  /** A group that was emptied in the meantime starts at that moment. */
  const cursorOf = ({ myId, cursors }: Run, groupId: string) =>
    Math.max(cursors[groupId] ?? 0, store.clearedAt(groupConversationKey(myId, groupId)) ?? 0)

  function conversationQuery(current: Run, page: number): ChatFriendQuery {
    const chatGroupMessageParam = Object.keys(current.cursors).map((groupId): GroupCursor => {
      const cursor = cursorOf(current, groupId)
      return { id: numericId(groupId), ...(cursor && { startTime: serverTimeText(cursor) }) }
    })
    return { page, size: conversationPageSize, selectType: 0, chatGroupMessageParam }
  }

  async function pullConversations(current: Run, page: number) {
    const rows = rowsOf(await ask(current, api.selectChatFriends, conversationQuery(current, page)))
    // On a new phone nobody may have looked at the list of chats yet.
    deps.updateNoDisturbCache(rows)
    const times = rows.map(({ createTime }) => messageTimestamp({ createTime }, 0))
    current.known.chats = Math.max(current.known.chats, ...times)
    return rows
  }

  /**
   * The server's time from which on it may have messages of mine that this phone takes for lost: the line can die on the
   * way back. Infinity when there are none.
   */
  const unansweredSince = ({ myId }: Run, key: string) =>
    (store.unconfirmedSince(key, myId, now() - day) ?? Infinity) - clockError

  const pullConversation = (current: Run, row: Row) =>
    isGroupRow(row) ? pullGroupMessages(current, row) : pullPrivateMessages(current, row)

  interface Pages {
    ask(page: number): Promise<unknown>
    /** The server's number of unread rows: their pages are asked in any case. */
    unread: number
    /** Whether rows may still be missing behind a page that ends with this one. */
    goesOn(oldest: Row): boolean
    /** Whether this phone takes nothing older than this row, however much is unread. */
    isEnd?(oldest: Row): boolean
    /** `rank` counts from the newest row. */
    store(row: Row, rank: number): boolean
  }

  /** Walks a list from its newest page on, storing each page in one go. Answers how many rows were stored. */
  async function pullPages({ ask, unread, goesOn, isEnd, store: storeRow }: Pages) {
    let saved = 0
    for (let page = 1; ; page++) {
      const rows = rowsOf(await ask(page))
      const firstRank = (page - 1) * CHAT_SYNC_PAGE_SIZE
      saved += store.batchChatStoreWrites(() => rows.filter((row, at) => storeRow(row, firstRank + at)).length)
      const oldest = rows[CHAT_SYNC_PAGE_SIZE - 1]
      if (!oldest || isEnd?.(oldest) || (page * CHAT_SYNC_PAGE_SIZE >= unread && !goesOn(oldest))) return saved
    }
  }

  async function pullPrivateMessages(current: Run, row: Row) {
    const { myId } = current
    const peerId = peerOf(row)
    const said = unreadCountOf(row)
    const unread = said ?? 0
    const markedRead = missed.markedReadSince(myId, peerId)
    const key = privateConversationKey(myId, peerId)
    if (said === 0) markReadElsewhere(current, key, current.unreadUntil[key])
    if (!peerId || (!unread && markedRead === undefined)) return 0

    const query = { size: CHAT_SYNC_PAGE_SIZE, fromUserId: peerId, receiveUserId: myId }
    const isMissing = (message: Row) => readServerMessage(message, myId, now()).timestamp >= (markedRead ?? Infinity)
    return pullPages({
      ask: (page) => ask(current, api.selectChatMessage, { ...query, page }),
      unread,
      // Messages that arrive meanwhile push unread ones to the next page.
      goesOn: (oldest) => isSaidUnread(oldest) || isMissing(oldest),
      store(row, rank) {
        const message = readServerMessage(row, myId, now())
        // What I wrote was read by them, which says nothing of what they wrote.
        if (message.isRead && message.fromUserId !== myId) markReadElsewhere(current, key, message.timestamp)
        const isWanted = rank < pagesFor(unread) * CHAT_SYNC_PAGE_SIZE || isSaidUnread(row) || isMissing(row)
        const wasRead = message.isRead && !(isMissing(row) && wasMissed(current, 'chats', key, message.timestamp))
        return isWanted && storePulled(current, key, { ...message, isRead: wasRead || message.toUserId !== myId })
      },
    })
  }

  /** The server counts only what others wrote as unread, so my own messages are looked up by the ids I gave them. */
  async function confirmSent(current: Run, row: Row) {
    const { myId } = current
    const peerId = peerOf(row)
    const key = privateConversationKey(myId, peerId)
    const since = unansweredSince(current, key)
    if (isGroupRow(row) || since === Infinity) return 0

    const query = { size: CHAT_SYNC_PAGE_SIZE, fromUserId: myId, receiveUserId: peerId }
    const read = (message: Row) => readServerMessage(message, peerId, now())
    return pullPages({
      // Some servers tell nobody their own messages: then these stay as they are, and all else has still been caught up on.
      ask: (page) =>
        quietly(() => ask(current, api.selectChatMessage, { ...query, page })).catch((reason) => {
          if (reason instanceof Stopped || isOutage(reason)) throw reason
        }),
      unread: 0,
      goesOn: (oldest) => read(oldest).timestamp >= since,
      store(message) {
        const { clientMsgId, messageId, timestamp } = read(message)
        store.updateMessageByClientMsgId(key, clientMsgId, { messageId, timestamp, sendStatus: 'success' })
        return false
      },
    })
  }

  async function pullGroupMessages(current: Run, row: Row) {
    const { myId } = current
    const groupId = groupOf(row)
    const unread = unreadCountOf(row) ?? 0
    const key = groupConversationKey(myId, groupId)
    if (row.memberRole === chatRole.left || !groupId) return 0
    const unanswered = unansweredSince(current, key)
    if (!unread && unanswered === Infinity) return 0

    const cursor = cursorOf(current, groupId)
    // A day ahead: a phone whose clock is slow must not cut off the newest messages.
    const window = cursor && { startTime: serverTimeText(cursor), endTime: serverTimeText(now() + day) }
    const query = { groupId: numericId(groupId), ...(window || {}), size: CHAT_SYNC_PAGE_SIZE }
    // The server's number holds other people's messages until then. The pages hold mine too, and what came since,
    // which pushes rows to the next page where they appear again.
    const countedUntil = messageTimestamp({ createTime: row.createTime }, now())
    const counted = new Set<string>()
    return pullPages({
      ask: (page) => ask(current, api.selectChatGroupMessage, { ...query, page }),
      unread,
      // A window is read to its end.
      goesOn: (oldest) =>
        Boolean(cursor) || counted.size < unread || readServerMessage(oldest, myId, now()).timestamp >= unanswered,
      store(row) {
        const message = readServerMessage(row, myId, now())
        const isMine = message.fromUserId === myId
        if (!isMine && message.timestamp <= countedUntil) counted.add(message.messageId)
        // Without a cursor the pages reach back behind what is new.
        const isRead = message.isRead || isMine || (!cursor && counted.size > unread)
        return storePulled(current, key, { ...message, groupId, toUserId: isMine ? groupId : myId, isRead })
      },
    })
  }

  /** False for a row without a sender and for one that the user removed from this phone. */
  function storePulled(
    { myId, found }: Run,
    key: string,
    message: ReturnType<typeof readServerMessage> & { groupId?: string },
  ) {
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
    } else {
      if (!message.isRead && !store.hasMessageId(key, messageId)) found.push({ ...message, key })
      store.appendChatMessage(key, message)
    }
    return true
  }

  // System messages and counters

  async function pullSystemMessages(current: Run) {
    const { myId } = current
    // An earlier version has kept them all, and there may come no new one.
    store.forgetOldNotices(myId)
    const origins = { messageOrigins: SYSTEM_SYNC_ORIGINS }
    const said = unreadNumberOf(await ask(current, api.getUnreadCountSystemMessageRecord, origins))
    const unread = said ?? 0
    const markedRead = missed.markedReadSince(myId, systemPeer)
    const key = systemConversationKey(myId)
    if (said === 0) markReadElsewhere(current, key, current.unreadUntil[key])
    if (!unread && markedRead === undefined) return 0

    const timeOf = (row: Row) => readServerMessage(row, myId, now()).timestamp
    const isMissing = (row: Row) => timeOf(row) >= (markedRead ?? Infinity)
    return pullPages({
      ask: (page) => ask(current, api.selectSystemMessageRecord, { ...origins, page, size: CHAT_SYNC_PAGE_SIZE }),
      unread,
      goesOn: isMissing,
      // Who never looks at them has all of them unread, and the older ones are not kept.
      isEnd: (oldest) => timeOf(oldest) <= (store.clearedAt(key) ?? 0),
      store(row, rank) {
        const { messageId, timestamp, isRead } = readServerMessage(row, myId, now())
        if (isRead) markReadElsewhere(current, key, timestamp)
        const isWanted = rank < pagesFor(unread) * CHAT_SYNC_PAGE_SIZE || isMissing(row)
        if (!isWanted || store.wasRemoved(key, messageId, timestamp)) return false
        const wasRead = rank >= unread && !(isMissing(row) && wasMissed(current, 'notices', key, timestamp))
        const message = store.appendSystemMessage(myId, row, { isRead: wasRead })
        if (message && !wasRead) current.found.push({ ...message, content: row.content, key })
        return Boolean(message)
      },
    })
  }

  async function pullCount(current: Run, kind: NotificationKind): Promise<number> {
    const countNow = () => deps.getNotificationCounts()[kind]
    const before = countNow()
    const messageOrigins = NOTIFICATION_SYNC_ORIGINS[kind]
    const unread = unreadNumberOf(await ask(current, api.getUnreadCountSystemMessageRecord, { messageOrigins }))
    // The answer may be older than what has come meanwhile, or was read.
    if (countNow() !== before) return pullCount(current, kind)
    // The server's number holds all of them, also those that the counter knows already.
    if (unread !== undefined) deps.setNotificationCount(kind, Math.max(unread, missed.unseen(current.myId, kind)))
    return 0
  }

  return { groupCursors, unreadUntil, pullConversations, pullConversation, confirmSent, pullSystemMessages, pullCount }
}

const pagesFor = (rows: number) => Math.ceil(rows / CHAT_SYNC_PAGE_SIZE)

/** Only an explicit "unread" counts: some servers leave the field out. */
const isSaidUnread = ({ isRead }: Row) => isRead === false || isRead === 0 || isRead === '0'
