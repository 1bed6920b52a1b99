/*
 * Counts and spends position cards, which aren't stored themselves: a member's cards are their
 * helpers minus those already recorded as spent in that group-buy.
 */
import type { Db } from '../../core'
import { helpersOf, spentHelps } from '../shares'

/** Each helper has brought one position card. */
function unspent(db: Db, grouponId: number, userId: number) {
  const spent = new Set(
    db(spentHelps)
      .filter((help) => help.grouponId === grouponId)
      .map(({ helperId }) => helperId),
  )
  return helpersOf(db, grouponId, userId).filter((helperId) => !spent.has(helperId))
}

export const cardsOf = (db: Db, grouponId: number, userId: number) => unspent(db, grouponId, userId).length

/**
 * Spends from the front of the list. With fewer cards than `count` it spends what is there without
 * complaint, so callers compare with `cardsOf` first if they need the full number.
 */
export function spendCards(db: Db, grouponId: number, userId: number, count: number) {
  for (const helperId of unspent(db, grouponId, userId).slice(0, count)) {
    db(spentHelps).add({ grouponId, userId, helperId })
  }
}
