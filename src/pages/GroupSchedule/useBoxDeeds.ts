import { ref } from 'vue'
import { batchUpdateStockByTypeIdGrouponGoodsMaster } from '@/api/grouponGoodsMaster'
import { chartSplitGrouponSortChart, preSplitGrouponSortChart, type SortChartSplitRecord } from '@/api/grouponSortChart'
import { isOutage, toastReason } from '@/api/reasonText'
import { useBusy } from '@/composables/useBusy'
import { askDialog, toast, withOverlay } from '@/platform/messages'
import type { Id } from '@/utils/sameId'
import type { Schedule } from './useSchedule'

/** What leaders do to a whole box: add sets, say which are too many, take those off. */
export function useBoxDeeds(schedule: Schedule, groupId: Id) {
  const { boxId, columns, splits, splitRow, loadBox, loadSplit } = schedule
  const { busy, run } = useBusy()
  const isAdding = ref(false)
  const isConfirmingSplit = ref(false)
  const doomed = ref<SortChartSplitRecord>()
  const chosenRow = ref<number>()

  const totals = () => columns.value?.map(({ total }) => Number(total)) ?? []

  const addSets = (quantity: number) =>
    run(async () => {
      if (!Number.isInteger(quantity) || quantity <= 0) return toast('请输入正整数加配数量')
      const before = totals()
      const said = await withOverlay('加配中', async () => {
        const wanted = { grouponId: groupId, typeId: boxId.value!, totalOperator: 0, residue: quantity } as const
        const reason = await batchUpdateStockByTypeIdGrouponGoodsMaster(wanted).then(
          () => undefined,
          (error: unknown) => error ?? '加配失败',
        )
        if (reason && !isOutage(reason)) return '加配失败，请稍后重试'
        const isFresh = await loadBox({ silent: true })
        // Without an answer only the sets themselves can tell: a second try would add them twice.
        const hasGrown = isFresh && totals().every((total, at) => total === before[at]! + quantity)
        if (reason && !hasGrown) return '加配失败，请稍后重试'
        isAdding.value = false
        return isFresh ? '加配成功' : '加配成功，请手动刷新排表'
      })
      toast(said)
    })

  const hasOrdersFrom = (row: number) => columns.value?.some(({ cells }) => cells.slice(row - 1).some(Boolean))

  const split = (leave: () => void) =>
    run(async () => {
      const serialNo = chosenRow.value!
      const end = () => {
        isConfirmingSplit.value = false
        chosenRow.value = undefined
        leave()
      }
      if (!hasOrdersFrom(serialNo)) {
        end()
        return toast('拆分行及后续行暂无订单，无需拆出超配')
      }
      try {
        await withOverlay('拆分中', async () => {
          await preSplitGrouponSortChart({ grouponId: groupId, typeId: boxId.value!, serialNo })
          await loadSplit()
        })
        end()
        toast('拆出超配成功')
      } catch (reason) {
        toastReason(reason, '拆出超配失败，请稍后重试')
      }
    })

  /** It cancels orders: what is asked about is what the server has this second. */
  const askToDelete = () =>
    run(async () => {
      const record = await withOverlay('加载中', async () => {
        await loadBox({ silent: true })
        return loadSplit()
      })
      if (record) doomed.value = record
      else await askDialog({ title: '提示', text: '无法删除超配，请先拆出超配', cancel: false })
    })

  const deleteSplit = () =>
    run(async () => {
      const record = doomed.value
      if (!record) return
      const said = await withOverlay('删除中', async () => {
        const reason = await chartSplitGrouponSortChart(record).then(
          () => undefined,
          (error: unknown) => error ?? '删除失败',
        )
        if (reason && !isOutage(reason)) return reason
        if (reason && (await loadSplit())) return reason
        splits.delete(String(record.typeId))
        splitRow.value = undefined
        doomed.value = undefined
        return (await loadBox({ silent: true })) ? '删除超配成功' : '删除成功，刷新排表失败，请手动刷新'
      })
      toastReason(said, '删除超配失败，请稍后重试')
    })

  return { busy, isAdding, addSets, isConfirmingSplit, chosenRow, split, doomed, askToDelete, deleteSplit }
}
