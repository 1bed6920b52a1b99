import { toastInTurn } from '@/platform/messages'

export interface Stocked {
  /** Pieces left. */
  residue?: number | string | null
  /** Those sold included: only a typed stock changes it. */
  total?: number
}

const left = ({ residue }: Stocked) => Number(residue) || 0

/** A typed stock means pieces that came or went: others may have bought since its seller looked. */
export const addPieces = <Row extends Stocked>(now: Row, pieces: number): Row =>
  pieces ? { ...now, residue: Math.max(0, left(now) + pieces) } : now

/** Whether a save without an answer has set the stock after all, told by the record before it and the record now. */
export function hasStockArrived(before: Stocked, sent: Stocked, now: Stocked) {
  if (before.total !== undefined && now.total !== undefined) return now.total !== before.total
  return Math.abs(left(now) - left(sent)) < Math.abs(left(now) - left(before))
}

/** For who has typed another number than the one that stands there now. */
export function tellStock(typed: unknown, now: Stocked) {
  if (typed !== undefined && Number(typed) !== left(now)) toastInTurn(`库存有变动，现为${left(now)}`)
}
