import type { Id } from '@/utils/sameId'
import type { ArticleMention } from './article'
import { get, post } from './client'
import type { PageQuery } from './paging'
import type { Tag } from './tag'

/** An outing of a society, or of the platform. */
export interface Activity {
  id: Id
  title: string
  /** HTML of an official one, typed text of a society's. */
  content: string
  coverImgUrl: string
  tagDtos: Tag[]
  startTime?: string
  endTime: string
  location: string
  maxParticipant?: number | string
  atUsers?: { userId: Id; userName: string }[]
  createTime: string
  /** A value of `publisher`. */
  type: number
  userName: string
  profilePicturePrl: string
  corporationName?: string
  participator?: number
  participated?: boolean
}

/** What the composer sends. */
export interface ActivityForm {
  corporationId: Id | ''
  title: string
  content: string
  files?: string[]
  tags: Tag[]
  tagIds: Id[]
  ipAddress: string
  coCreate: 0
  coCreatorId: null
  startTime: string
  endTime: string
  location: string
  maxParticipant: number | string
  atUsers: ArticleMention[]
  atUserIds: (Id | undefined)[]
}

export interface ActivityQuery extends PageQuery {
  type: number | null
  /** 0 the newest, 1 the most popular. */
  ordertype: number | null
  status: 1
}

export const selectActivity = (query: ActivityQuery) => post<Activity[]>('activity/select', query)
export const getOneActivity = (id: Id) => get<Activity>('activity/getOne', undefined, [id])
export const createActivity = (activity: ActivityForm) => post<Id>('activity/create', activity)
export const draftActivity = (activity: ActivityForm) => post('activity/draft', activity)
