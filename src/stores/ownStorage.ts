import { storage } from '@/platform/storage'
import { myId } from './user'

const ownersKey = 'storage_owners'
const owners = () => storage.get<Record<string, string>>(ownersKey) ?? {}

/** What an earlier version has stored belongs to nobody yet. */
const isOwn = (key: string) => (owners()[key] ?? myId()) === myId()

/** For what is one user's under a key that doesn't name them: the next user of this phone finds nothing there. */
export const ownStorage = {
  has: (key: string) => isOwn(key) && storage.has(key),
  get: <T>(key: string) => (isOwn(key) ? storage.get<T>(key) : undefined),
  set(key: string, value: unknown) {
    if (owners()[key] !== myId()) storage.set(ownersKey, { ...owners(), [key]: myId() })
    storage.set(key, value)
  },
  remove: (key: string) => storage.remove(key),
}
