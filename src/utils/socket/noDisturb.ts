import { ownStorage } from '@/stores/ownStorage'
import { toIdString } from '../chatStorge'
import type { ChatStorage } from '../chatStorge/parts'
import { isSwitchedOn } from '../isSwitchedOn'

export interface NoDisturbCache {
  privateIds: string[]
  groupIds: string[]
}

/** The fields of a conversation row that say whether it is muted. */
export interface NoDisturbRow {
  friendId?: unknown
  type?: unknown
  chatType?: unknown
  friendType?: unknown
  noDisturb?: unknown
}

const storageKey = 'QVN_message_no_disturb_cache'

const cleanIds = (ids: unknown) =>
  Array.isArray(ids) ? [...new Set(ids.map((id) => toIdString(id).trim()).filter(Boolean))] : []

/** Who is muted, kept on the phone so that a message that arrives before any list is loaded stays silent too. */
export function createNoDisturb(storage: ChatStorage) {
  function readNoDisturbCache(): NoDisturbCache {
    const stored = storage.get<Partial<NoDisturbCache>>(storageKey)
    return { privateIds: cleanIds(stored?.privateIds), groupIds: cleanIds(stored?.groupIds) }
  }

  function updateNoDisturbCache(rows: NoDisturbRow[], { reset = false } = {}) {
    const current = reset ? { privateIds: [], groupIds: [] } : readNoDisturbCache()
    const privateIds = new Set(current.privateIds)
    const groupIds = new Set(current.groupIds)
    for (const row of rows) {
      const id = toIdString(row.friendId).trim()
      if (!id) continue
      const ids = toIdString(row.type ?? row.chatType ?? row.friendType) === '1' ? groupIds : privateIds
      if (isSwitchedOn(row.noDisturb)) ids.add(id)
      else ids.delete(id)
    }
    const cache = { privateIds: [...privateIds], groupIds: [...groupIds] }
    storage.set(storageKey, cache)
    return cache
  }

  return { readNoDisturbCache, updateNoDisturbCache }
}

export const { readNoDisturbCache, updateNoDisturbCache } = createNoDisturb(ownStorage)
