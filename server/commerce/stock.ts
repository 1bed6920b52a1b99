import { Refusal } from '../core'

interface Stocked {
  name: string
  residue: number
  sold: number
}

/**
 * Takes over the stock of a record that its seller sends back. What was sold since they read it, and while it was on its
 * way, goes off; a record that arrives twice says the same twice. Without its other figures the number holds as it comes.
 */
export function setStock(
  stocked: Stocked,
  residue: number | undefined,
  { total, stockAsRead }: Record<string, unknown>,
) {
  // Nobody typed a stock.
  if (residue === undefined || residue === Number(stockAsRead)) return
  const soldAsRead = Number(total) - Number(stockAsRead)
  const soldSince = Number.isNaN(soldAsRead) ? 0 : stocked.sold - soldAsRead
  stocked.residue = Math.max(0, residue - soldSince)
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
