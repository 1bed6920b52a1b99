import { Refusal } from '../core'

interface Stocked {
  name: string
  residue: number
  sold: number
}

/** Sells pieces of a goods or a specification. Nothing else lowers a stock but its seller's own typing. */
export function takeStock(stocked: Stocked, count: number) {
  if (stocked.residue < count) throw new Refusal(`「${stocked.name}」库存不足`)
  stocked.residue -= count
  stocked.sold += count
}

/** For an order that is cancelled, closed or passed over. */
export function giveBack(stocked: Stocked, count: number) {
  stocked.residue += count
  stocked.sold -= count
}
