import { createIds } from './ids'
import { isHiddenChatRecord, type ChatMessage } from './message'
import { placeByTime, positionOf } from './order'
import { createParts, type ChatRecords, type ChatStorage, type Part } from './parts'

/** A record and the part of the disk that holds it. Changing a record changes the entry, so every map stays right. */
export interface Entry {
  message: ChatMessage
  part: Part
}

interface Conversation {
  messages: ChatMessage[]
  ids: ReturnType<typeof createIds>
  /** By the user they are addressed to. */
  unread: Map<string, Set<Entry>>
  /** Sent from this phone and not known to have arrived, in the order of sending. */
  unconfirmed: Set<Entry>
}

/** All records in memory, with everything one may ask them by, and each at its place on the disk. */
export function createHistory(storage: ChatStorage, partSize: number) {
  const parts = createParts(storage, partSize)
  let records: ChatRecords | undefined
  const conversations = new Map<string, Conversation>()
  const unreadTotals = new Map<string, number>()

  /** Everything, read from the disk when it is first asked for. */
  function all(): ChatRecords {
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
    all()
    return conversations.get(key)
  }

  function open(key: string): Conversation {
    const known = find(key)
    if (known) return known
    const conversation: Conversation = {
      messages: [],
      ids: createIds(),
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
    conversation.ids.add(entry)
    if (isUnconfirmed(message)) conversation.unconfirmed.add(entry)
    else conversation.unconfirmed.delete(entry)
    if (isUnread(message)) {
      const unread = conversation.unread.get(message.toUserId) ?? new Set()
      conversation.unread.set(message.toUserId, unread.add(entry))
      countUnreadTotal(message.toUserId, 1)
    }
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
    conversation.ids.remove(entry)
    const { toUserId } = entry.message
    if (conversation.unread.get(toUserId)?.delete(entry)) countUnreadTotal(toUserId, -1)
    entry.message = message
    index(conversation, entry)
  }

  function remove(key: string, messages: readonly ChatMessage[]) {
    const conversation = find(key)
    if (!conversation) return
    const gone = new Set(messages)
    parts.remove(key, gone)
    conversation.ids.forget(gone)
    for (const entry of conversation.unconfirmed) if (gone.has(entry.message)) conversation.unconfirmed.delete(entry)
    for (const [userId, unread] of conversation.unread) {
      for (const entry of unread) if (gone.has(entry.message) && unread.delete(entry)) countUnreadTotal(userId, -1)
    }
    conversation.messages = conversation.messages.filter((message) => !gone.has(message))
    records![key] = conversation.messages
    if (conversation.messages.length) return
    conversations.delete(key)
    delete records![key]
  }

  function removeAll() {
    all()
    records = {}
    conversations.clear()
    unreadTotals.clear()
    parts.reset()
  }

  return {
    all,
    find,
    add,
    replace,
    remove,
    removeAll,
    /** Writes made inside reach the disk once. */
    batch: parts.batch,
    unreadTotal(userId: string) {
      all()
      return unreadTotals.get(userId) ?? 0
    },
  }
}
