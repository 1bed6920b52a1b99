import type { PlaceLogEntry } from '../../src/api/place'
import { articleOrigin, ClubActionType } from '../../src/utils/codes'
import { table, type Id, type Town } from '../core'
import { dateTime } from '../core/time'
import { articles } from '../posts/articles'
import { comments } from '../posts/comments'
import { people, personNamed } from '../world/people'
import { isMuted } from './members'
import { societies } from './societies'
import { kindOf, knownIn } from './placeKinds'

/** What happened in a society or a circle: requests, farewells, and the steps of its moderators. */
export interface PlaceRecord {
  id: number
  originType: number
  placeId: number
  /** A value of `ClubActionType`. */
  actionType: number
  /** Whom it concerns: an applicant, a muted member, the author of what was hidden. */
  userId: number
  time: number
  answer?: string
  articleId?: number
  commentId?: number
  /** A request that has been answered. */
  isAnswered?: boolean
}

const hour = 3600_000

/** Who waits at the door of "海边的画室", and who has just left. */
export const placeRecords = table<PlaceRecord>('placeRecords', ({ db, now }) => {
  const { id: placeId } = db(societies).all()[0]!
  const row = (name: string, actionType: number, hours: number, more: Partial<PlaceRecord> = {}) => ({
    originType: articleOrigin.society,
    placeId,
    actionType,
    userId: personNamed(db, name).id,
    time: now - hours * hour,
    ...more,
  })
  const posts = db(articles).filter((post) => post.originType === articleOrigin.society && post.originId === placeId)
  const hidden = posts.filter((post) => post.isHidden)
  const quarrels = db(comments).filter(
    (comment) => comment.isHidden && posts.some(({ id }) => id === comment.articleId),
  )
  return [
    row('橘子味的风', ClubActionType.black, 90),
    row('夜航船', ClubActionType.black, 80),
    row('橘子味的风', ClubActionType.mute, 40),
    row('雾里看画', ClubActionType.mute, 30),
    ...hidden.map((post) => ({
      ...row('林小满', ClubActionType.hidePost, 20),
      userId: post.userId,
      articleId: post.id,
    })),
    ...quarrels.map(({ id, userId, articleId }) => ({
      ...row('林小满', ClubActionType.hideComment, 15),
      userId,
      articleId,
      commentId: id,
    })),
    row('纸飞机', ClubActionType.leave, 26),
    row('月见草', ClubActionType.join, 22),
    row('小熊掌柜', ClubActionType.join, 9),
    row('机械猫修理铺', ClubActionType.join, 5, { answer: '我会修笔，也会修数位板。' }),
    row('木木不困', ClubActionType.join, 1, { answer: '想学画背景，可以带早饭。' }),
  ]
})

export const openRequests = ({ db }: Pick<Town, 'db'>, userId: number | undefined) =>
  db(placeRecords).filter((row) => row.userId === userId && row.actionType === ClubActionType.join && !row.isAnswered)

/**
 * Whether a step is over, by what holds now: two entries about one person never contradict each other, and a mute that
 * has run out is over.
 */
export function isLifted(town: Town, { originType, placeId, actionType, userId, articleId, commentId }: PlaceRecord) {
  const kind = kindOf(originType)!
  const member = knownIn(town.db, kind, placeId).find((row) => row.userId === userId)
  const post = town.db(articles).find(articleId)
  if (actionType === ClubActionType.mute) return !isMuted(town, member)
  if (actionType === ClubActionType.black) return !member?.isBlack
  if (actionType === ClubActionType.hidePost) return !post?.isHidden
  if (actionType === ClubActionType.hideComment) return !town.db(comments).find(commentId)?.isHidden
  if (actionType === ClubActionType.pin) return !post?.isTop
  if (actionType === ClubActionType.excellent) return !post?.isQuantity
  return true
}

export function logEntry({ db }: Town, row: PlaceRecord): PlaceLogEntry {
  const person = db(people).find(row.userId)
  const post = db(articles).find(row.articleId)
  return {
    actionType: row.actionType,
    userId: row.userId,
    userName: person?.name ?? '',
    userProfile: person?.profilePictureUrl ?? '',
    processTime: dateTime(row.time),
    articleId: row.articleId ?? null,
    articleTitle: post?.title ?? '',
    articleFilePath: post?.coverImgUrl || post?.files[0] || '',
    commentId: row.commentId ?? null,
    commentContent: (db(comments).find(row.commentId)?.content ?? '').replace(/<[^>]+>/g, ''),
  }
}

/** The log of a place, newest first. */
export const recordsOf = ({ db }: Pick<Town, 'db'>, originType: number, placeId: number, actionTypes: unknown) => {
  const wanted = Array.isArray(actionTypes) ? actionTypes.map(Number) : undefined
  return db(placeRecords)
    .filter((row) => row.originType === originType && row.placeId === placeId)
    .filter((row) => !wanted || wanted.includes(row.actionType))
    .sort((a, b) => b.time - a.time || b.id - a.id)
}

interface Subject {
  originType: number
  originId: Id | null
}

/** Notes what a moderator did about a post or a comment under it. */
export function logStep(
  { db, clock }: Pick<Town, 'db' | 'clock'>,
  post: Subject & { id: number; userId: number },
  actionType: number,
  comment?: { id: number; userId: number },
) {
  if (!kindOf(post.originType)) return
  db(placeRecords).add({
    originType: post.originType,
    placeId: Number(post.originId),
    actionType,
    userId: comment?.userId ?? post.userId,
    articleId: post.id,
    commentId: comment?.id,
    time: clock.now(),
  })
}
