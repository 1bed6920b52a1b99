import { table, type Db } from '../../core'
import { sampleSlots } from './sampleSlots'
import { groupOrderLines, groupOrders, isLive, type GroupOrderLine } from '../orders'

/** One set of a goods, and the row in which its holder waits for it. Holder and state are those of its order. */
export interface SlotRow {
  id: number
  goodsId: number
  /** The goods of the order that holds it. */
  lineId: number
  /** From 1. */
  row: number
}

export const scheduleSlots = table<SlotRow>('scheduleSlots', sampleSlots, { firstId: 320_001 })

export const columnOf = (db: Db, goodsId: number) =>
  db(scheduleSlots)
    .filter((slot) => slot.goodsId === goodsId)
    .sort((a, b) => a.row - b.row)

/** Those behind them move up: nobody waits behind a hole. */
function free(db: Db, slots: ReadonlySet<SlotRow>) {
  for (const goodsId of new Set([...slots].map((slot) => slot.goodsId))) {
    let holes = 0
    for (const slot of columnOf(db, goodsId)) {
      if (slots.has(slot)) holes++
      else slot.row -= holes
    }
  }
  for (const { id } of slots) db(scheduleSlots).remove(id)
}

/** The goods of all orders that stand, in the order in which they were made. */
function liveLines(db: Db, grouponId: number) {
  const orders = db(groupOrders).filter((order) => order.grouponId === grouponId && isLive(order))
  const times = new Map(orders.map(({ id, time }) => [id, time]))
  return db(groupOrderLines)
    .filter(({ orderId }) => times.has(orderId))
    .sort((a, b) => times.get(a.orderId)! - times.get(b.orderId)! || a.id - b.id)
}

/**
 * Every piece of every order that stands has one place, and nothing else has: whoever reads or changes the schedule of a
 * group-buy first brings it in line with the orders. New ones stand at the end of their column.
 */
export function settleSchedule(db: Db, grouponId: number) {
  const lines = liveLines(db, grouponId)
  const goodsIds = new Set(lines.map(({ goodsId }) => goodsId))
  const pieces = new Map(lines.map(({ id, quantity }) => [id, quantity]))
  const gone = (slot: SlotRow) => !pieces.has(slot.lineId) && isOf(db, slot, grouponId)
  const freed = new Set<SlotRow>()
  for (const slot of db(scheduleSlots).filter((one) => goodsIds.has(one.goodsId) || gone(one))) {
    const left = pieces.get(slot.lineId) ?? 0
    if (left) pieces.set(slot.lineId, left - 1)
    else freed.add(slot)
  }
  free(db, freed)
  const lengths = new Map<number, number>()
  for (const { id: lineId, goodsId } of lines) {
    for (let missing = pieces.get(lineId)!; missing; missing--) {
      const last = lengths.get(goodsId) ?? columnOf(db, goodsId).pop()?.row ?? 0
      lengths.set(goodsId, last + 1)
      db(scheduleSlots).add({ goodsId, lineId, row: last + 1 })
    }
  }
}

const isOf = (db: Db, { lineId }: SlotRow, grouponId: number) =>
  db(groupOrders).find(db(groupOrderLines).find(lineId)?.orderId)?.grouponId === grouponId

/** Sets go on with their pieces when an order is divided or merged. */
export const moveSlots = (slots: readonly SlotRow[], { id }: Pick<GroupOrderLine, 'id'>) => {
  for (const slot of slots) slot.lineId = id
}

export const slotsOfLine = (db: Db, lineId: number) => db(scheduleSlots).filter((slot) => slot.lineId === lineId)
