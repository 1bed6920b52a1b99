import { computed, ref } from 'vue'
import { confirmDialog, toast } from '@/platform/messages'
import { holdBackWhile } from '@/platform/page'
import type { Id } from '@/utils/sameId'
import { useBoxDeeds } from './useBoxDeeds'
import type { Schedule } from './useSchedule'
import { useSetDeeds } from './useSetDeeds'
import { useSorting } from './useSorting'

export type ManageItem = 'batch-add' | 'split-extra' | 'delete-extra' | 'change-sort' | 'cancel-schedule' | 'transfer'

/** What a tap on the schedule does: choose a row, drag a set, lift it by cards, take it off, hand it over. */
export type ScheduleTool = 'split' | 'drag' | 'rise' | 'undo' | 'transfer'

/** One tool at a time is in hand, and everything else rests until it is put away. */
export function useTools(schedule: Schedule, groupId: Id) {
  const tool = ref<ScheduleTool>()
  const end = () => void (tool.value = undefined)
  const sorting = useSorting(schedule, groupId, end)
  const boxDeeds = useBoxDeeds(schedule, groupId, end)
  const setDeeds = useSetDeeds(schedule, groupId, tool)

  async function begin(item: ManageItem) {
    if (!(await schedule.holdGrid())) return
    if (item === 'batch-add') return void (boxDeeds.isAdding.value = true)
    if (item === 'delete-extra') return boxDeeds.askToDelete()
    const wanted = {
      'split-extra': 'split' as const,
      'change-sort': schedule.isCardMode.value ? ('rise' as const) : ('drag' as const),
      'cancel-schedule': 'undo' as const,
      transfer: 'transfer' as const,
    }[item]
    const reason = setDeeds.hindrance(wanted)
    if (reason) return toast(reason)
    if (wanted === 'split') schedule.splitRow.value = undefined
    if (wanted === 'drag') sorting.start()
    tool.value = wanted
  }

  function putAway() {
    if (tool.value === 'split') boxDeeds.leaveSplit()
    else if (tool.value === 'drag') sorting.cancel()
    else end()
  }

  /** Dragging takes long, and the back key is near. */
  async function askToPutAway() {
    const isUnsaved = tool.value === 'drag' && !sorting.busy.value && sorting.hasMoved()
    if (!isUnsaved || (await confirmDialog('排序还没有保存，确定放弃吗？', { danger: true }))) putAway()
  }
  holdBackWhile(() => Boolean(tool.value), askToPutAway)

  async function confirm() {
    if (tool.value === 'split') return boxDeeds.confirmSplit()
    if (sorting.busy.value) return
    if (await confirmDialog('确认保存操作结果？')) await sorting.save()
  }
  /** Nothing to confirm where each tap has done it already. */
  const confirmText = computed(() => {
    if (tool.value === 'split') return '选好了'
    return tool.value === 'drag' && (sorting.busy.value ? '保存中...' : '确定修改')
  })

  return { tool, begin, putAway, confirm, confirmText, sorting, boxDeeds, setDeeds }
}

export type Tools = ReturnType<typeof useTools>
