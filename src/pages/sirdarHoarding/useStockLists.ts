/*
 * Builds three paged lists of kept goods, by groupon, by user and by order, each with its own
 * ticks and folds. One key function per list serves both the paging and the folds, so a row is the
 * same row to both.
 */
import { shallowReactive } from 'vue'
import type { ApiResponse } from '@/api/request'
import {
  ownerSelectByDeliveryGrouponPendingDelivery,
  ownerSelectByGrouponGrouponPendingDelivery,
  ownerSelectByUserGrouponPendingDelivery,
} from '@/api/grouponPendingDelivery'
import { firstOrder, useOrderTicks } from '@/areas/groupBuy/stock/stockTicks'
import { usePagedList } from '@/composables/usePagedList'
import type { PageQuery } from '@/api/paging'
import type { Id } from '@/utils/sameId'

/** A list of kept goods; ticks and folds last until it is read anew. */
function stockList<Row extends object>(
  select: (page: PageQuery) => Promise<ApiResponse<Row[]>>,
  keyOf: (row: Row) => Id | undefined,
) {
  const list = usePagedList<Row>({ load: (page, size) => select({ page, size }), keyOf })
  const ticks = useOrderTicks()
  // Holds the keys of folded rows, so rows start open; rows without a key would share one state.
  const folds = shallowReactive(new Set<Id | undefined>())
  return {
    ...{ list, keyOf, ticks },
    isFolded: (row: Row) => folds.has(keyOf(row)),
    // Toggles: delete returns true for a folded row and stops there, while false lets add fold it.
    fold: (row: Row) => void (folds.delete(keyOf(row)) || folds.add(keyOf(row))),
    // Leaves the list's rows alone.
    forget() {
      ticks.clear()
      folds.clear()
    },
  }
}

/** What is kept for members who have not asked for it yet. */
export const useStockLists = () => ({
  byGroupon: stockList(ownerSelectByGrouponGrouponPendingDelivery, firstOrder),
  byUser: stockList(ownerSelectByUserGrouponPendingDelivery, firstOrder),
  byOrder: stockList(ownerSelectByDeliveryGrouponPendingDelivery, ({ orderId }) => orderId),
})
