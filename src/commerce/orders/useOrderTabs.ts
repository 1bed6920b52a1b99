import { computed } from 'vue'
import type { ApiResponse } from '@/api/request'
import type { PageQuery } from '@/api/paging'
import { renewLists } from '@/composables/renewLists'
import { usePagedList } from '@/composables/usePagedList'
import { useTabbedLists } from '@/composables/useTabbedLists'
import type { Id } from '@/utils/sameId'

const pageSize = 10

interface OrderTab {
  title: string
  /** Null shows all of them. */
  status: number | null
}

/** Somebody's orders by their state. An order that moves on leaves its tab; the one it goes to is read anew. */
export function useOrderTabs<Order extends { id: Id; status: number }>({
  tabs,
  shows = () => true,
  select,
}: {
  tabs: readonly OrderTab[]
  /** Whether a tab is there now. */
  shows?: (tab: OrderTab) => boolean
  select: (query: PageQuery & { status: number | null }) => Promise<ApiResponse<Order[]>>
}) {
  const lists = tabs.map(({ title, status }) => {
    const readPage = (page: number) => select({ page, size: pageSize, status })
    return { title, status, pageSize, readPage, list: usePagedList<Order>({ load: readPage, size: pageSize }) }
  })
  const tabbed = useTabbedLists(computed(() => lists.filter(shows)))

  /** An order has come to a tab. The newest stand on top: where it belongs, only the server knows. */
  const readAnew = (list: (typeof lists)[number]['list']) =>
    void (list === tabbed.tab.value.list ? list.renew() : list.reset())

  /** Shows an order as it is by now, wherever it stands. */
  function change(id: Id, part: Partial<Order>) {
    for (const { status, list } of lists) {
      const belongs = status === null || part.status === undefined || status === part.status
      if (!belongs) list.remove(id)
      else if (status !== null && part.status !== undefined && !list.find(id)) readAnew(list)
      else list.change(id, part)
    }
  }

  /**
   * Shows what a seller has just done to an order, where they see it: it leaves its tab with the next reload. The tab
   * that it goes to reads it; where that shows now, all stays in place.
   */
  function patch(id: Id, part: Partial<Order>) {
    for (const { status, list } of lists) {
      const known = list.find(id)
      list.change(id, part)
      if (status === null || part.status === undefined) continue
      const [was, is] = [known?.status === status, part.status === status]
      if (known && was !== is) list.shift(was ? 1 : -1)
      else if (!known && is) readAnew(list)
    }
  }

  /** After a change to many: the current tab shows its old rows until the new ones have come. */
  async function renewAll() {
    const shown = tabbed.tab.value.list
    await renewLists(lists, tabbed.tab.value)
    if (!shown.failed.value) return
    // What the old rows say is no longer true: whoever believes them does it all a second time.
    shown.reset()
    await shown.refresh()
  }

  const remove = (id: Id) => {
    for (const { list } of lists) list.remove(id)
  }

  return { ...tabbed, change, patch, remove, renewAll }
}
