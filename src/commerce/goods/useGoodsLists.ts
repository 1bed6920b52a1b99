import { computed, reactive, ref, shallowReactive, watch } from 'vue'
import { usePagedList } from '@/composables/usePagedList'
import { useRecord } from '@/composables/useRecord'
import { shelf } from '@/utils/codes'
import { sameId, type Id } from '@/utils/sameId'
import type { GoodsShelfSettings, ShelfGoods } from './goodsShelfSettings'
import { useSaveQueue } from './useSaveQueue'

export type GoodsList<Row extends ShelfGoods> = ReturnType<typeof usePagedList<Row>>

export type Side = (typeof shelf)[keyof typeof shelf]
export const sides: Side[] = [shelf.onSale, shelf.waiting]

/** The goods of a shop, on sale and waiting, by category; their fields are edited in place. */
export function useGoodsLists<Row extends ShelfGoods>(
  shopId: Id,
  settings: Pick<GoodsShelfSettings<Row>, 'pageSize' | 'shortBelow' | 'categories' | 'select' | 'read' | 'update'>,
) {
  type List = GoodsList<Row>

  const side = ref<Side>(shelf.onSale)
  const { data: categories, state, reason, reload: reloadCategories } = useRecord(() => settings.categories(shopId))
  const chosen = reactive<Record<Side, Id | undefined>>({ 1: undefined, 2: undefined })
  const lists = shallowReactive(new Map<string, List>())
  const queue = useSaveQueue<Row>({
    read: async (id) => (await settings.read(id)).data,
    save: settings.update,
    // What is bound to it has saves of its own.
    show: ({ bundlingGoods: _bound, ...row }) => {
      for (const list of lists.values()) patch(list, row.id, row as unknown as Partial<Row>)
    },
  })

  const categoryIndex = (of: Side) => Math.max(categories.value?.findIndex(({ id }) => sameId(id, chosen[of])) ?? 0, 0)
  const categoryOf = (of: Side) => categories.value?.[categoryIndex(of)]

  function listOf(of: Side, typeId: Id): List {
    const key = `${of} ${typeId}`
    const list = lists.get(key) ?? createList(of, typeId)
    lists.set(key, list)
    return list
  }

  const createList = (status: Side, typeId: Id) =>
    usePagedList<Row>({
      load: (page, size) => queue.read(() => settings.select({ shopId, typeId, status, page, size })),
      size: settings.pageSize,
      shortBelow: settings.shortBelow,
    })

  const listInView = computed(() => {
    const category = categoryOf(side.value)
    return category && listOf(side.value, category.id)
  })
  watch(listInView, (list) => list && !list.loaded.value && void list.refresh(), { immediate: true })

  /** After changes elsewhere. Rows, category and place stay as they are until the answers have come. */
  async function reload() {
    // First: the goods of a price-adjusted group-buy are read by the averages of their boxes.
    await reloadCategories()
    const inView = sides.map((of) => categoryOf(of)).map((category, at) => category && listOf(sides[at]!, category.id))
    for (const list of lists.values()) {
      if (!inView.includes(list)) list.reset()
      else if (list.loaded.value || list === listInView.value) void list.renew()
    }
  }

  /** Changes a row wherever it stands, also within its main goods. */
  function patch(list: List, id: Id, part: Partial<Row>) {
    list.map((row) => {
      if (sameId(row.id, id)) return { ...row, ...part }
      if (!row.bundlingGoods?.some((bound) => sameId(bound.id, id))) return row
      return { ...row, bundlingGoods: row.bundlingGoods.map((one) => (sameId(one.id, id) ? { ...one, ...part } : one)) }
    })
  }

  function save(list: List, id: Id, part: Partial<Row>, pieces?: number) {
    patch(list, id, part)
    return queue.change(id, part, pieces)
  }

  function saveSoon(list: List, id: Id, part: Partial<Row>) {
    patch(list, id, part)
    queue.changeSoon(id, part)
  }

  const hasFailed = ({ id, bundlingGoods }: Row): boolean =>
    queue.hasFailed(id) || Boolean(bundlingGoods?.some(hasFailed))

  /** Whether the server has everything that shows. A save that came after a batch would put the old figures back. */
  async function settleInView() {
    await queue.settleAll()
    return !listInView.value?.rows.value.some(hasFailed)
  }

  return {
    side,
    categories,
    state,
    reason,
    chosen,
    reloadCategories,
    categoryIndex,
    categoryOf,
    listOf,
    reload,
    patch,
    save,
    saveSoon,
    settle: queue.settle,
    settleAll: queue.settleAll,
    settleInView,
    forget: queue.forget,
    hasFailed: queue.hasFailed,
    hasUnsaved: queue.hasUnsaved,
    sending: queue.sending,
  }
}
