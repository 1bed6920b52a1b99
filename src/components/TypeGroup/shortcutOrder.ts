import { storage } from '@/platform/storage'
import type { Entry } from './shortcuts'

/** Belongs to the phone, not to whoever is signed in. */
const orderKey = 'profile-type-group-order'

/** Entries in the user's order; those it doesn't know follow in their own. */
export function inUsersOrder<Item extends Entry>(entries: readonly Item[]) {
  const stored = storage.get<unknown>(orderKey)
  const order = Array.isArray(stored) ? stored.map(String) : []
  const rank = (entry: Item) =>
    order.includes(entry.id) ? order.indexOf(entry.id) : order.length + entries.indexOf(entry)
  return [...entries].sort((a, b) => rank(a) - rank(b))
}

export const keepOrder = (entries: readonly Entry[]) =>
  storage.set(
    orderKey,
    entries.map(({ id }) => id),
  )
