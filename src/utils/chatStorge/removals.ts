import type { ChatStorage } from './parts'

interface Removed {
  clearedAt?: number
  /** Message ids that the time doesn't cover. */
  deleted?: string[]
}

const removalsKey = 'QVN_chat_removals'
/** In each conversation. The server repeats only recent messages, so older ids may go. */
const rememberedIds = 300

/** What the user deleted on this phone, by conversation: the server knows nothing of it and sends it again. */
export function createRemovals(storage: ChatStorage) {
  const read = () => storage.get<Record<string, Removed>>(removalsKey) ?? {}
  const clearedAt = (key: string) => read()[key]?.clearedAt

  function note(key: string, messageIds: string[], time = clearedAt(key)) {
    const deleted = [...(read()[key]?.deleted ?? []), ...messageIds].slice(-rememberedIds)
    storage.set(removalsKey, { ...read(), [key]: { clearedAt: time, deleted } })
  }

  return {
    clearedAt,
    hasAny: (key: string) => read()[key] !== undefined,
    noteCleared: (key: string, time: number, messageIds: string[]) => note(key, messageIds, time),
    noteDeleted: (key: string, messageId: string) => note(key, messageId ? [messageId] : []),
    wasRemoved: (key: string, messageId: string, time: number) =>
      time <= (clearedAt(key) ?? 0) || Boolean(read()[key]?.deleted?.includes(messageId)),
  }
}
