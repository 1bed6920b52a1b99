import type { Id } from '@/utils/sameId'
import { post } from './client'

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
