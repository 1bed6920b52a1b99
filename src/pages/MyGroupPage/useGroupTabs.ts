/*
 * Builds a paged list per state of a group-buy and joins them into tabs. The caller's select does
 * the loading; the status bound to a tab is the sole difference between their queries.
 */
import type { GrouponRow } from '@/api/groupon'
import type { PageQuery } from '@/api/paging'
import type { ApiResponse } from '@/api/request'
import { usePagedList } from '@/composables/usePagedList'
import { useTabbedLists } from '@/composables/useTabbedLists'
import { groupBuyState } from '@/utils/codes'

/** Group-buys by how they stand. One that was called off shows among all of them only. */
export function useGroupTabs(
  titleOfAll: string,
  select: (query: PageQuery & { status?: number }) => Promise<ApiResponse<GrouponRow[]>>,
) {
  // Key order is tab order, so the caller's title comes first; its undefined status asks for no
  // particular state.
  const states: Record<string, number | undefined> = {
    [titleOfAll]: undefined,
    待开始: groupBuyState.waiting,
    进行中: groupBuyState.open,
    已下架: groupBuyState.takenDown,
    已截团: groupBuyState.closed,
  }
  const tabs = Object.entries(states).map(([title, status]) => ({
    title,
    list: usePagedList<GrouponRow>({ load: (page, size) => select({ page, size, status }) }),
  }))
  return { ...useTabbedLists(tabs, { emptyStays: true }), lists: tabs.map(({ list }) => list) }
}
