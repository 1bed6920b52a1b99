import { memberRole, type CodeOf } from '../../src/utils/codes'
import type { Db, Town } from '../core'
import { personNamed } from '../world/people'

/** Somebody in a society or a circle. */
export interface Member {
  id: number
  /** The society or the circle. */
  placeId: number
  userId: number
  role: CodeOf<typeof memberRole>
  /** The moment until which they may not write. */
  mutedUntil: number
  /** A value of the code table `ClubMuteTime`, of the last mute. */
  muteType?: number
  isBlack: boolean
  /** Went or was removed while muted or blacklisted. */
  hasLeft?: boolean
  joinTime: number
}

/** Some are still known, but belong no more. */
export const belongs = (member: Member | undefined): member is Member =>
  Boolean(member && !member.isBlack && !member.hasLeft)

export const keepsOrder = (member: Member | undefined): member is Member =>
  belongs(member) && member.role !== memberRole.member

export const isMuted = ({ clock }: Pick<Town, 'clock'>, member: Member | undefined) =>
  Boolean(member && member.mutedUntil > clock.now())

/** Members from a line of names: the owner, after "/" the administrators, after another "/" the rest. */
export function membersFrom(db: Db, placeId: number, names: string, joinTime: number): Omit<Member, 'id'>[] {
  return names.split('/').flatMap((group, role) =>
    group.split(' ').map((name) => ({
      placeId,
      userId: personNamed(db, name).id,
      role: role as Member['role'],
      mutedUntil: 0,
      isBlack: false,
      joinTime,
    })),
  )
}
