import type { LocalNotification } from '@/platform/notifications'
import type { ChatStore } from '../chatStorge'
import type { ChatSync } from '../chatSync/sync'
import type { NotificationKind } from '../messageNotificationCount'
import type { Connection } from './connection'
import type { NoDisturbCache } from './noDisturb'

/** What the client needs around it; a simulation puts a phone of its own here. */
export interface Deps {
  store: ChatStore
  sync: ChatSync
  getAccessToken(): string
  myId(): string
  openConnection(): Promise<Connection>
  readNoDisturbCache(): NoDisturbCache
  increaseNotificationCount(kind: NotificationKind): void
  refreshTabBarUnread(): void
  notify(notification: LocalNotification): void
  /** Whether a notice of the app is for who runs a shop. */
  isForSeller(notice: Payload): boolean
  /** When the user came to the app that they are looking at; while nobody is, when it started. */
  openedAt(): number
  htmlToPreviewText(html: string): string
  now(): number
  /** Calls back later; the returned function takes the call back. */
  after(milliseconds: number, callback: () => void): () => void
}

/** Whatever the server sends: every field may be missing. */
export type Payload = Record<string, any>
