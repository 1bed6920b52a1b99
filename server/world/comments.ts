import { table } from '../core/table'
import type { Crowd } from './crowds'

export interface CommentRow {
  id: number
  articleId: number
  userId: number
  /** The root that it answers; none for a root. */
  parentId: number | null
  /** Whom it answers. */
  replyUser: number | null
  content: string
  files: string[]
  time: number
  likes: Crowd
  isHidden: boolean
}

export const comments = table<CommentRow>('comments')
