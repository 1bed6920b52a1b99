import { emitAppEvent, onAppEvent } from '@/platform/events'
import { storage } from '@/platform/storage'
import { myId } from '@/stores/user'
import { isRecord, refreshTabBarUnread } from './chatStorge'
import type { ChatStorage } from './chatStorge/parts'

export const notificationCountDefaults = { likeCollect: 0, follow: 0, commentAt: 0 }
type NotificationCounts = typeof notificationCountDefaults
export type NotificationKind = keyof NotificationCounts

export const notificationKinds = Object.keys(notificationCountDefaults) as NotificationKind[]

export function normalizeNotificationCounts(stored: unknown): NotificationCounts {
  const record = isRecord(stored) ? stored : {}
  const counts = { ...notificationCountDefaults }
  for (const kind of notificationKinds) counts[kind] = Math.max(Number(record[kind]) || 0, 0)
  return counts
}

interface Deps {
  storage: ChatStorage
  myId(): string
  changed(counts: NotificationCounts): void
}

/** Likes, followers and comments since the user last looked, kept for each user of this phone. */
export function createNotificationCounts({ storage, myId, changed }: Deps) {
  const storageKey = () => `QVN_message_notification_counts_${myId() || 'guest'}`
  const getNotificationCounts = () => normalizeNotificationCounts(storage.get(storageKey()))

  function saveNotificationCounts(given: unknown) {
    const counts = normalizeNotificationCounts(given)
    storage.set(storageKey(), counts)
    changed(counts)
    return counts
  }

  /** Any other kind changes nothing. */
  function setNotificationCount(kind: NotificationKind, count: number) {
    const counts = getNotificationCounts()
    return notificationKinds.includes(kind) ? saveNotificationCounts({ ...counts, [kind]: count }) : counts
  }

  return {
    getNotificationCounts,
    saveNotificationCounts,
    setNotificationCount,
    increaseNotificationCount: (kind: NotificationKind, amount = 1) =>
      setNotificationCount(kind, getNotificationCounts()[kind] + Math.max(Number(amount) || 1, 1)),
    clearNotificationCount: (kind: NotificationKind) => setNotificationCount(kind, 0),
  }
}

export const notificationCounts = createNotificationCounts({
  storage,
  myId,
  changed(counts) {
    emitAppEvent('message-notification-count-change', counts)
    refreshTabBarUnread()
  },
})

export const {
  getNotificationCounts,
  saveNotificationCounts,
  setNotificationCount,
  increaseNotificationCount,
  clearNotificationCount,
} = notificationCounts

/** Gets the counts after every change; the returned function ends it. */
export const onNotificationCountChange = (listener: (counts: NotificationCounts) => void) =>
  onAppEvent('message-notification-count-change', listener)
