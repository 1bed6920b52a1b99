import { memberRole } from '../../src/utils/codes'
import type { Town } from '../core'
import { isMuted, type Member } from './members'
import { knownIn, type PlaceKind } from './placeKinds'

type Now = Pick<Town, 'db' | 'clock'>

/** Whoever left while muted is muted still. */
export function joinPlace(
  { db, clock }: Now,
  kind: PlaceKind,
  placeId: number,
  userId: number,
  role: Member['role'] = memberRole.member,
) {
  const membership = { role, hasLeft: false, joinTime: clock.now() }
  const known = knownIn(db, kind, placeId).find((row) => row.userId === userId)
  if (known) Object.assign(known, membership)
  else db(kind.members).add({ placeId, userId, mutedUntil: 0, isBlack: false, ...membership })
}

/** Forgets a member, unless a mute or the blacklist holds them: leaving and joining again must not end it. */
export function leavePlace(town: Now, kind: PlaceKind, member: Member) {
  if (member.isBlack || isMuted(town, member)) Object.assign(member, { hasLeft: true, role: memberRole.member })
  else town.db(kind.members).remove(member.id)
}
