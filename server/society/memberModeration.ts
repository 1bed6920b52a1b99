import { ClubActionType, memberRole } from '../../src/utils/codes'
import { ok, Refusal, whole, type Call, type signedIn } from '../core'
import { belongs, isMuted, keepsOrder, type Member } from './members'
import { leavePlace } from './membership'
import { findPlace, knownIn, society, type PlaceKind } from './placeKinds'
import { placeRecords } from './placeLog'
import { closeRequests } from './requests'
import { membershipOf } from './societies'

type Moderation = Call<string, typeof signedIn>

const day = 24 * 3600_000
const muteTimes = [day, 3 * day, 7 * day, Infinity]

/** Whoever keeps order has a say over everybody but the owner and themselves: a place must not lose its house. */
function changeMember(
  kind: PlaceKind,
  message: string,
  change: (member: Member, call: Moderation) => void,
  { alsoOneself = false, alsoWhoLeft = false } = {},
) {
  return (call: Moderation) => {
    const place = findPlace(call, kind, call.body[kind.idField])
    const members = knownIn(call.db, kind, place.id)
    if (!keepsOrder(members.find(({ userId }) => userId === call.user.id))) throw new Refusal('无操作权限')
    const member = members.find(({ userId }) => userId === Number(call.body.userId))
    if (!member || (member.hasLeft && !alsoWhoLeft)) throw new Refusal('该用户不是成员')
    const isOneself = member.userId === call.user.id
    if (member.role === memberRole.owner || (isOneself && !alsoOneself)) throw new Refusal('不能对该成员进行此操作')
    change(member, call)
    if (member.hasLeft) leavePlace(call, kind, member) // nothing may hold them any more
    return ok(null, message)
  }
}

const log = (kind: PlaceKind, { placeId, userId }: Member, actionType: number, { db, clock }: Moderation) =>
  db(placeRecords).add({ originType: kind.originType, placeId, userId, actionType, time: clock.now() })

export const mute = (kind: PlaceKind) =>
  changeMember(kind, '禁言成功', (member, call) => {
    const muteType = whole(Number(call.body.banType), { name: '禁言时长', most: 3 })
    // Sent again after a lost answer, it is still one step.
    const isKnown = isMuted(call, member) && member.muteType === muteType
    Object.assign(member, { muteType, mutedUntil: call.clock.now() + muteTimes[muteType]! })
    if (!isKnown) log(kind, member, ClubActionType.mute, call)
  })

export const unmute = (kind: PlaceKind) =>
  changeMember(kind, '已解除禁言', (member) => void (member.mutedUntil = 0), { alsoWhoLeft: true })

export const blacken = (kind: PlaceKind) =>
  changeMember(kind, '拉黑成功', (member, call) => {
    if (member.isBlack) return
    member.isBlack = true
    member.role = memberRole.member
    log(kind, member, ClubActionType.black, call)
  })

/** Whoever has found another society meanwhile stays there: nobody belongs to two. */
export const pardon = (kind: PlaceKind) =>
  changeMember(
    kind,
    '已移除拉黑',
    (member, call) => {
      if (!member.isBlack) return
      const belongsElsewhere = kind === society && membershipOf(call.db, { id: member.userId })
      member.isBlack = false
      if (belongsElsewhere) member.hasLeft = true
      else if (kind === society && belongs(member)) closeRequests(call, member.userId)
    },
    { alsoWhoLeft: true },
  )

export const expel = (kind: PlaceKind) =>
  changeMember(kind, '移除成功', (member, call) => leavePlace(call, kind, member))

/** Helpers may also step back themselves. */
export const setRole = (kind: PlaceKind, role: Member['role'], message: string) =>
  changeMember(
    kind,
    message,
    (member) => {
      if (member.isBlack) throw new Refusal('该用户不是成员')
      member.role = role
    },
    { alsoOneself: true },
  )
