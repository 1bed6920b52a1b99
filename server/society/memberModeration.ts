import { articleOrigin } from '../../src/utils/codes'
import { ok, Refusal, whole, type Call, type signedIn } from '../core'
import { keepsOrder, type Member } from './members'
import { memberOf, type Origin } from './placeMembers'

type Moderation = Call<string, typeof signedIn>

/** The member whom the caller may keep in order: administrators have no say over each other or the owner. */
function subordinate(call: Moderation, place: Origin) {
  const caller = memberOf(call, place, call.user.id)
  if (!keepsOrder(caller)) throw new Refusal('没有操作权限')
  const member = memberOf(call, place, Number(call.body.userId))
  if (!member) throw new Refusal('该用户不是成员')
  if (member.role <= caller.role) throw new Refusal('不能对该成员进行此操作')
  return member
}

const day = 24 * 3600_000
const muteTimes = [day, 3 * day, 7 * day, Infinity]

const idFields = { [articleOrigin.society]: 'corporationId', [articleOrigin.circle]: 'circleId' } as const
type Place = keyof typeof idFields

function changeMember(place: Place, message: string, change: (member: Member, call: Moderation) => void) {
  return (call: Moderation) => {
    const originId = whole(call.body[idFields[place]], { name: '来源' })
    change(subordinate(call, { originType: place, originId }), call)
    return ok(null, message)
  }
}

export const mute = (place: Place) =>
  changeMember(place, '禁言成功', (member, { body, clock }) => {
    member.mutedUntil = clock.now() + muteTimes[whole(body.banType, { name: '禁言时长', most: 3 })]!
  })

export const unmute = (place: Place) => changeMember(place, '已解除禁言', (member) => void (member.mutedUntil = 0))

export const setBlack = (isBlack: boolean) =>
  changeMember(articleOrigin.society, isBlack ? '拉黑成功' : '已移除拉黑', (member) => {
    member.isBlack = isBlack
  })
