import { computed, ref, watch } from 'vue'
import type { GoodsCategory } from '@/api/goods'
import type { PageQuery } from '@/api/paging'
import type { ApiResponse } from '@/api/request'
import { usePagedList } from '@/composables/usePagedList'
import { useRecord } from '@/composables/useRecord'
import type { Id } from '@/utils/sameId'

/** One list that shows the goods of the chosen category; a late answer of another one is dropped. */
export function useCategoryGoods<Row extends { id: Id }>(calls: {
  categories: () => Promise<ApiResponse<GoodsCategory[]>>
  select: (query: PageQuery & { typeId?: Id }) => Promise<ApiResponse<Row[]>>
  /** Goods that belong to no category are listed too, where there is none. */
  withoutCategory?: boolean
}) {
  const { data: categories, state, reason, reload } = useRecord(calls.categories)
  const current = ref(0)
  const typeId = computed(() => categories.value?.[current.value]?.id)

  const list = usePagedList<Row>({
    load: (page, size) => calls.select({ page, size, ...(typeId.value !== undefined && { typeId: typeId.value }) }),
    emptyFirst: true,
  })
  watch([state, typeId], () => {
    if (state.value === 'ready' && (typeId.value !== undefined || calls.withoutCategory)) void list.refresh()
  })

  return {
    names: computed(() => categories.value?.map(({ name }) => name) ?? []),
    current,
    list,
    /** Until the categories are there; then the list's own. */
    state: computed(() => {
      if (state.value !== 'ready') return state.value
      return categories.value?.length || calls.withoutCategory ? list.state.value : 'empty'
    }),
    reason: computed(() => (state.value === 'failed' ? reason.value : list.reason.value)),
    retry: () => (state.value === 'failed' ? reload() : list.refresh()),
  }
}
