import { ref, shallowRef } from 'vue'
import { reorderGrouponSortChart, selectGrouponSortChart } from '@/api/grouponSortChart'
import { batchInsertGrouponSortChartOperateRecord, type ScheduleMove } from '@/api/grouponSortChartOperateRecord'
import { useBusy } from '@/composables/useBusy'
import { toast, withOverlay } from '@/platform/messages'
import { sameId, type Id } from '@/utils/sameId'
import { columnsToSend, gridOf, moved, type ScheduleColumn } from './scheduleGrid'
import type { Schedule } from './useSchedule'

interface Drag {
  goodsId: Id
  slotId: Id
  toRow: number
}

const rowOf = (columns: readonly ScheduleColumn[], goodsId: Id, slotId: Id) =>
  columns.find(({ id }) => sameId(id, goodsId))?.cells.findIndex((slot) => slot && sameId(slot.id, slotId)) ?? -1

/** A drag as it would have been on these columns. */
const replay = (columns: readonly ScheduleColumn[], { goodsId, slotId, toRow }: Drag) =>
  columns.map((column) => {
    const from = sameId(column.id, goodsId) ? rowOf([column], goodsId, slotId) : -1
    return from < 0 ? column : { ...column, cells: moved(column.cells, from, toRow) }
  })

const orderOf = ({ cells }: ScheduleColumn) => cells.map((slot) => slot?.id ?? '').join()

/** Sets are dragged to other rows, and stand there for everybody once that is saved. */
export function useSorting(schedule: Schedule, groupId: Id) {
  const { columns, boxId } = schedule
  const isSorting = ref(false)
  const snapshot = shallowRef<ScheduleColumn[]>([])
  let drags: Drag[] = []
  const { busy, run } = useBusy()

  function start() {
    snapshot.value = columns.value ?? []
    drags = []
    isSorting.value = true
  }
  function end() {
    isSorting.value = false
    drags = []
  }
  function cancel() {
    if (busy.value) return
    columns.value = snapshot.value
    end()
  }

  function drop(goodsId: Id, from: number, to: number) {
    const slot = columns.value?.find(({ id }) => sameId(id, goodsId))?.cells[from]
    if (from === to || !slot) return
    const drag = { goodsId, slotId: slot.id, toRow: to }
    drags.push(drag)
    columns.value = replay(columns.value!, drag)
  }

  /** What has moved after all: each set that was dragged, from where it stood to where it stands. */
  function movesSince(before: readonly ScheduleColumn[], after: readonly ScheduleColumn[]): ScheduleMove[] {
    const dragged = new Map(drags.map((drag) => [String(drag.slotId), drag]))
    return [...dragged.values()].flatMap(({ goodsId, slotId }) => {
      const [from, to] = [rowOf(before, goodsId, slotId), rowOf(after, goodsId, slotId)]
      const slot = after.find(({ id }) => sameId(id, goodsId))?.cells[to]
      if (!slot || from < 0 || from === to) return []
      const { orderId, userId } = slot
      const place = { originLocation: from + 1, currLocation: to + 1 }
      return [{ id: slotId, orderId, goodsId, userId, grouponId: groupId, typeId: boxId.value!, ...place }]
    })
  }

  /** Orders come in all the time: what was dragged is done again on the schedule as it is by now. */
  async function bringUpToDate() {
    const { data } = await selectGrouponSortChart(groupId, boxId.value!)
    const current = gridOf(data ?? [])
    const touched = new Set(drags.map(({ goodsId }) => String(goodsId)))
    const isSame = snapshot.value.every(
      (column) =>
        !touched.has(String(column.id)) ||
        current.some((one) => sameId(one.id, column.id) && orderOf(one) === orderOf(column)),
    )
    const sorted = drags.reduce<readonly ScheduleColumn[]>(replay, current)
    return { current, sorted: [...sorted], isSame }
  }

  const insertMoves = (moves: ScheduleMove[]) => batchInsertGrouponSortChartOperateRecord(groupId, boxId.value!, moves)

  const save = () =>
    run(async () => {
      if (!movesSince(snapshot.value, columns.value!).length) {
        end()
        return toast('排序未发生变化')
      }
      const said = await withOverlay('保存中', async () => {
        try {
          const { current, sorted, isSame } = await bringUpToDate()
          columns.value = sorted
          if (!isSame) {
            snapshot.value = current
            return '排表刚有变动，请核对后再次保存'
          }
          const moves = movesSince(current, sorted)
          await reorderGrouponSortChart(groupId, columnsToSend(sorted))
          // The order holds, whatever becomes of the record.
          const isNoted = await insertMoves(moves)
            .catch(() => insertMoves(moves))
            .catch(() => undefined)
          end()
          return isNoted ? '排序修改成功' : '排序修改成功，操作记录保存失败'
        } catch {
          return '排序修改失败，请稍后重试'
        }
      })
      toast(said)
    })

  return { isSorting, busy, start, cancel, drop, save }
}

export type Sorting = ReturnType<typeof useSorting>
