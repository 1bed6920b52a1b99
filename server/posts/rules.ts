import { articleOrigin, lotteryState } from '../../src/utils/codes'
import { Refusal, sameId, type Id, type Town } from '../core'
import { readDateTime } from '../core/time'
import { articles, type ArticleRow } from './articles'
import { lotteries } from '../world/lotteries'
import { belongs, isMuted, keepsOrder } from '../society/members'
import { memberOf, type Origin } from '../society/placeMembers'
import type { Person } from '../world/people'
import { blockBetween, follows } from '../world/relations'

/** Owners and helpers keep order where the post stands. */
export const moderates = (town: Town, post: Origin, user: Person | undefined) =>
  keepsOrder(memberOf(town, post, user?.id))

export const isOut = ({ clock }: Town, { isDraft, time }: ArticleRow) => !isDraft && time <= clock.now()

const everybody = 0
const mutualFriends = 3

/**
 * Why a reader is refused what somebody has written, as this post or under it; nothing where they may read it. Nobody
 * escapes those who keep order by blocking them.
 */
export function blockRefusal(town: Town, post: Origin, writer: Id | undefined, reader: Person | undefined) {
  const refusal = blockBetween(town.db, reader?.id, writer)
  return refusal && !moderates(town, post, reader) ? refusal : undefined
}

export function maySee(town: Town, post: ArticleRow, reader: Person | undefined) {
  if (post.isDraft) return false
  if (post.userId === reader?.id) return true
  if (blockRefusal(town, post, post.userId, reader)) return false
  if (!isOut(town, post) || (post.isHidden && !moderates(town, post, reader))) return false
  if (post.visibleConfig === everybody) return true
  return (
    post.visibleConfig === mutualFriends &&
    follows(town.db, reader?.id, post.userId) &&
    follows(town.db, post.userId, reader!.id)
  )
}

export const postGone = '动态不存在或已删除'

export function shownArticle(town: Town, id: unknown, reader: Person | undefined) {
  const post = town.db(articles).find(id)
  if (post && maySee(town, post, reader)) return post
  throw new Refusal((post && blockRefusal(town, post, post.userId, reader)) || postGone)
}

/** The post that announces a giveaway. */
export const announcementOf = ({ db }: Town, lotteryId: Id | null) =>
  db(articles).filter(
    (post) => !post.isDraft && post.originType === articleOrigin.giveaway && sameId(post.originId, lotteryId),
  )[0]

/**
 * Why somebody may not publish where they want to; nothing when they may. Drafts are never asked: whatever changed
 * since they were begun, what was written must be kept.
 */
export function publishRefusal(
  town: Town,
  author: Person,
  post: Origin & Pick<ArticleRow, 'scheduledPut'>,
  known?: ArticleRow,
) {
  if (post.originType === articleOrigin.feed) return undefined
  if (post.originType === articleOrigin.giveaway) {
    const giveaway = town.db(lotteries).find(post.originId)
    if (giveaway?.userId !== author.id) return '抽送不存在'
    const now = town.clock.now()
    const announced = announcementOf(town, post.originId)
    if (announced && announced !== known) return '该抽送已关联其他动态'
    if (!announced && !(giveaway.status === lotteryState.open && giveaway.endTime > now)) return '该抽送已结束'
    // Drawn before anybody can read of it, it would have no participants.
    const due = readDateTime(post.scheduledPut) ?? 0
    return due > now && due >= giveaway.endTime ? '开奖时间需晚于发布时间' : undefined
  }
  const member = memberOf(town, post, author.id)
  if (!belongs(member)) return post.originType === articleOrigin.society ? '您还不是该社团成员' : '您还不是该圈子成员'
  return isMuted(town, member) ? '您已被禁言' : undefined
}

/** Why somebody may not comment on a post; nothing when they may. */
export function commentRefusal(town: Town, post: ArticleRow, user: Person) {
  const member = memberOf(town, post, user.id)
  if (post.originType === articleOrigin.circle && !belongs(member)) return '无法在当前圈子内评论'
  if (member?.isBlack) return '您已被该社团拉黑'
  if (isMuted(town, member)) return '您已被禁言'
  return undefined
}
