import { computed, ref, shallowRef, watch } from 'vue'
import { getOneGroupon } from '@/api/groupon'
import type { GrouponGoodsType } from '@/api/grouponGoodsType'
import {
  getSplitRecordGrouponSortChart,
  selectByUserBodyGrouponSortChart,
  selectByUserHeadGrouponSortChart,
  selectGrouponSortChart,
  type SortChartColumn,
  type SortChartSplitRecord,
  type SortChartUserRow,
} from '@/api/grouponSortChart'
import { toastFailure } from '@/api/reasonText'
import { selectBoxes } from '@/areas/groupBuy/adjusted/boxes'
import { useRecord } from '@/composables/useRecord'
import { toast, withOverlay } from '@/platform/messages'
import { memberRole } from '@/utils/codes'
import { roleOf } from '@/utils/roleOf'
import { sameId, type Id } from '@/utils/sameId'
import { gridOf, type ScheduleColumn } from './scheduleGrid'

export const scheduleModes = { goods: '按商品', user: '按个人', mine: '只看我的', record: '拼团记录' } as const
export type ScheduleMode = keyof typeof scheduleModes

type Goods = Omit<SortChartColumn, 'chartDtos'>

/** Who holds which set of which box. An answer that somebody has turned away from meanwhile is dropped. */
export function useSchedule(groupId: Id) {
  const group = useRecord(() =>
    getOneGroupon(groupId).catch((reason) => {
      toastFailure(reason, '获取拼团信息失败，请检查网络或重试')
      throw reason
    }),
  )
  const role = computed(() => roleOf(group.data.value?.role))
  const isManager = computed(() => role.value === memberRole.owner || role.value === memberRole.helper)
  const isCardMode = computed(() => group.data.value?.adjustType === 1)

  const mode = ref<ScheduleMode>('goods')
  const boxes = shallowRef<GrouponGoodsType[]>()
  const boxId = ref<Id>()
  const box = computed(() => boxes.value?.find(({ id }) => sameId(id, boxId.value)))

  const columns = shallowRef<ScheduleColumn[]>()
  const people = shallowRef<{ goods: Goods[]; rows: SortChartUserRow[] }>()
  const splits = new Map<string, SortChartSplitRecord>()
  const splitRow = ref<number>()
  const state = ref<'loading' | 'ready' | 'failed'>('loading')
  let requestId = 0

  /** Answers the line as the server has it now, or nothing where there is none. */
  async function readSplit(id = boxId.value!) {
    const { data } = await getSplitRecordGrouponSortChart(groupId, id)
    const record = [data].flat()[0]
    const serialNo = Number(record?.serialNo)
    if (serialNo > 0) splits.set(String(id), { grouponId: groupId, typeId: id, serialNo })
    else splits.delete(String(id))
    if (sameId(id, boxId.value)) showSplit()
    return splits.get(String(id))
  }
  const showSplit = () => void (splitRow.value = splits.get(String(boxId.value))?.serialNo)

  async function readColumns(id = boxId.value!) {
    const { data } = await selectGrouponSortChart(groupId, id)
    return gridOf(Array.isArray(data) ? data : [])
  }

  const loadGrid = async (id: Id) => {
    // As long as nobody knows where the line is, it stays where it was.
    const line = readSplit(id).catch(() => undefined)
    const fresh = await readColumns(id)
    await line
    return () => void (columns.value = fresh)
  }
  const loadPeople = async (id: Id) => {
    const answers = await Promise.all([
      selectByUserHeadGrouponSortChart(groupId, id),
      selectByUserBodyGrouponSortChart(groupId, id),
    ])
    return () => void (people.value = { goods: answers[0].data ?? [], rows: answers[1].data ?? [] })
  }

  /** What is there stays until the answer. Answers whether the active box shows what the server has. */
  async function loadBox({ silent = false } = {}) {
    const [id, now] = [boxId.value, mode.value]
    if (id === undefined) return false
    const asked = ++requestId
    if (now === 'record') return true
    state.value = 'loading'
    try {
      const show = await (now === 'user' ? loadPeople : loadGrid)(id)
      if (asked !== requestId) return false
      show()
      state.value = 'ready'
      return true
    } catch (reason) {
      if (asked !== requestId) return false
      state.value = 'failed'
      if (!silent) {
        toastFailure(reason, now === 'user' ? '获取按个人排表失败，请稍后重试' : '获取商品排表失败，请稍后重试')
      }
      return false
    }
  }

  /** For whatever is done with a box. */
  async function findBox() {
    if (!box.value) await withOverlay('加载中', loadBoxes)
    if (!box.value && state.value === 'ready') toast('还没有分盒')
    return Boolean(box.value)
  }

  /** Whoever works on the sets needs them first, and no older answer may take their place then. */
  async function holdGrid() {
    if (!(await findBox())) return false
    const isFresh = columns.value && state.value === 'ready'
    if (!isFresh && !(await withOverlay('加载中', () => loadBox()))) return false
    requestId++
    return true
  }

  function empty() {
    columns.value = people.value = undefined
    showSplit()
  }

  async function loadBoxes() {
    const asked = ++requestId
    try {
      const { data } = await selectBoxes(groupId)
      if (asked !== requestId) return false
      boxes.value = data
    } catch (reason) {
      toastFailure(reason, '获取商品分类失败，请稍后重试')
      // What it overtook will not come any more.
      if (asked === requestId) state.value = 'failed'
      return false
    }
    if (!box.value) {
      boxId.value = boxes.value[0]?.id
      empty()
    }
    if (boxId.value !== undefined) return loadBox()
    state.value = 'ready'
    return false
  }

  function openBox(id: Id) {
    boxId.value = id
    empty()
    return loadBox()
  }
  watch(mode, () => void loadBox())

  /** Also asks for the group-buy when it has never come: without it nobody has any tools. */
  function refresh() {
    if (!group.data.value) void group.reload()
    return loadBoxes()
  }
  void loadBoxes()

  return {
    groupBuy: group.data,
    loadGroupBuy: group.reload,
    isManager,
    isCardMode,
    role,
    mode,
    boxes,
    boxId,
    box,
    openBox,
    findBox,
    columns,
    people,
    state,
    loadBox,
    holdGrid,
    readColumns,
    refresh,
    splits,
    splitRow,
    showSplit,
    readSplit,
  }
}

export type Schedule = ReturnType<typeof useSchedule>
