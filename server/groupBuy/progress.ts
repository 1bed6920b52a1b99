import { goodsFigures } from '../commerce/figures'
import type { Town } from '../core'
import { groupCatalogue } from './catalogue'
import type { GroupBuyRow } from './groupBuys'

/** How far a group-buy has come, in percent: the pieces that are sold of all that it has offered. */
export function progressOf(town: Town, { id, progress }: GroupBuyRow) {
  if (progress !== undefined) return progress
  const { total, soldNum } = goodsFigures(town, groupCatalogue, id)
  // Rounded down: what is not quite sold out is not complete.
  return total && Math.floor((soldNum * 10_000) / total) / 100
}
