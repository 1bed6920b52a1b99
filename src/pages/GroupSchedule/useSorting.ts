import { shallowRef } from 'vue'
import { reorderGrouponSortChart } from '@/api/grouponSortChart'
import {
  batchInsertGrouponSortChartOperateRecord,
  selectGrouponSortChartOperateRecord,
  type ScheduleMove,
  type SortChartOperateRecord,
} from '@/api/grouponSortChartOperateRecord'
import { quietly } from '@/api/quietly'
import { isOutage, toastFailure } from '@/api/reasonText'
import { useBusy } from '@/composables/useBusy'
import { toast, withOverlay } from '@/platform/messages'
import { sameId, type Id } from '@/utils/sameId'
import { eachTapOnce, sendOnce } from '@/utils/sendOnce'
import { columnsToSend, type ScheduleColumn } from './scheduleGrid'
import { isAsBefore, movesBetween, replay, type Drag } from './sorting'
import type { Schedule } from './useSchedule'

const isRecordOf = (record: SortChartOperateRecord, move: ScheduleMove) =>
  sameId(record.orderId, move.orderId) &&
  sameId(record.goodsId, move.goodsId) &&
  record.originLocation === move.originLocation &&
  record.currLocation === move.currLocation

/** Sets are dragged to other rows, and stand there for everybody once that is saved. */
export function useSorting(schedule: Schedule, groupId: Id, end: () => void) {
  const { columns, boxId, readColumns } = schedule
  const snapshot = shallowRef<ScheduleColumn[]>([])
  let drags: Drag[] = []
  const { busy, run } = useBusy()

  function start() {
    snapshot.value = columns.value!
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
    columns.value = replay(columns.value!, [drag])
  }

  const hasMoved = () => movesBetween(snapshot.value, columns.value!, drags).length > 0

  async function note(moves: readonly ScheduleMove[]) {
    const send = () => batchInsertGrouponSortChartOperateRecord(groupId, boxId.value!, moves)
    const areThere = async () => {
      const { data } = await selectGrouponSortChartOperateRecord({ grouponId: groupId, page: 1, size: moves.length })
      return moves.every((move) => data.some((record) => isRecordOf(record, move))) || undefined
    }
    const once = eachTapOnce<unknown>()
    const attempt = () => once(send, areThere)
    return attempt()
      .catch(attempt)
      .then(
        () => '排序修改成功',
        () => '排序修改成功，操作记录保存失败',
      )
  }

  /** Orders come in all the time: what was dragged is done again on the schedule as it is by now. */
  async function send() {
    const current = await readColumns()
    // An answer got lost the last time: dragging it all again would make another order.
    const isSaved = isAsBefore(columns.value!, current, drags)
    if (!isSaved && !isAsBefore(snapshot.value, current, drags)) {
      snapshot.value = current
      columns.value = replay(current, drags)
      return '排表刚有变动，请核对后再次保存'
    }
    const sorted = isSaved ? current : replay(current, drags)
    const moves = movesBetween(snapshot.value, sorted, drags)
    if (!isSaved) {
      const isThere = async () => isAsBefore(sorted, await readColumns(), drags)
      await sendOnce(
        quietly(() => reorderGrouponSortChart(groupId, columnsToSend(sorted))),
        isThere,
      )
    }
    // The order holds, whatever becomes of its record.
    columns.value = sorted
    end()
    return note(moves.map((move) => ({ ...move, grouponId: groupId, typeId: boxId.value! })))
  }

  /** Refused: somebody has saved between the reading and the call. Only the new reading tells whether it matters here. */
  async function sendAgain(reason: unknown) {
    if (isOutage(reason)) throw reason
    return send()
  }

  const save = () =>
    run(async () => {
      if (!hasMoved()) {
        end()
        return toast('排序未发生变化')
      }
      try {
        toast(await withOverlay('保存中', () => send().catch(sendAgain)))
      } catch (reason) {
        toastFailure(reason, '排序修改失败，请稍后重试')
      }
    })

  return { busy, start, cancel, drop, hasMoved, save }
}
