import type { ChatFriendQuery } from '@/api/chatFriend'
import type { ApiResponse } from '@/api/request'
import type { ChatStore } from '../chatStorge'
import type { ChatStorage } from '../chatStorge/parts'
import type { NotificationKind } from '../messageNotificationCount'
import type { NoDisturbRow } from '../socket/noDisturb'

export interface SyncResult {
  skipped: boolean
  reason?: 'not-login' | 'missing-user' | 'request-error'
  savedCount: number
  error?: unknown
}

export type Call<Query> = (query: Query) => Promise<Pick<ApiResponse, 'data'>>
interface Page {
  page: number
  size: number
}

export interface ChatApi {
  selectChatFriends: Call<ChatFriendQuery>
  selectChatMessage: Call<Page & { fromUserId: string; receiveUserId: string }>
  updateReadChatMessage: Call<{ fromUserId: string; receiveUserId: string }>
  selectChatGroupMessage: Call<Page & { groupId: string | number; startTime?: string; endTime?: string }>
  getUnreadCountSystemMessageRecord: Call<{ messageOrigins: number[] }>
  selectSystemMessageRecord: Call<Page & { messageOrigins: number[] }>
  markAsReadSystemMessageRecord: Call<{ messageOrigins: number[] }>
}

/** What the catch-up needs around it; a simulation puts a phone of its own here. */
export interface Deps {
  store: ChatStore
  storage: ChatStorage
  api: ChatApi
  getAccessToken(): string
  myId(): string
  getNotificationCounts(): Record<NotificationKind, number>
  setNotificationCount(kind: NotificationKind, count: number): void
  updateNoDisturbCache(rows: NoDisturbRow[]): void
  refreshTabBarUnread(): void
  started(): void
  done(result: SyncResult): void
  now(): number
  after(milliseconds: number, callback: () => void): () => void
}
