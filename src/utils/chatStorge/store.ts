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
import { lastTimeFromOthers, placeByTime, positionOf } from './order'
import { createParts, type ChatRecords, type ChatStorage, type Part } from './parts'
import { createRemovals } from './removals'
import { systemMessageText } from './systemMessage'

/** A record and the part of the disk that holds it. Changing a record changes the entry, so every map stays right. */
interface Entry {
  message: ChatMessage
  part: Part
}

interface Conversation {
  messages: ChatMessage[]
  byLocalId: Map<string, Entry>
  byMessageId: Map<string, Entry>
  byClientMsgId: Map<string, Entry>
  /** By the user they are addressed to. */
  unread: Map<string, Set<Entry>>
  /** Sent from this phone and not known to have arrived, in the order of sending. */
  unconfirmed: Set<Entry>
}

export interface ConversationSummary {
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
}

/** The phone's clock may be as much ahead of the server's. */
const clockError = 10 * 60_000

/**
 * Every conversation of everybody who signed in on this phone. Reading answers from memory; storing, acknowledging
 * or reading one message costs the same however long the history is.
 */
export function createChatStore(storage: ChatStorage, { now = Date.now, partSize = 500 }: Options = {}) {
  const parts = createParts(storage, partSize)
  const removals = createRemovals(storage)
  let records: ChatRecords | undefined
  const conversations = new Map<string, Conversation>()
  const unreadTotals = new Map<string, number>()

  // Reading and indexing

  function readChatStore(): ChatRecords {
    if (records) return records
    records = {}
    parts.load((key, message, part) => {
      const conversation = open(key)
      conversation.messages.push(message)
      index(conversation, { message, part })
    })
    for (const { messages } of conversations.values()) {
      if (messages.some((message, at) => at > 0 && messages[at - 1]!.timestamp > message.timestamp)) {
        messages.sort((a, b) => a.timestamp - b.timestamp)
      }
    }
    return records
  }

  function find(key: string) {
    readChatStore()
    return conversations.get(key)
  }

  function open(key: string): Conversation {
    const known = find(key)
    if (known) return known
    const conversation: Conversation = {
      messages: [],
      byLocalId: new Map(),
      byMessageId: new Map(),
      byClientMsgId: new Map(),
      unread: new Map(),
      unconfirmed: new Set(),
    }
    conversations.set(key, conversation)
    records![key] = conversation.messages
    return conversation
  }

  const isUnread = (message: ChatMessage) => !message.isRead && !isHiddenChatRecord(message)
  const isUnconfirmed = ({ sendStatus, messageId }: ChatMessage) =>
    sendStatus === 'sending' || (sendStatus === 'failed' && !messageId)

  function index(conversation: Conversation, entry: Entry) {
    const { message } = entry
    conversation.byLocalId.set(message.localId, entry)
    if (message.messageId) conversation.byMessageId.set(message.messageId, entry)
    if (message.clientMsgId) conversation.byClientMsgId.set(message.clientMsgId, entry)
    if (isUnconfirmed(message)) conversation.unconfirmed.add(entry)
    else conversation.unconfirmed.delete(entry)
    if (isUnread(message)) {
      const unread = conversation.unread.get(message.toUserId) ?? new Set()
      conversation.unread.set(message.toUserId, unread.add(entry))
      countUnreadTotal(message.toUserId, 1)
    }
  }

  function unindex(conversation: Conversation, entry: Entry) {
    const { message } = entry
    conversation.byLocalId.delete(message.localId)
    if (conversation.byMessageId.get(message.messageId) === entry) conversation.byMessageId.delete(message.messageId)
    if (conversation.byClientMsgId.get(message.clientMsgId) === entry) {
      conversation.byClientMsgId.delete(message.clientMsgId)
    }
    if (conversation.unread.get(message.toUserId)?.delete(entry)) countUnreadTotal(message.toUserId, -1)
  }

  const countUnreadTotal = (userId: string, change: number) =>
    void unreadTotals.set(userId, (unreadTotals.get(userId) ?? 0) + change)

  // Changing single records

  function add(key: string, message: ChatMessage) {
    const conversation = open(key)
    placeByTime(conversation.messages, message)
    index(conversation, { message, part: parts.add(key, message) })
  }

  function replace(key: string, entry: Entry, message: ChatMessage) {
    const conversation = open(key)
    const position = positionOf(conversation.messages, entry.message)
    conversation.messages.splice(position, 1)
    placeByTime(conversation.messages, message, position)
    parts.replace(entry.part, key, entry.message, message)
    unindex(conversation, entry)
    entry.message = message
    index(conversation, entry)
  }

  function remove(key: string, entry: Entry) {
    const conversation = open(key)
    conversation.messages.splice(positionOf(conversation.messages, entry.message), 1)
    parts.remove(entry.part, key, entry.message)
    unindex(conversation, entry)
    conversation.unconfirmed.delete(entry)
  }

  // Storing

  /** Takes a whole history from outside. Slow; the other operations never need it. */
  function writeChatStore(store: ChatRecords = {}) {
    const given = Object.entries(store).flatMap(([key, messages]) =>
      messages.map((message) => ({ key, message: normalizeChatMessage(message, now()) })),
    )
    given.sort((a, b) => a.message.timestamp - b.message.timestamp)
    readChatStore()
    records = {}
    conversations.clear()
    unreadTotals.clear()
    parts.batch(() => {
      parts.reset()
      for (const { key, message } of given) add(key, message)
    })
  }

  /** Stores a message unless it is there already or the user removed it; gives it as it would be stored. */
  function appendChatMessage(key: string, record: MessageInput): ChatMessage {
    const message = normalizeChatMessage(record, now())
    const known = find(key)
    const isKnown =
      known?.byLocalId.has(message.localId) ||
      (message.messageId && known?.byMessageId.has(message.messageId)) ||
      (message.clientMsgId && known?.byClientMsgId.has(message.clientMsgId)) ||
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
    return appendChatMessage(key, {
      messageId,
      fromUserId: SYSTEM_CHAT_USER_ID,
      toUserId,
      content: encodeMessageContent('system', systemMessageText(record)),
      timestamp: source.timestamp ?? source.createTime,
      isRead,
      title: source.title ?? source.messageOrigin,
      extraData: readExtraData(source.extraData),
    })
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
    const entry = clientMsgId ? find(key)?.byClientMsgId.get(clientMsgId) : undefined
    if (!entry) return
    const { localId } = entry.message
    const message = normalizeChatMessage({ ...entry.message, ...patch, localId, clientMsgId }, now())
    parts.batch(() => {
      const other = find(key)?.byMessageId.get(message.messageId)
      if (other && other !== entry) releaseMessageId(key, other)
      replace(key, entry, message)
    })
  }

  /**
   * An echo names no client id, so among equal texts it may have settled the wrong record, or added one of its own.
   * The acknowledgement knows better: the added one goes, the wrong one waits for its own answer again.
   */
  function releaseMessageId(key: string, entry: Entry) {
    if (!entry.message.clientMsgId) remove(key, entry)
    else replace(key, entry, { ...entry.message, messageId: '', sendStatus: 'failed' })
  }

  function markConversationRead(key: string, readerId: unknown) {
    const unread = [...(find(key)?.unread.get(toIdString(readerId)) ?? [])]
    if (!unread.length) return
    parts.batch(() => {
      for (const entry of unread) replace(key, entry, { ...entry.message, isRead: true })
    })
  }

  function deleteChatMessage(key: string, localId: string) {
    const entry = find(key)?.byLocalId.get(localId)
    if (!entry) return
    removals.noteDeleted(key, entry.message.messageId)
    remove(key, entry)
  }

  function clearConversation(key: string, myId: unknown) {
    const me = toIdString(myId)
    const conversation = find(key)
    const entries = [...(conversation?.byLocalId.values() ?? [])]
    const seen = lastTimeFromOthers(conversation?.messages ?? [], me)
    // What is newer must still come. My own messages may be, and are known again by their ids.
    const mine = entries.map(({ message }) => message).filter(({ fromUserId }) => fromUserId === me)
    removals.noteCleared(
      key,
      seen || (removals.clearedAt(key) ?? now() - clockError),
      mine.map(({ messageId }) => messageId).filter(Boolean),
    )
    parts.batch(() => {
      for (const { message, part } of entries) parts.remove(part, key, message)
    })
    for (const userId of conversation?.unread.keys() ?? []) countUnreadTotal(userId, -countUnread(key, userId))
    conversations.delete(key)
    delete records![key]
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
    return Boolean(id && find(key)?.byMessageId.has(id))
  }

  const findByMessageId = (key: string, messageId: unknown) =>
    find(key)?.byMessageId.get(toIdString(messageId))?.message
  const findByClientMsgId = (key: string, clientMsgId: unknown) =>
    find(key)?.byClientMsgId.get(toIdString(clientMsgId))?.message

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

  const countUnread = (key: string, myId: unknown) => find(key)?.unread.get(toIdString(myId))?.size ?? 0

  /** Unread messages of this user in all conversations. */
  function countAllUnread(myId: unknown) {
    readChatStore()
    return unreadTotals.get(toIdString(myId)) ?? 0
  }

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
    readChatStore,
    writeChatStore,
    batchChatStoreWrites: parts.batch,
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
    findByMessageId,
    findByClientMsgId,
    findPendingMessage,
    countUnread,
    countAllUnread,
    summarizeConversation,
    systemConversationSummary,
    /** The server's time up to which a conversation was emptied. */
    clearedAt: removals.clearedAt,
    /** Whether the user deleted this message here; the server still has it and may send it again. */
    wasRemoved: removals.wasRemoved,
  }
}

export type ChatStore = ReturnType<typeof createChatStore>
