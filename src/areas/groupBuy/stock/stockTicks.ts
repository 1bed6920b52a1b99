import { shallowReactive } from 'vue'
import type { PendingDelivery } from '@/api/grouponPendingDelivery'
import type { Id } from '@/utils/sameId'

/** The kept goods of an order. */
interface Kept {
  orderId?: Id
  pendingDeliveryDto: PendingDelivery[] | null
}

function ticksBy(idsOf: (order: Kept) => readonly Id[], byItem = false) {
  const ticked = shallowReactive(new Set<string>())
  const isTicked = (id: Id) => ticked.has(String(id))
  const idsIn = (orders: readonly Kept[]) => orders.flatMap(idsOf)
  function tick(ids: readonly Id[], on: boolean) {
    for (const id of ids) {
      if (on) ticked.add(String(id))
      else ticked.delete(String(id))
    }
  }

  return {
    byItem,
    isTicked,
    tick,
    /** Also of an order without goods: nothing in it is left out. */
    areTicked: (orders: readonly Kept[]) => idsIn(orders).every(isTicked),
    tickAll: (orders: readonly Kept[], on: boolean) => tick(idsIn(orders), on),
    tickedIn: (orders: readonly Kept[]) => idsIn(orders).filter(isTicked),
    /** Forgets what is not among these any more. */
    keep(orders: readonly Kept[]) {
      const left = new Set(idsIn(orders).map(String))
      for (const id of ticked) if (!left.has(id)) ticked.delete(id)
    },
    clear: () => ticked.clear(),
  }
}

/** Kept goods that are ticked to be sent: one by one, by order, or all that stand together. */
export const useItemTicks = () => ticksBy((order) => (order.pendingDeliveryDto ?? []).map(({ id }) => id), true)
/** Orders that are ticked as a whole. */
export const useOrderTicks = () => ticksBy(({ orderId }) => (orderId === undefined ? [] : [orderId]))

export type StockTicks = ReturnType<typeof ticksBy>
