import { table, type Db } from '../../core'
import { helpersOf } from '../shares'

/** Position cards that somebody has used; each of their helpers has brought one. */
interface SpentCardsRow {
  id: number
  grouponId: number
  userId: number
  count: number
}

const spentCards = table<SpentCardsRow>('spentCards')

const spentBy = (db: Db, grouponId: number, userId: number) =>
  db(spentCards).filter((row) => row.grouponId === grouponId && row.userId === userId)[0]

export const cardsOf = (db: Db, grouponId: number, userId: number) =>
  Math.max(0, helpersOf(db, grouponId, userId) - (spentBy(db, grouponId, userId)?.count ?? 0))

export function spendCards(db: Db, grouponId: number, userId: number, count: number) {
  const row = spentBy(db, grouponId, userId) ?? db(spentCards).add({ grouponId, userId, count: 0 })
  row.count += count
}
