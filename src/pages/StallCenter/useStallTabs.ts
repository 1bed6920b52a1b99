import type { BoothQuery, BoothRow } from '@/api/booth'
import type { ApiResponse } from '@/api/request'
import { renewLists } from '@/composables/renewLists'
import { usePagedList } from '@/composables/usePagedList'
import { useTabbedLists } from '@/composables/useTabbedLists'
import { stallState } from '@/utils/codes'

const newestFirst = 2
const { waiting, open, closed, ended } = stallState

/** Stalls by how they stand; all of them come first. */
export function useStallTabs(
  states: Record<string, number>,
  select: (query: BoothQuery) => Promise<ApiResponse<BoothRow[]>>,
) {
  const tabOf = (title: string, statusList: number[]) => ({
    title,
    statusList,
    list: usePagedList<BoothRow>({ load: (page, size) => select({ page, size, orderBy: newestFirst, statusList }) }),
  })
  const all = [
    tabOf('全部', [waiting, open, closed, ended]),
    ...Object.entries(states).map(([title, status]) => tabOf(title, [status])),
  ]
  const tabbed = useTabbedLists(all)
  return {
    ...tabbed,
    lists: all.map(({ list }) => list),
    renew: () => renewLists(all, tabbed.tab.value),
    ofState: (status: number) => all.slice(1).find(({ statusList }) => statusList[0] === status)?.list,
  }
}
