import { ref } from 'vue'
import type { PageQuery } from '@/api/paging'
import type { ApiResponse } from '@/api/request'
import { usePagedList } from '@/composables/usePagedList'
import { useTabbedLists } from '@/composables/useTabbedLists'
import type { Id } from '@/utils/sameId'

/** What the group-buy tab lists: sorted in three ways, narrowed down by one tag or kind. */
export function useListing<Row extends { id: Id }, Sort extends { title: string }>(
  sorts: readonly Sort[],
  load: (sort: Sort, filter: Id | null, page: PageQuery) => Promise<ApiResponse<Row[]>>,
) {
  const filter = ref<Id | null>(null)
  const tabs = sorts.map((sort) => ({
    title: sort.title,
    list: usePagedList<Row>({
      load: (page, size) => load(sort, filter.value, { page, size }),
      emptyFirst: true,
    }),
  }))
  const { titles, current, tab, refresh, swiping } = useTabbedLists(tabs)

  /** The other tabs start afresh when they are visited. */
  function applyFilter(id?: Id) {
    filter.value = id ?? null
    for (const { list } of tabs) list.reset()
    void refresh()
  }

  return { filter, applyFilter, titles, current, tab, refresh, swiping }
}
