import { createHistory, type Entry } from './history'
import {
  encodeMessageContent,
  formatChatDateTime,
  groupConversationKey,
  isHiddenChatRecord,
  isRecord,
  messagePreviewText,
  normalizeChatMessage,
  privateConversationKey,
  readExtraData,
  SYSTEM_CHAT_USER_ID,
  systemConversationKey,
  toIdString,
  type ChatMessage,
  type MessageInput,
} from './message'
import { lastTimeFromOthers } from './order'
import type { ChatRecords, ChatStorage } from './parts'
import { createRemovals } from './removals'
import { clockError } from '../serverTime'
import { systemMessageText } from './systemMessage'

interface ConversationSummary {
  conversationKey: string
  /** Hidden ones included. */
  lastMessage: ChatMessage | undefined
  unreadCount: number
  latestContent: string
  latestTime: string
}

interface Options {
  now?: () => number
  /** Records in one part of the disk. */
  partSize?: number
  /** How many system messages stay when there are a quarter more. */
  keptNotices?: number
}

/**
 * Every conversation of everybody who signed in on this phone. Reading answers from memory; storing, acknowledging
 * or reading one message costs the same however long the history is.
 */
export function createChatStore(
  storage: ChatStorage,
  { now = Date.now, partSize = 500, keptNotices = 2000 }: Options = {},
) {
  const history = createHistory(storage, partSize)
  const { find, add, replace, remove, batch } = history
  const removals = createRemovals(storage)

  // Storing

  /** Takes a whole history from outside. Slow; the other operations never need it. */
  function writeChatStore(store: ChatRecords = {}) {
    const given = Object.entries(store).flatMap(([key, messages]) =>
      messages.map((message) => ({ key, message: normalizeChatMessage(message, now()) })),
    )
    given.sort((a, b) => a.message.timestamp - b.message.timestamp)
    batch(() => {
      history.removeAll()
      for (const { key, message } of given) add(key, message)
    })
  }

  /** Stores a message unless it is there already or the user removed it; gives it as it would be stored. */
  function appendChatMessage(key: string, record: MessageInput): ChatMessage {
    const message = normalizeChatMessage(record, now())
    const known = find(key)
    const isKnown =
      known?.ids.byLocalId(message.localId) ||
      (message.messageId && known?.ids.byMessageId(message.messageId)) ||
      known?.ids.byClientMsgId(message.clientMsgId)?.message.fromUserId === message.fromUserId ||
      (message.messageId && removals.wasRemoved(key, message.messageId, message.timestamp))
    if (!isKnown) add(key, message)
    return message
  }

  const appendPrivateMessage = (myId: unknown, peerId: unknown, record: MessageInput) =>
    appendChatMessage(privateConversationKey(myId, peerId), record)
  const appendGroupMessage = (myId: unknown, groupId: unknown, record: MessageInput) =>
    appendChatMessage(groupConversationKey(myId, groupId), record)

  /** The stored message; undefined when nobody is signed in or the message was there before. */
  function appendSystemMessage(myId: unknown, record: unknown, { isRead = false } = {}): ChatMessage | undefined {
    const toUserId = toIdString(myId)
    if (!toUserId) return undefined
    const source = isRecord(record) ? record : {}
    const messageId = toIdString(source.messageId ?? source.id ?? source.msgId) || `sys_${now()}`
    const key = systemConversationKey(toUserId)
    if (hasMessageId(key, messageId)) return undefined
    const message = appendChatMessage(key, {
      messageId,
      fromUserId: SYSTEM_CHAT_USER_ID,
      toUserId,
      content: encodeMessageContent('system', systemMessageText(record)),
      timestamp: source.timestamp ?? source.createTime,
      isRead,
      title: source.title ?? source.messageOrigin,
      extraData: readExtraData(source.extraData),
    })
    forgetOldNotices(toUserId)
    return message
  }

  /** Each paid order brings its seller a notice: within years they would be more than a start can read. */
  function forgetOldNotices(myId: string) {
    const key = systemConversationKey(myId)
    const notices = find(key)?.messages ?? []
    if (notices.length > keptNotices * 1.25) clearConversation(key, myId, notices.slice(0, -keptNotices))
  }

  /** Stays behind in an emptied group, so that the next catch-up asks only for what came later. */
  function addGroupClearMarker(myId: unknown, groupId: unknown, time?: number): ChatMessage | undefined {
    const fromUserId = toIdString(myId)
    const group = toIdString(groupId)
    if (!fromUserId || !group) return undefined
    const key = groupConversationKey(fromUserId, group)
    const timestamp = time ?? removals.clearedAt(key) ?? now() - clockError
    const id = `group_clear_marker_${group}_${timestamp}`
    return appendChatMessage(key, {
      localId: id,
      clientMsgId: id,
      fromUserId,
      content: encodeMessageContent('clearMarker'),
      timestamp,
      isRead: true,
      sendStatus: 'hidden',
      extraData: { hidden: true, clearMarker: true, groupId: group },
    })
  }

  function updateMessageByClientMsgId(key: string, clientMsgId: string, patch: MessageInput) {
    const entry = clientMsgId ? find(key)?.ids.byClientMsgId(clientMsgId) : undefined
    if (!entry) return
    const { localId } = entry.message
    const message = normalizeChatMessage({ ...entry.message, ...patch, localId, clientMsgId }, now())
    batch(() => {
      const other = find(key)?.ids.byMessageId(message.messageId)
      if (other && other !== entry) releaseMessageId(key, other)
      replace(key, entry, message)
    })
  }

  /**
   * An echo names no client id, so among equal texts it may have settled the wrong record, or added one of its own.
   * The acknowledgement knows better: the added one goes, the wrong one waits for its own answer again.
   */
  function releaseMessageId(key: string, entry: Entry) {
    if (!entry.message.clientMsgId) remove(key, [entry.message])
    else replace(key, entry, { ...entry.message, messageId: '', sendStatus: 'failed' })
  }

  /** Where they were read on another phone, `until` keeps what has come since. */
  function markConversationRead(key: string, readerId: unknown, until = Infinity) {
    const all = [...(find(key)?.unread.get(toIdString(readerId)) ?? [])]
    const unread = all.filter(({ message }) => message.timestamp <= until)
    if (!unread.length) return
    batch(() => {
      for (const entry of unread) replace(key, entry, { ...entry.message, isRead: true })
    })
  }

  function deleteChatMessage(key: string, localId: string) {
    const entry = find(key)?.ids.byLocalId(localId)
    if (!entry) return
    removals.noteDeleted(key, entry.message.messageId)
    remove(key, [entry.message])
  }

  /** `meant` is what stood there when the user asked for it. False when something has come since, which stays. */
  function clearConversation(key: string, myId: unknown, meant = readConversation(key)) {
    const me = toIdString(myId)
    const meantIds = new Set(meant.map(({ localId }) => localId))
    const messages = readConversation(key).filter(({ localId }) => meantIds.has(localId))
    // What is newer must still come. My own messages may be, and are known again by their ids.
    const seen = lastTimeFromOthers(messages, me) || (removals.clearedAt(key) ?? now() - clockError)
    const mine = messages.filter(({ fromUserId, messageId }) => fromUserId === me && messageId)
    removals.noteCleared(
      key,
      seen,
      mine.map(({ messageId }) => messageId),
    )
    remove(key, messages)
    return !find(key)
  }

  // Asking

  const readConversation = (key: string): ChatMessage[] => [...(find(key)?.messages ?? [])]
  const readGroupMessages = (myId: unknown, groupId: unknown) => readConversation(groupConversationKey(myId, groupId))

  /** The newest `size` messages that may be shown, and whether older ones remain. Costs the window only. */
  function readConversationWindow(key: string, size: number): { messages: ChatMessage[]; hasMore: boolean } {
    const all = find(key)?.messages ?? []
    const messages: ChatMessage[] = []
    for (let at = all.length - 1; at >= 0; at--) {
      if (isHiddenChatRecord(all[at]!)) continue
      if (messages.length >= Math.max(size, 1)) return { messages: messages.reverse(), hasMore: true }
      messages.push(all[at]!)
    }
    return { messages: messages.reverse(), hasMore: false }
  }

  function hasMessageId(key: string, messageId: unknown) {
    const id = toIdString(messageId)
    return Boolean(id && find(key)?.ids.byMessageId(id))
  }

  const findByMessageId = (key: string, messageId: unknown) =>
    find(key)?.ids.byMessageId(toIdString(messageId))?.message
  const findByClientMsgId = (key: string, clientMsgId: unknown) =>
    find(key)?.ids.byClientMsgId(toIdString(clientMsgId))?.message

  /**
   * The message that this phone sent and an echo of the server confirms. The server answers in the order of sending,
   * so among equal texts the oldest that is still on its way comes first, then the newest that was given up.
   */
  function findPendingMessage(key: string, fromUserId: unknown, toUserId: unknown, content: unknown) {
    const [from, to, text] = [toIdString(fromUserId), toIdString(toUserId), toIdString(content)]
    let givenUp: ChatMessage | undefined
    for (const { message } of find(key)?.unconfirmed ?? []) {
      if (message.fromUserId !== from || message.toUserId !== to || message.content !== text) continue
      if (message.sendStatus === 'sending') return message
      givenUp = message
    }
    return givenUp
  }

  /** When this user sent the oldest message since `from` that nobody has confirmed; undefined when there is none. */
  function unconfirmedSince(key: string, myId: unknown, from: number) {
    const times = [...(find(key)?.unconfirmed ?? [])]
      .filter(({ message }) => message.fromUserId === toIdString(myId) && message.timestamp >= from)
      .map(({ message }) => message.timestamp)
    return times.length ? Math.min(...times) : undefined
  }

  const countUnread = (key: string, myId: unknown) => find(key)?.unread.get(toIdString(myId))?.size ?? 0

  /** Unread messages of this user in all conversations. */
  const countAllUnread = (myId: unknown) => history.unreadTotal(toIdString(myId))

  function summarizeConversation(key: string, myId: unknown): ConversationSummary {
    const messages = find(key)?.messages ?? []
    const lastMessage = messages[messages.length - 1]
    return {
      conversationKey: key,
      lastMessage,
      unreadCount: countUnread(key, myId),
      latestContent: messagePreviewText(lastMessage),
      latestTime: formatChatDateTime(lastMessage?.timestamp ?? 0),
    }
  }
  const systemConversationSummary = (myId: unknown) => summarizeConversation(systemConversationKey(myId), myId)

  return {
    readChatStore: history.all,
    writeChatStore,
    batchChatStoreWrites: batch,
    appendChatMessage,
    appendPrivateMessage,
    appendGroupMessage,
    appendSystemMessage,
    forgetOldNotices,
    addGroupClearMarker,
    updateMessageByClientMsgId,
    markConversationRead,
    deleteChatMessage,
    clearConversation,
    readConversation,
    readGroupMessages,
    readConversationWindow,
    hasMessageId,
    findByMessageId,
    findByClientMsgId,
    findPendingMessage,
    unconfirmedSince,
    countUnread,
    countAllUnread,
    summarizeConversation,
    systemConversationSummary,
    /** This phone has something of a conversation, or had it until the user deleted it. */
    isKnown: (key: string) => Boolean(find(key)?.messages.length) || removals.hasAny(key),
    /** The server's time up to which a conversation was emptied. */
    clearedAt: removals.clearedAt,
    /** Whether the user deleted this message here; the server still has it and may send it again. */
    wasRemoved: removals.wasRemoved,
  }
}

export type ChatStore = ReturnType<typeof createChatStore>
