import { quietly } from '@/api/quietly'
import type { usePagedList } from './usePagedList'

interface ListTab {
  list: Pick<ReturnType<typeof usePagedList>, 'renew' | 'reset'>
}

/**
 * After a change that any of them may show. The one in view keeps its old rows until the new ones have come; the others
 * load on their next visit. Answers whether they came.
 */
export function renewLists(tabs: readonly ListTab[], { list: shown }: ListTab) {
  for (const { list } of tabs) if (list !== shown) list.reset()
  return quietly(shown.renew)
}
