import { shallowReactive, watch } from 'vue'
import type { StockedOrder } from '@/api/grouponPendingDelivery'
import type { PageQuery } from '@/api/paging'
import type { ApiResponse } from '@/api/request'
import { usePagedList } from '@/composables/usePagedList'
import type { Id } from '@/utils/sameId'
import type { StockTicks } from './stockTicks'

/** One order, or those that stand together: of a group-buy, a leader or a member. */
type StockRow = StockedOrder | { deliveryOrderGroupDto: StockedOrder[] | null }

export const ordersIn = (row: StockRow) => ('deliveryOrderGroupDto' in row ? (row.deliveryOrderGroupDto ?? []) : [row])

/** A group has no id of its own, but an order stands in one group only. */
export const keyOf = (row: StockRow) => ordersIn(row)[0]?.orderId

/** A list of kept goods, with what is ticked and folded in it until it is read anew. */
export function useStockList<Row extends StockRow>(
  select: (query: PageQuery) => Promise<ApiResponse<Row[]>>,
  ticks: StockTicks,
  { foldedAtFirst = false } = {},
) {
  const list = usePagedList<Row>({ load: (page, size) => select({ page, size }), keyOf })
  watch(list.rows, (rows) => ticks.keep(rows.flatMap(ordersIn)))

  const turned = shallowReactive(new Set<Id | undefined>())
  return {
    list,
    ticks,
    isFolded: (row: Row) => turned.has(keyOf(row)) !== foldedAtFirst,
    fold: (row: Row) => void (turned.delete(keyOf(row)) || turned.add(keyOf(row))),
    forget() {
      ticks.clear()
      turned.clear()
    },
  }
}
