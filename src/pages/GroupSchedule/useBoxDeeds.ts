import { computed, ref, shallowRef, watch } from 'vue'
import { batchUpdateStockByTypeIdGrouponGoodsMaster } from '@/api/grouponGoodsMaster'
import { chartSplitGrouponSortChart, preSplitGrouponSortChart, type SortChartSplitRecord } from '@/api/grouponSortChart'
import { isOutage, mayBeDone, toastFailure, toastReason } from '@/api/reasonText'
import { useBusy } from '@/composables/useBusy'
import { askDialog, toast, withOverlay } from '@/platform/messages'
import type { Id } from '@/utils/sameId'
import { eachTapOnce, sendOnce } from '@/utils/sendOnce'
import type { Schedule } from './useSchedule'

/** What leaders do to a whole box: add sets, say which are too many, take those off. */
export function useBoxDeeds(schedule: Schedule, groupId: Id, end: () => void) {
  const { boxId, columns, splits, showSplit, loadBox, readSplit } = schedule
  const { busy, run } = useBusy()
  const isAdding = ref(false)

  const addSets = (quantity: number) =>
    run(async () => {
      if (!Number.isInteger(quantity) || quantity <= 0) return toast('请输入正整数加配数量')
      const wanted = { grouponId: groupId, typeId: boxId.value!, totalOperator: 0, residue: quantity } as const
      try {
        const isFresh = await withOverlay('加配中', async () => {
          await batchUpdateStockByTypeIdGrouponGoodsMaster(wanted)
          return loadBox({ silent: true })
        })
        isAdding.value = false
        toast(isFresh ? '加配成功' : '加配成功，请手动刷新排表')
      } catch (reason) {
        if (!mayBeDone(reason)) return toastFailure(reason, '加配失败，请稍后重试')
        // A second try could add them twice: the schedule shows whether they are there.
        isAdding.value = false
        await withOverlay('加载中', () => loadBox({ silent: true }))
        toast('网络异常，请先确认是否已加配')
      }
    })

  /** The first row that is too much. */
  const chosenRow = ref<number>()
  watch(boxId, () => (chosenRow.value = undefined))
  /** What the question is about, also while it goes. */
  const askedRow = ref<number>()
  const isConfirmingSplit = ref(false)
  const hasOrdersFrom = (row: number) => columns.value?.some(({ cells }) => cells.slice(row - 1).some(Boolean))

  function leaveSplit() {
    isConfirmingSplit.value = false
    chosenRow.value = undefined
    showSplit()
    end()
  }
  function confirmSplit() {
    if (!chosenRow.value) return toast('请选择拆出超配的起始行')
    askedRow.value = chosenRow.value
    isConfirmingSplit.value = true
  }

  const once = eachTapOnce<true>()
  const split = () =>
    run(async () => {
      const record = { grouponId: groupId, typeId: boxId.value!, serialNo: askedRow.value! }
      if (!hasOrdersFrom(record.serialNo)) {
        leaveSplit()
        return toast('拆分行及后续行暂无订单，无需拆出超配')
      }
      try {
        await withOverlay('拆分中', async () => {
          const isThere = async () => (await readSplit(record.typeId))?.serialNo === record.serialNo || undefined
          const send = () => preSplitGrouponSortChart(record).then(() => true as const)
          await once(send, isThere, `${record.typeId} ${record.serialNo}`)
          splits.set(String(record.typeId), record)
          // Orders on both sides of the line have been divided, too.
          await loadBox({ silent: true })
        })
        leaveSplit()
        toast('拆出超配成功')
      } catch (reason) {
        toastReason(reason, '拆出超配失败，请稍后重试')
      }
    })

  const doomed = shallowRef<SortChartSplitRecord>()
  const isDeleting = computed({ get: () => Boolean(doomed.value), set: (on) => on || (doomed.value = undefined) })

  /** It cancels orders: what is asked about is what the server has this second. */
  const askToDelete = () =>
    run(async () => {
      try {
        const [isFresh, record] = await withOverlay('加载中', () => Promise.all([loadBox(), readSplit()]))
        if (!isFresh) return
        if (record) doomed.value = record
        else await askDialog({ text: '无法删除超配，请先拆出超配', cancel: false })
      } catch (reason) {
        toastReason(reason, '删除超配失败，请稍后重试')
      }
    })

  const deleteSplit = () =>
    run(async () => {
      const record = doomed.value
      if (!record) return
      try {
        const isFresh = await withOverlay('删除中', async () => {
          await sendOnce(chartSplitGrouponSortChart(record), async () => !(await readSplit()))
          splits.delete(String(record.typeId))
          showSplit()
          return loadBox({ silent: true })
        })
        doomed.value = undefined
        toast(isFresh ? '删除超配成功' : '删除成功，刷新排表失败，请手动刷新')
      } catch (reason) {
        toastReason(reason, '删除超配失败，请稍后重试')
        if (isOutage(reason)) return
        await loadBox({ silent: true })
        // It was asked about what is no longer so.
        if (splits.get(String(record.typeId))?.serialNo !== record.serialNo) doomed.value = undefined
      }
    })

  return {
    busy,
    isAdding,
    addSets,
    chosenRow,
    askedRow,
    isConfirmingSplit,
    confirmSplit,
    split,
    leaveSplit,
    isDeleting,
    askToDelete,
    deleteSplit,
  }
}
