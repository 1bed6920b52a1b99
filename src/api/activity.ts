import type { CodeOf, publisherKind } from '@/utils/codes'
import type { Id } from '@/utils/sameId'
import type { ArticleMention } from './article'
import { get, post } from './client'
import type { PageQuery } from './paging'
import type { Tag } from './tag'

/** What its author writes; the record travels whole. */
export interface ActivityDraft {
  corporationId: Id
  title: string
  content: string
  files?: string[]
  tags: Tag[]
  tagIds: Id[]
  /** A region code. */
  ipAddress: string
  coCreate: 0
  coCreatorId: null
  /** "2026-12-20 00:00:00" and "2026-12-21 23:59:59": whole days. */
  startTime: string
  endTime: string
  location: string
  /** The typed text; 0 when nobody has set a limit. */
  maxParticipant: string | number
  atUsers: ArticleMention[]
  atUserIds: Id[]
}

export interface Activity {
  id: Id
  title: string
  /** Plain text from a society, HTML from the platform. */
  content: string
  coverImgUrl: string
  tagDtos?: Pick<Tag, 'name'>[]
  startTime: string
  endTime: string
  createTime: string
  location?: string
  maxParticipant?: number
  atUsers?: Required<Pick<ArticleMention, 'userId' | 'userName'>>[]
  type: CodeOf<typeof publisherKind>
  userName: string
  profilePicturePrl: string
  corporationName?: string
  participator?: number
  /** Whether the reader takes part. */
  participated?: boolean
}

export interface ActivityFilter {
  type: 0 | null
  /** 0 newest first, 1 most popular first. */
  ordertype: 0 | 1 | null
}

export const selectActivity = (query: PageQuery & ActivityFilter & { status: 1 }) =>
  post<Activity[]>('activity/select', query)
export const getOneActivity = (id: Id) => get<Activity>('activity/getOne', undefined, [id])
export const createActivity = (activity: ActivityDraft) => post('activity/create', activity)
export const draftActivity = (activity: ActivityDraft) => post('activity/draft', activity)
