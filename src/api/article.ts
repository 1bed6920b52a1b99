import type { Id } from '@/utils/sameId'
import { del, post } from './client'
import type { PageQuery } from './paging'
import type { Tag } from './tag'

/** Sent as plain addresses, read as records. */
export type ArticleFile = string | { filePath: string }

/** A mentioned friend: the picker's row when sent, the user's id and name when read. */
export interface ArticleMention {
  id?: Id
  friendId?: Id
  remarkName?: string
  profileUrl?: string
  userId?: Id
  userName?: string
}

/** What the author writes. The record travels whole: whatever the server sent along goes back with the next save. */
export interface ArticleDraft {
  id?: Id
  title: string
  content: string
  files: ArticleFile[]
  coverImgUrl: string
  visibleConfig: number
  location: string
  tags: Tag[]
  tagIds: Id[]
  originType: number
  originId: Id | null
  originName?: string | null
  originRole: number | string
  noCopy: number
  noDownload: number
  noPrintScreen: number
  isOriginal: number
  interactConfig: number
  status: number
  /** 1 when `scheduledPut` ("YYYY-MM-DD HH:mm:00", Beijing time) holds a publication time. */
  scheduled: number
  scheduledPut: string
  /** A region code when sent; the text to show beside the time when read. */
  ipAddress: string | null
  type: number | string
  atUsers: ArticleMention[]
  atUserIds: Id[]
}

/** A post as its reader gets it. */
export interface Article extends ArticleDraft {
  id: Id
  userId: Id
  userName: string
  profilePictureUrl: string
  isAuthor: boolean
  isAttentionAuthor: boolean
  isLiked: boolean
  likeNum: number
  isCollected: boolean
  collectNum: number
  commentNum: number
  isTop: number
  isQuantity: number
  /** 0 shown, anything else hidden by a moderator. */
  isVisible: number
  circleName?: string
  /** The reader's role in the post's society or circle. */
  userRole?: number | null
  isMuted?: boolean
  createTime: string
  coverUrl?: string
}

/** A card in a feed, in search results or among the drafts. */
export interface ArticleRow {
  id: Id
  title: string
  content: string
  /** Empty for a post without pictures. */
  coverImgUrl: string
  profilePictureUrl: string
  userName: string
  likeNum: number
  isLiked: boolean
  isTop?: number
  isQuantity?: number
  circleName?: string
  originType: number
  /** The author's role in the post's society or circle. */
  userRole?: number
}

export interface ArticleQuery extends PageQuery {
  /** 1 search, 2 feed. */
  selectType?: number
  tagId?: Id | null
  originType?: number
  originId?: Id | null
  keywords?: string
  /** 1 most likes, 2 most comments, 3 most collects. */
  orderType?: number
  isQuantity?: number
  /** 1 pinned; with `isQuantity` those that are either. */
  isTop?: number
  /** 1 hidden ones only, for moderators. */
  isVisible?: number
  /** Posts of a kind: 0 or 1. */
  type?: number
  activityId?: Id
}

/** Answers the post's id. */
export const pubArticle = (article: ArticleDraft) => post<Id>('article/pubArticle', article)
/** Saves a new draft and answers its id. */
export const preArticleCreate = (article: ArticleDraft) => post<Id>('article/preArticleCreate', article)
/** Saves a draft again; a published post changes through `pubArticle`. */
export const updateArticle = (article: ArticleDraft) => post('article/updateArticle', article)
export const deleteArticle = (id: Id) => del('article/deleteArticle', undefined, [id])
export const getDraftDataArticle = (id: Id) => post<ArticleDraft>('article/getDraftData', undefined, [id])
export const getDraftListArticle = (query: PageQuery) => post<ArticleRow[]>('article/getDraftList', query)
export const getArticle = (query: { id: Id; originType: number | string }) => post<Article>('article/getArticle', query)
export const selectArticleByLike = (query: ArticleQuery) => post<ArticleRow[]>('article/selectArticleByLike', query)
export const getMyAttentionArticleList = (query: PageQuery & { originType: number; refresh: boolean }) =>
  post<ArticleRow[]>('article/getMyAttentionArticleList', query)
