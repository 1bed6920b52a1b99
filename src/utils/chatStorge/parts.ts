import { isRecord, normalizeChatMessage, type ChatMessage, type MessageInput } from './message'
import { placeByTime, positionOf } from './order'

/** Conversations by their key, each in the order of time. */
export type ChatRecords = Record<string, ChatMessage[]>

export interface ChatStorage {
  get<T>(key: string): T | undefined
  set(key: string, value: unknown): void
  has(key: string): boolean
}

/** A slice of the history that is written as one value, so that one message costs the same at any length. */
export interface Part {
  key: string
  records: ChatRecords
  size: number
}

export const messagesKey = 'QVN_chat_messages'

/**
 * The history on disk: the open part takes new messages; once full it gets the next number and a new one opens.
 * Parts are never renumbered, and one that can't be read is never written over.
 */
export function createParts(storage: ChatStorage, limit: number) {
  const newPart = (key: string): Part => ({ key, records: {}, size: 0 })
  const parts: Part[] = []
  let lastNumber = 0
  let open = newPart(messagesKey)
  let depth = 0
  const changed = new Set<Part>()

  const numberedKey = (number: number) => `${messagesKey}_${number}`
  const nextKey = () => numberedKey(++lastNumber)

  function read(key: string): ChatRecords | undefined {
    const value = storage.get<unknown>(key)
    if (value === undefined && storage.has(key)) {
      console.error('读取本地聊天消息失败', key)
      return undefined
    }
    return isRecord(value) ? (value as ChatRecords) : {}
  }

  function write() {
    for (const part of changed) storage.set(part.key, part.records)
    changed.clear()
  }

  function touch(part: Part) {
    changed.add(part)
    if (!depth) write()
  }

  /** Writes made inside reach the storage once, at the end of the outermost batch. */
  function batch<Result>(work: () => Result): Result {
    depth++
    try {
      return work()
    } finally {
      if (!--depth) write()
    }
  }

  function openNext() {
    // The full part is written under its number before the open value starts again.
    if (open.key === messagesKey) {
      open.key = nextKey()
      touch(open)
      open = newPart(messagesKey)
    } else open = newPart(nextKey())
    parts.push(open)
  }

  function add(conversation: string, message: ChatMessage): Part {
    if (open.size >= limit) openNext()
    placeByTime((open.records[conversation] ??= []), message)
    open.size++
    touch(open)
    return open
  }

  function replace(part: Part, conversation: string, old: ChatMessage, message: ChatMessage) {
    const messages = part.records[conversation]!
    const position = positionOf(messages, old)
    messages.splice(position, 1)
    placeByTime(messages, message, position)
    touch(part)
  }

  function remove(conversation: string, gone: ReadonlySet<ChatMessage>) {
    batch(() => {
      for (const part of parts) {
        const messages = part.records[conversation] ?? []
        const kept = messages.filter((message) => !gone.has(message))
        if (kept.length === messages.length) continue
        if (kept.length) part.records[conversation] = kept
        else delete part.records[conversation]
        part.size -= messages.length - kept.length
        touch(part)
      }
    })
  }

  /** Empties every part, to take a whole new history. */
  function reset() {
    for (const part of parts) {
      part.records = {}
      part.size = 0
      touch(part)
    }
  }

  /** Reads everything, oldest part first, and hands each record to `keep`. */
  function load(keep: Keep) {
    const stored = read(messagesKey)
    const newest = readRecords(stored)
    // A crash between two writes may have left the same records in a numbered part and in the open one. Remembering the
    // ids of all others for it would take as long as reading them.
    const onlyNewest = new Set(Object.values(newest).flatMap((messages) => messages.map(({ localId }) => localId)))

    while (storage.has(numberedKey(lastNumber + 1))) {
      const key = nextKey()
      const full = read(key)
      if (!full) continue
      const part = newPart(key)
      parts.push(part)
      fill(part, readRecords(full), (conversation, message) => {
        onlyNewest.delete(message.localId)
        keep(conversation, message, part)
      })
    }
    const isTwice = onlyNewest.size < countOf(newest)
    for (const [conversation, messages] of Object.entries(newest)) {
      newest[conversation] = messages.filter(({ localId }) => onlyNewest.delete(localId))
    }
    const last = parts[parts.length - 1]
    if (!stored) open = last?.key === numberedKey(lastNumber) ? last : newPart(nextKey())
    else if (countOf(newest) <= limit) {
      fill(open, newest, keep)
      // What is deleted from the numbered part would come back from this one.
      if (isTwice) touch(open)
    } else split(newest, keep)
    if (open !== parts[parts.length - 1]) parts.push(open)
  }

  function fill(part: Part, records: ChatRecords, keep: Keep) {
    for (const [conversation, messages] of Object.entries(records)) {
      if (!messages.length) continue
      part.records[conversation] = messages
      part.size += messages.length
      for (const message of messages) keep(conversation, message, part)
    }
  }

  /** An earlier version kept everything in one value: it is dealt out to parts, oldest records first. */
  function split(records: ChatRecords, keep: Keep) {
    const all = Object.entries(records).flatMap(([conversation, messages]) =>
      messages.map((message) => ({ conversation, message })),
    )
    all.sort((a, b) => a.message.timestamp - b.message.timestamp)
    parts.push(open)
    batch(() => {
      for (const { conversation, message } of all) keep(conversation, message, add(conversation, message))
    })
  }

  return { load, add, replace, remove, reset, batch }
}

type Keep = (conversation: string, message: ChatMessage, part: Part) => void

const countOf = (records: ChatRecords) => Object.values(records).reduce((sum, { length }) => sum + length, 0)

const readRecords = (stored: Record<string, unknown> = {}): ChatRecords =>
  Object.fromEntries(
    Object.entries(stored).map(([conversation, messages]) => [
      conversation,
      Array.isArray(messages) ? messages.filter(isRecord).map(readStored) : [],
    ]),
  )

/** Our own records need no second look, which makes the start of a long history quick. */
function readStored(message: MessageInput): ChatMessage {
  // The app was closed during the send: nobody waits for its answer any more.
  if (message.sendStatus === 'sending') return normalizeChatMessage({ ...message, sendStatus: 'failed' })
  const isOurs =
    typeof message.localId === 'string' &&
    typeof message.messageId === 'string' &&
    typeof message.content === 'string' &&
    typeof message.contentType === 'string' &&
    typeof message.timestamp === 'number' &&
    isRecord(message.extraData)
  return isOurs ? (message as unknown as ChatMessage) : normalizeChatMessage(message)
}
