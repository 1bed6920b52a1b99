import { watch } from 'vue'
import { appShown } from '../app'

/**
 * Key-value storage that answers at once from memory and writes behind.
 * Values are kept as given: what `get` returns belongs to the storage, so change it only to `set` it again.
 */
export interface StorageBackend {
  readAll(): Promise<[key: string, text: string][]>
  /** Writes every entry whole or not at all; null removes the key. */
  write(entries: [key: string, text: string | null][]): Promise<void>
  /** Only where somebody else may write too, as another tab of the same browser. */
  read?(key: string): Promise<string | undefined>
}

type Slot = { text: string } | { value: unknown }

const slots = new Map<string, Slot>()
/** Written in the order of the latest change: a value that was moved elsewhere never shrinks before it stands there. */
const dirty = new Set<string>()
const firstKeys = new Set<string>()
let backend: StorageBackend | undefined
let writing: Promise<void> | undefined

/** Reads everything into memory; called once, before the first page. Without it the storage lives in memory only. */
export async function loadStorage(from: StorageBackend) {
  for (const [key, text] of await from.readAll()) if (!slots.has(key)) slots.set(key, { text })
  backend = from
  if (dirty.size) scheduleWrite()
}

/** These are written by themselves, before the others: one value too large for a full disk can't hold them up. */
export const writeFirst = (...keys: string[]) => keys.forEach((key) => firstKeys.add(key))

/** What stands on the disk now, where it may differ from what this tab knows. */
export async function readStored<T>(key: string): Promise<T | undefined> {
  try {
    const text = await backend?.read?.(key)
    return text === undefined ? undefined : (JSON.parse(text) as T)
  } catch (error) {
    console.warn('A stored value could not be read again', key, error)
    return undefined
  }
}

export const storage = {
  get<T>(key: string): T | undefined {
    const slot = slots.get(key)
    if (!slot) return undefined
    if ('value' in slot) return slot.value as T
    try {
      const value = JSON.parse(slot.text) as T
      slots.set(key, { value })
      return value
    } catch {
      // Left as it is, so that nothing overwrites what somebody may still want to rescue.
      console.warn('Unreadable stored value', key)
      return undefined
    }
  },

  /** True when something is stored under the key, readable or not. */
  has: (key: string) => slots.has(key),

  keys: () => [...slots.keys()],

  set(key: string, value: unknown) {
    if (value === undefined) return storage.remove(key)
    slots.set(key, { value })
    markDirty(key)
  },

  remove(key: string) {
    if (slots.delete(key)) markDirty(key)
  },
}

/** Resolves when everything set so far is written (or has failed to be, and waits for the next change). */
export const storageSettled = async () => {
  while (writing) await writing
}

function markDirty(key: string) {
  dirty.delete(key)
  dirty.add(key)
  scheduleWrite()
}

function scheduleWrite() {
  if (!backend || writing) return
  writing = Promise.resolve()
    .then(writeDirty)
    .then((written) => {
      writing = undefined
      if (written && dirty.size) scheduleWrite()
    })
}

async function writeDirty() {
  const first = [...dirty].filter((key) => firstKeys.has(key))
  const keys = first.length ? first : [...dirty]
  for (const key of keys) dirty.delete(key)
  try {
    await backend!.write(keys.map((key) => [key, textOf(slots.get(key))]))
    return true
  } catch (error) {
    const later = [...dirty]
    dirty.clear()
    for (const key of [...keys.filter((key) => !later.includes(key)), ...later]) dirty.add(key)
    console.warn('Storing failed; it is tried again with the next change or showing of the app', error)
    return false
  }
}

const textOf = (slot: Slot | undefined) => (!slot ? null : 'text' in slot ? slot.text : JSON.stringify(slot.value))

watch(appShown, (shown) => shown && dirty.size && scheduleWrite())
