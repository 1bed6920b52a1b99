import type { Id } from '@/utils/sameId'
import { post } from './client'

export interface SystemMessageRecord {
  id: Id
  /** 0 group-buy, 1 stall, 2 society or circle, 3 lottery, 4 like or collect, 5 follow, 6 comment or mention, 7 store. */
  messageOrigin: number
  /** The code that tells where the message leads; for comments "F1" and "F3" a mention, "F2" a reply. */
  title?: string
  content?: string
  extraData?: Record<string, unknown> | string | null
  createTime?: number | string
  fromUserId?: Id
  fromUserName?: string
  fromUserAvatar?: string
  articleId?: Id
  articlePic?: string
  articleTitle?: string
  text?: string
  recordId?: Id
}

interface MessageOrigins {
  messageOrigins: number[]
}

export const getUnreadCountSystemMessageRecord = (query: MessageOrigins) =>
  post<unknown>('systemMessageRecord/getUnreadCount', query)
export const selectSystemMessageRecord = ({ size = 20, ...query }: MessageOrigins & { page: number; size?: number }) =>
  post<SystemMessageRecord[]>('systemMessageRecord/select', { ...query, size })
export const markAsReadSystemMessageRecord = (query: MessageOrigins) => post('systemMessageRecord/markAsRead', query)
