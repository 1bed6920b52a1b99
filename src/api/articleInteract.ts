import type { StoredFile } from '@/utils/fileAddress'
import type { Id } from '@/utils/sameId'
import { post } from './client'
import type { PageQuery } from './paging'

/** A comment; under a root stand the replies loaded so far. */
export interface ArticleInteract {
  id: Id
  /** The root of a reply; empty for a root. */
  parentId?: Id | null
  userId: Id
  userName: string
  profilePictureUrl: string
  corporationName?: string
  /** HTML with mention links. */
  content: string
  interactFiles?: StoredFile[]
  files?: StoredFile[]
  fileDtos?: StoredFile[]
  createTime: string
  likeCount?: number
  isLiked: boolean
  /** 1 when a moderator has hidden it. */
  hidden: number
  isBanSpeak?: boolean
  isBlacked?: boolean
  replyCount?: number
  articleInteractDtos?: ArticleInteract[] | null
  replyUserName?: string
}

export interface NewComment {
  articleId: Id
  content: string
  interactFiles: string[]
  atUserIds: Id[]
  replyUser?: Id
  parentId?: Id
}

/** Whose moderators see hidden comments: 0 a society's, 1 a circle's. */
export type CommentEntrance = 0 | 1 | undefined

interface CommentThread {
  articleId: Id
  originId?: Id | null
  entrance?: CommentEntrance
}

/** All roots, or with `parentId` one page of its replies. */
export const selectArticleInteract = (query: CommentThread & Partial<PageQuery> & { parentId?: Id }) =>
  post<ArticleInteract[]>('articleInteract/select', query)
export const commentArticleInteract = (comment: NewComment) => post<ArticleInteract>('articleInteract/comment', comment)
export const likeArticleInteract = (commentId: Id) => post('articleInteract/like', undefined, [commentId])
export const cancelLikeArticleInteract = (commentId: Id) => post('articleInteract/cancelLike', undefined, [commentId])
export const hiddenComment = (comment: CommentThread & { id: Id }) => post('articleInteract/hiddenComment', comment)
export const cancelHiddenComment = (comment: CommentThread & { id: Id; corporationId?: Id }) =>
  post('articleInteract/cancelHiddenComment', comment)

export const likeArticle = (articleId: Id) => post('articleInteract/likeArticle', undefined, [articleId])
export const cancelLikeArticle = (articleId: Id) => post('articleInteract/cancelLikeArticle', undefined, [articleId])
export const collectArticle = (articleId: Id) => post('articleInteract/collect', undefined, [articleId])
export const cancelCollectArticle = (articleId: Id) => post('articleInteract/cancelCollect', undefined, [articleId])
