import type { Id } from '@/utils/sameId'

export interface GoodsStore<Row> {
  read: (id: Id) => Promise<Row>
  save: (row: Row) => Promise<unknown>
  /** Fields that a save without an answer has set after all, told by the record before it and the record now. */
  arrived?: (before: Row, now: Row) => (keyof Row)[]
}

/**
 * Lays changes over the record as the server has it by now, and sends it whole: pieces may have been sold, and others
 * may have edited it, since the page read it.
 */
export async function saveGoods<Row>({ read, save }: GoodsStore<Row>, id: Id, changes: Partial<Row>) {
  if (Object.keys(changes).length) await save({ ...(await read(id)), ...changes })
}
