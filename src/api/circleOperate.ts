import type { Id } from '@/utils/sameId'
import { post } from './client'
import type { PageQuery } from './paging'
import type { PlaceLogEntry } from './place'

/** The server knows the post's circle; the moderation log of a circle names it all the same. */
interface CirclePost {
  articleId: Id
  circleId?: Id
}

export const articleTopCircleOperate = (article: CirclePost) => post('circleOperate/articleTop', article)
export const articleRemoveTopCircleOperate = (article: CirclePost) => post('circleOperate/articleRemoveTop', article)
export const articleHiddenCircleOperate = (article: CirclePost) => post('circleOperate/articleHidden', article)
export const articleRemoveHiddenCircleOperate = (article: CirclePost) =>
  post('circleOperate/articleRemoveHidden', article)

/** A step in a circle's log. */
export interface CircleOperate extends PlaceLogEntry {
  /** Set while it is lifted: it can be taken again. */
  operation?: boolean | number | null
}

export const selectCircleOperate = (query: PageQuery & { circleId: Id; actionTypes: number[] }) =>
  post<CircleOperate[]>('circleOperate/select', query)
export const applyAddCircleOperate = (circleId: Id) => post('circleOperate/applyAdd', { circleId })
export const exitCircleOperate = (circleId: Id) => post('circleOperate/exit', { circleId })
