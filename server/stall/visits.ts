import { table, type Db } from '../core'
import type { Person } from '../world/people'
import { stallOrders } from './orders'
import { stallTickets } from './tickets'

/** Somebody has opened a stall or scanned its code. */
interface StallVisitRow {
  id: number
  stallId: number
  userId: number
}

const stallVisits = table<StallVisitRow>('stallVisits')

/** Whoever has stood in its line or bought there has been there, too. */
export const visitedBy = (db: Db, { id }: Person) =>
  new Set(
    [stallVisits, stallTickets, stallOrders].flatMap((kind) =>
      db<StallVisitRow>(kind as typeof stallVisits)
        .filter(({ userId }) => userId === id)
        .map(({ stallId }) => stallId),
    ),
  )

export function noteVisit(db: Db, stallId: number, user: Person) {
  if (!visitedBy(db, user).has(stallId)) db(stallVisits).add({ stallId, userId: user.id })
}
