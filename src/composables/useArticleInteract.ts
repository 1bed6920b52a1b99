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
import { toastTimeout } from '@/api/reasonText'
import type { ApiResponse } from '@/api/request'
import { attentionUser, cancelAttentionUser } from '@/api/userOperate'
import { toast } from '@/platform/messages'
import type { Id } from '@/utils/sameId'

/** What is said when the server says nothing: switched on, switched off. */
type Words = readonly [on: string, off: string]

interface Control {
  name: string
  on: (id: Id) => Promise<ApiResponse>
  off: (id: Id) => Promise<ApiResponse>
}

/** A post can stand on a card and on its page at once: each control of a post has one request under way in all. */
const underWay = new Set<string>()

/** Answers whether it is on now; nothing when it stays as it was. */
async function flip({ name, on, off }: Control, id: Id | undefined, isOn: boolean | undefined, words?: Words) {
  const key = `${name} ${id}`
  if (!id || underWay.has(key)) return undefined
  underWay.add(key)
  try {
    const { message } = await (isOn ? off(id) : on(id))
    if (words) toast(message || words[isOn ? 1 : 0])
    return !isOn
  } catch (reason) {
    toastTimeout(reason, '操作失败')
    return undefined
  } finally {
    underWay.delete(key)
  }
}

const counted = (count: number | undefined, isOn: boolean) => Math.max(0, (Number(count) || 0) + (isOn ? 1 : -1))

const done: Words = ['操作成功', '操作成功']

const like: Control = { name: 'like', on: likeArticle, off: cancelLikeArticle }

/** Likes or unlikes a post and answers what changes on its record; nothing when nothing does. `null` says nothing. */
export function useLike(words: Words | null = done) {
  async function toggleLike(post: Partial<Pick<Article, 'id' | 'isLiked' | 'likeNum'>>) {
    const isLiked = await flip(like, post.id, post.isLiked, words ?? undefined)
    return isLiked === undefined ? undefined : { isLiked, likeNum: counted(post.likeNum, isLiked) }
  }
  return { toggleLike }
}

const collect: Control = { name: 'collect', on: collectArticle, off: cancelCollectArticle }

export function useCollect(words: Words | null = done) {
  async function toggleCollect(post: Partial<Pick<Article, 'id' | 'isCollected' | 'collectNum'>>) {
    const isCollected = await flip(collect, post.id, post.isCollected, words ?? undefined)
    return isCollected === undefined ? undefined : { isCollected, collectNum: counted(post.collectNum, isCollected) }
  }
  return { toggleCollect }
}

const commentLike: Control = { name: 'comment', on: likeArticleInteract, off: cancelLikeArticleInteract }

export async function toggleCommentLike(comment: Pick<ArticleInteract, 'id' | 'isLiked' | 'likeCount'>) {
  const isLiked = await flip(commentLike, comment.id, comment.isLiked, done)
  return isLiked === undefined ? undefined : { isLiked, likeCount: counted(comment.likeCount, isLiked) }
}

const follow: Control = { name: 'follow', on: attentionUser, off: cancelAttentionUser }

/** Answers whether the user is followed now; nothing when nothing changed. */
export async function toggleFollow(userId: Id | undefined, isFollowed: boolean | undefined, { quiet = false } = {}) {
  const now = await flip(follow, userId, isFollowed)
  if (now !== undefined && !quiet) toast(now ? '关注成功' : '已取消关注')
  return now
}
