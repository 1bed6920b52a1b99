import { quietly } from '@/api/quietly'
import type { usePagedList } from './usePagedList'

type List = Pick<ReturnType<typeof usePagedList>, 'renew' | 'reset'>

/**
 * After a change that any of them may show. The one in view keeps its old rows until the new ones have come; the others
 * load on their next visit. Answers whether they came.
 */
export function renewLists(lists: readonly List[], shown: List) {
  for (const list of lists) if (list !== shown) list.reset()
  return quietly(shown.renew)
}
