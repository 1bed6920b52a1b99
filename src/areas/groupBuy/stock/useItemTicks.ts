import { shallowReactive } from 'vue'
import type { PendingDelivery, StockedOrder } from '@/api/grouponPendingDelivery'

/** Kept goods that are ticked to be sent: one by one, by order, or all that stand together. */
export function useItemTicks() {
  const ids = shallowReactive(new Set<string>())
  const isTicked = ({ id }: PendingDelivery) => ids.has(String(id))

  return {
    isTicked,
    /** Also of a block without goods: nothing in it is left out. */
    areTicked: (items: readonly PendingDelivery[]) => items.every(isTicked),
    set(items: readonly PendingDelivery[], on: boolean) {
      for (const { id } of items) {
        if (on) ids.add(String(id))
        else ids.delete(String(id))
      }
    },
    clear: () => ids.clear(),
  }
}

export type ItemTicks = ReturnType<typeof useItemTicks>

export const itemsIn = (orders: readonly StockedOrder[] | null | undefined) =>
  (orders ?? []).flatMap((order) => order.pendingDeliveryDto ?? [])
