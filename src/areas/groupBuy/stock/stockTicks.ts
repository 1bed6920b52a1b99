import { shallowReactive } from 'vue'
import type { PendingDelivery, StockedOrder } from '@/api/grouponPendingDelivery'
import type { Id } from '@/utils/sameId'

function ticksBy<Row>(idOf: (row: Row) => Id, rowsOf: (orders: readonly StockedOrder[]) => readonly Row[]) {
  const ids = shallowReactive(new Set<string>())
  const isTicked = (row: Row) => ids.has(String(idOf(row)))

  return {
    isTicked,
    /** Also of a block without goods: nothing in it is left out. */
    areTicked: (rows: readonly Row[]) => rows.every(isTicked),
    set(rows: readonly Row[], on: boolean) {
      for (const row of rows) {
        if (on) ids.add(String(idOf(row)))
        else ids.delete(String(idOf(row)))
      }
    },
    /** Forgets what is not among these any more. */
    keep(orders: readonly StockedOrder[]) {
      const left = new Set(rowsOf(orders).map((row) => String(idOf(row))))
      for (const id of ids) if (!left.has(id)) ids.delete(id)
    },
    clear: () => ids.clear(),
  }
}

/** Kept goods that are ticked to be sent: one by one, by order, or all that stand together. */
export const useItemTicks = () => ticksBy<PendingDelivery>(({ id }) => id, itemsIn)
/** Orders that are ticked as a whole. */
export const useOrderTicks = () =>
  ticksBy<StockedOrder>(
    ({ orderId }) => orderId,
    (orders) => orders,
  )

export type ItemTicks = ReturnType<typeof useItemTicks>
export type OrderTicks = ReturnType<typeof useOrderTicks>

export const itemsIn = (orders: readonly StockedOrder[] | null | undefined) =>
  (orders ?? []).flatMap((order) => order.pendingDeliveryDto ?? [])
