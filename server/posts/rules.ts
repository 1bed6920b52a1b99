import type { Backend } from '../core/backend'
import { sameId, type Id } from '../core'
import { articles, type ArticleRow } from './articles'
import { lotteries } from '../world/lotteries'
import { memberTables } from '../society/placeMembers'
import type { Member } from '../society/members'
import type { Person } from '../world/people'
import { follows } from '../world/relations'

export type Town = Pick<Backend, 'db' | 'clock'>

/** Where a post or a comment stands; 1 a society, 2 a circle. */
type Origin = Pick<ArticleRow, 'originType' | 'originId'>

/** Whoever was put on the blacklist is still known, but belongs no more. */
export function memberOf({ db }: Town, { originType, originId }: Origin, userId: number | undefined) {
  if (originType !== 1 && originType !== 2) return undefined
  return db(memberTables[originType]).filter((row) => sameId(row.placeId, originId) && row.userId === userId)[0]
}

export const belongs = (member: Member | undefined): member is Member => Boolean(member && !member.isBlack)
export const isMuted = ({ clock }: Town, member: Member | undefined) =>
  Boolean(member && member.mutedUntil > clock.now())

/** Owners and administrators keep order where the post stands. */
export function moderates(town: Town, post: Origin, user: Person | undefined) {
  const member = memberOf(town, post, user?.id)
  return belongs(member) && member.role < 2
}

export const isOut = ({ clock }: Town, { isDraft, time }: ArticleRow) => !isDraft && time <= clock.now()

const everybody = 0
const mutualFriends = 3

export function maySee(town: Town, post: ArticleRow, reader: Person | undefined) {
  if (post.isDraft) return false
  if (post.userId === reader?.id) return true
  if (!isOut(town, post) || (post.isHidden && !moderates(town, post, reader))) return false
  if (post.visibleConfig === everybody) return true
  return (
    post.visibleConfig === mutualFriends &&
    follows(town.db, reader?.id, post.userId) &&
    follows(town.db, post.userId, reader!.id)
  )
}

/** The post that announces a giveaway. */
export const announcementOf = ({ db }: Town, lotteryId: Id | null) =>
  db(articles).filter((post) => !post.isDraft && post.originType === 3 && sameId(post.originId, lotteryId))[0]

/**
 * Why somebody may not publish where they want to; nothing when they may. Drafts are never asked: whatever changed
 * since they were begun, what was written must be kept.
 */
export function publishRefusal(town: Town, author: Person, post: Origin, known?: ArticleRow) {
  if (post.originType === 0) return undefined
  if (post.originType === 3) {
    if (town.db(lotteries).find(post.originId)?.userId !== author.id) return '抽送不存在'
    const announced = announcementOf(town, post.originId)
    return announced && announced !== known ? '该抽送已关联其他动态' : undefined
  }
  const member = memberOf(town, post, author.id)
  if (!belongs(member)) return post.originType === 1 ? '您还不是该社团成员' : '您还不是该圈子成员'
  return isMuted(town, member) ? '您已被禁言' : undefined
}

/** Why somebody may not comment on a post; nothing when they may. */
export function commentRefusal(town: Town, post: ArticleRow, user: Person) {
  const member = memberOf(town, post, user.id)
  if (post.originType === 2 && !belongs(member)) return '无法在当前圈子内评论'
  if (member?.isBlack) return '您已被该社团拉黑'
  if (isMuted(town, member)) return '您已被禁言'
  return undefined
}
