import type { ScheduleMove } from '@/api/grouponSortChartOperateRecord'
import { sameId, type Id } from '@/utils/sameId'
import { moved, type ScheduleColumn } from './scheduleGrid'

/** Where a set was dropped; from where it came depends on what the others have done meanwhile. */
export interface Drag {
  goodsId: Id
  slotId: Id
  toRow: number
}

const cellsOf = (columns: readonly ScheduleColumn[], goodsId: Id) =>
  columns.find(({ id }) => sameId(id, goodsId))?.cells ?? []
const rowOf = (cells: ScheduleColumn['cells'], slotId: Id) => cells.findIndex((slot) => slot && sameId(slot.id, slotId))

/** The drags as they would have been on these columns. */
export const replay = (columns: readonly ScheduleColumn[], drags: readonly Drag[]) =>
  drags.reduce<ScheduleColumn[]>(
    (before, { goodsId, slotId, toRow }) =>
      before.map((column) => {
        const from = sameId(column.id, goodsId) ? rowOf(column.cells, slotId) : -1
        return from < 0 ? column : { ...column, cells: moved(column.cells, from, toRow) }
      }),
    [...columns],
  )

/** Whether each set still stands where it did, in the columns that were dragged in. New ones may have come. */
export const isAsBefore = (before: readonly ScheduleColumn[], now: readonly ScheduleColumn[], drags: readonly Drag[]) =>
  drags.every(({ goodsId }) => {
    const cells = cellsOf(now, goodsId)
    return cellsOf(before, goodsId).every((slot, row) => !slot || sameId(slot.id, cells[row]?.id))
  })

/** What has moved after all: each set that was dragged, from where it stood to where it stands. */
export function movesBetween(
  before: readonly ScheduleColumn[],
  after: readonly ScheduleColumn[],
  drags: readonly Drag[],
): Omit<ScheduleMove, 'grouponId' | 'typeId'>[] {
  const dragged = new Map(drags.map((drag) => [String(drag.slotId), drag]))
  return [...dragged.values()].flatMap(({ goodsId, slotId }) => {
    const [from, to] = [before, after].map((columns) => rowOf(cellsOf(columns, goodsId), slotId)) as [number, number]
    const slot = cellsOf(after, goodsId)[to]
    if (!slot || from < 0 || from === to) return []
    const { id, orderId, userId } = slot
    return [{ id, orderId, goodsId, userId, originLocation: from + 1, currLocation: to + 1 }]
  })
}
