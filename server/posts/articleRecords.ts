import type { Article, ArticleDraft, ArticleRow as Card } from '../../src/api/article'
import { articleOrigin } from '../../src/utils/codes'
import { sameId, type Id, type Town } from '../core'
import type { Table } from '../core/table'
import { dateTime } from '../core/time'
import { articles, type ArticleRow } from './articles'
import { chatFriends } from '../chat/chats'
import { circles } from '../society/circles'
import { comments } from './comments'
import { sizeOf } from '../world/crowds'
import { lotteries } from '../world/lotteries'
import { people, type Person } from '../world/people'
import { follows } from '../world/relations'
import { societies } from '../society/societies'
import { tagsOf } from '../world/tags'
import { isOut, maySee } from './rules'
import { shownComments } from './shownComments'
import { belongs, isMuted } from '../society/members'
import { memberOf, standsInPlace } from '../society/placeMembers'

const flag = (value: boolean) => (value ? 1 : 0)

/** A text post has no cover; a video brings its own. */
const coverOf = ({ coverImgUrl, files }: ArticleRow) => coverImgUrl || files[0] || ''

const circleNameOf = ({ db }: Town, post: ArticleRow) =>
  post.originType === articleOrigin.circle ? db(circles).find(post.originId)?.name : undefined

export function card(town: Town, post: ArticleRow, reader: Person | undefined): Card {
  const author = town.db(people).find(post.userId)
  return {
    id: post.id,
    title: post.title,
    content: post.content,
    coverImgUrl: coverOf(post),
    profilePictureUrl: author?.profilePictureUrl ?? '',
    userName: author?.name ?? '',
    likeNum: sizeOf(post.likes),
    isLiked: post.likes.known.has(reader?.id ?? 0),
    isTop: flag(post.isTop),
    isQuantity: flag(post.isQuantity),
    circleName: circleNameOf(town, post),
    originType: post.originType,
    userRole: memberOf(town, post, post.userId)?.role,
  }
}

const origins: Record<number, Table<{ id: number; name: string }>> = {
  [articleOrigin.society]: societies,
  [articleOrigin.circle]: circles,
  [articleOrigin.giveaway]: lotteries,
}

/** The post as its author wrote it, for the composer. */
export function draftRecord({ db }: Town, post: ArticleRow): ArticleDraft & { id: number } {
  const { isDraft: _, time: _time, isTop: _top, isQuantity: _best, isHidden: _hidden, ...rest } = post
  const { likes: _likes, collects: _collects, isNews: _news, userId, ...written } = rest
  const friends = db(chatFriends).filter((row) => row.ownerId === userId && row.type === 0)
  const origin = origins[post.originType]
  return {
    ...written,
    files: post.files.map((filePath) => ({ filePath })),
    tags: tagsOf(db, post.tagIds),
    originName: (origin && db(origin).find(post.originId)?.name) ?? null,
    atUsers: post.atUserIds.flatMap((id) => {
      const person = db(people).find(id)
      if (!person) return []
      const names = { userName: person.name, remarkName: person.name, profileUrl: person.profilePictureUrl }
      return { id: friends.find(({ friendId }) => friendId === id)?.id ?? id, userId: id, friendId: id, ...names }
    }),
  }
}

export function articleRecord(town: Town, post: ArticleRow, reader: Person | undefined): Article {
  const { db } = town
  const author = db(people).find(post.userId)
  const member = memberOf(town, post, reader?.id)
  return {
    ...draftRecord(town, post),
    userId: post.userId,
    userName: author?.name ?? '',
    profilePictureUrl: author?.profilePictureUrl ?? '',
    isAuthor: post.userId === reader?.id,
    isAttentionAuthor: follows(db, reader?.id, post.userId),
    isLiked: post.likes.known.has(reader?.id ?? 0),
    likeNum: sizeOf(post.likes),
    isCollected: post.collects.known.has(reader?.id ?? 0),
    collectNum: sizeOf(post.collects),
    commentNum: shownComments(town, post, reader).length,
    isTop: flag(post.isTop),
    isQuantity: flag(post.isQuantity),
    isVisible: flag(post.isHidden),
    circleName: circleNameOf(town, post),
    userRole: standsInPlace(post) ? (belongs(member) ? member.role : -1) : null,
    isMuted: isMuted(town, member),
    createTime: dateTime(post.time),
  }
}

/** Shown comments by post, without those of one user if need be. What answers a hidden one is out of sight with it. */
export function commentCounts({ db }: Town, except?: Id) {
  const counts = new Map<number, number>()
  for (const { articleId, userId, isHidden, parentId } of db(comments).all()) {
    if (isHidden || (parentId && db(comments).find(parentId)?.isHidden) || sameId(userId, except)) continue
    counts.set(articleId, (counts.get(articleId) ?? 0) + 1)
  }
  return counts
}

/**
 * What stands in feeds and searches, newest first: even its author meets a post there only once it is out. Those that
 * moderators have hidden stand in a list of their own.
 */
export function listedArticles(town: Town, reader: Person | undefined, isHidden = false) {
  return town
    .db(articles)
    .filter((post) => isOut(town, post) && post.isHidden === isHidden && maySee(town, post, reader))
    .sort((a, b) => b.time - a.time)
}
