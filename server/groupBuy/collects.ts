import { table, type Db } from '../core'
import type { Person } from '../world/people'

/** A group-buy that somebody keeps to find it again. */
export interface GroupCollectRow {
  id: number
  grouponId: number
  userId: number
}

export const groupCollects = table<GroupCollectRow>('groupCollects')

export const collectOf = (db: Db, grouponId: number, user: Person | undefined) =>
  db(groupCollects).filter((row) => row.grouponId === grouponId && row.userId === user?.id)[0]
