import type { Article } from '@/api/article'
import {
  cancelCollectArticle,
  cancelLikeArticle,
  cancelLikeArticleInteract,
  collectArticle,
  likeArticle,
  likeArticleInteract,
  type ArticleInteract,
} from '@/api/articleInteract'
import { emitAppEvent } from '@/platform/events'
import type { Id } from '@/utils/sameId'
import { flip, isAwaited, type Control, type Words } from './flip'

const counted = (count: number | undefined, isOn: boolean) => Math.max(0, (Number(count) || 0) + (isOn ? 1 : -1))

const done: Words = ['操作成功', '操作成功']

const like: Control = { name: 'like', on: likeArticle, off: cancelLikeArticle }
export const awaitsLike = (postId: Id | undefined) => isAwaited(like, postId)

/**
 * Likes or unlikes a post, tells whoever shows it, and answers what changes on its record; nothing when nothing does.
 * `null` says nothing.
 */
export function useLike(words: Words | null = done) {
  async function toggleLike(post: Partial<Pick<Article, 'id' | 'isLiked' | 'likeNum'>>) {
    const isLiked = await flip(like, post.id, post.isLiked, words ?? undefined)
    if (isLiked === undefined) return undefined
    const change = { isLiked, likeNum: counted(post.likeNum, isLiked) }
    emitAppEvent('updateArticleLike', { id: post.id!, ...change })
    return change
  }
  return { toggleLike }
}

const collect: Control = { name: 'collect', on: collectArticle, off: cancelCollectArticle }
export const awaitsCollect = (postId: Id | undefined) => isAwaited(collect, postId)

export function useCollect(words: Words | null = done) {
  async function toggleCollect(post: Partial<Pick<Article, 'id' | 'isCollected' | 'collectNum'>>) {
    const isCollected = await flip(collect, post.id, post.isCollected, words ?? undefined)
    return isCollected === undefined ? undefined : { isCollected, collectNum: counted(post.collectNum, isCollected) }
  }
  return { toggleCollect }
}

const commentLike: Control = { name: 'comment', on: likeArticleInteract, off: cancelLikeArticleInteract }
export const awaitsCommentLike = (commentId: Id | undefined) => isAwaited(commentLike, commentId)

export async function toggleCommentLike(comment: Pick<ArticleInteract, 'id' | 'isLiked' | 'likeCount'>) {
  const isLiked = await flip(commentLike, comment.id, comment.isLiked, done)
  return isLiked === undefined ? undefined : { isLiked, likeCount: counted(comment.likeCount, isLiked) }
}
