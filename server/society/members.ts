import type { Db } from '../core/table'
import { personNamed } from '../world/people'

/** Somebody in a society or a circle. */
export interface Member {
  id: number
  /** The society or the circle. */
  placeId: number
  userId: number
  /** 0 owner, 1 vice owner or administrator, 2 member. */
  role: 0 | 1 | 2
  /** The moment until which they may not write. */
  mutedUntil: number
  isBlack: boolean
  joinTime: number
}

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
