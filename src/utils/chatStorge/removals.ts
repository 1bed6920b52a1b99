import type { ChatStorage } from './parts'

interface Removed {
  clearedAt?: number
  /** Message ids deleted since the last clearing. */
  deleted?: string[]
}

const removalsKey = 'QVN_chat_removals'

/** What the user deleted on this phone, by conversation: the server knows nothing of it and sends it again. */
export function createRemovals(storage: ChatStorage) {
  const read = () => storage.get<Record<string, Removed>>(removalsKey) ?? {}
  const write = (key: string, removed: Removed) => storage.set(removalsKey, { ...read(), [key]: removed })
  const clearedAt = (key: string) => read()[key]?.clearedAt

  return {
    clearedAt,
    noteCleared: (key: string, time: number) => write(key, { clearedAt: time }),
    noteDeleted(key: string, messageId: string) {
      const removed = read()[key]
      if (messageId) write(key, { ...removed, deleted: [...(removed?.deleted ?? []), messageId] })
    },
    wasRemoved: (key: string, messageId: string, time: number) =>
      time <= (clearedAt(key) ?? 0) || Boolean(read()[key]?.deleted?.includes(messageId)),
  }
}
