import { ok, refuse, Refusal, whole, type Call, type signedIn } from '../core'
import { articles, type ArticleRow } from '../posts/articles'
import type { Member } from './members'
import type { Person } from '../world/people'
import { belongs, memberOf, moderates, type Town } from '../posts/rules'

export const society = 1
export const circle = 2
type Place = typeof society | typeof circle

type Moderation = Call<string, typeof signedIn>

/** Sets a mark on a post of the caller's own society or circle; the post says which one that is. */
export function markPost(place: Place, mark: 'isTop' | 'isQuantity' | 'isHidden', value: boolean) {
  return ({ user, body, ...town }: Moderation) => {
    const post = town.db(articles).find(body.articleId)
    if (!post || post.isDraft || post.originType !== place) return refuse('帖子不存在或已删除')
    if (!moderates(town, post, user)) return refuse('没有操作权限')
    post[mark] = value
    return ok()
  }
}

/** The member whom the caller may keep in order: administrators have no say over each other or the owner. */
function subordinate(town: Town, user: Person, place: Pick<ArticleRow, 'originType' | 'originId'>, userId: unknown) {
  const caller = memberOf(town, place, user.id)
  if (!belongs(caller) || caller.role > 1) throw new Refusal('没有操作权限')
  const member = memberOf(town, place, Number(userId))
  if (!member) throw new Refusal('该用户不是成员')
  if (member.role <= caller.role) throw new Refusal('不能对该成员进行此操作')
  return member
}

const day = 24 * 3600_000
const muteTimes = [day, 3 * day, 7 * day, Infinity]

/** A change to a member of a society or circle whose id stands in `idField`. */
function changeMember(
  place: Place,
  idField: 'corporationId' | 'circleId',
  message: string,
  change: (member: Member, call: Moderation) => void,
) {
  return (call: Moderation) => {
    const originId = whole(call.body[idField], { name: '来源' })
    change(subordinate(call, call.user, { originType: place, originId }, call.body.userId), call)
    return ok(null, message)
  }
}

export const mute = (place: Place, idField: 'corporationId' | 'circleId') =>
  changeMember(place, idField, '禁言成功', (member, { body, clock }) => {
    member.mutedUntil = clock.now() + muteTimes[whole(body.banType, { name: '禁言时长', most: 3 })]!
  })

export const unmute = (place: Place, idField: 'corporationId' | 'circleId') =>
  changeMember(place, idField, '已解除禁言', (member) => void (member.mutedUntil = 0))

export const setBlack = (isBlack: boolean) =>
  changeMember(society, 'corporationId', isBlack ? '拉黑成功' : '已移除拉黑', (member) => {
    member.isBlack = isBlack
  })
