import type { Id } from '@/utils/sameId'
import { post } from './client'
import type { PageQuery } from './paging'

export interface ActivityParticipator {
  userId: Id
  userName: string
  profilePictureUrl: string
  /** The reader's own row. */
  self: boolean
  /** Whether the reader follows them. */
  attention: boolean
}

export const selectActivityParticipator = (query: PageQuery & { activityId: Id }) =>
  post<ActivityParticipator[]>('activityParticipator/select', query)
