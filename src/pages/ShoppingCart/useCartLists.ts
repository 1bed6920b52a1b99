import { shallowReactive } from 'vue'
import { selectShoppingCart, type CartBatch, type CartCard, type CartLine } from '@/api/shoppingCart'
import { fitQuantity, hindranceOf } from '@/commerce/cart/batchRules'
import { deleteFromCart } from '@/commerce/cart/deleteFromCart'
import { saveQuantity } from '@/commerce/cart/saveQuantity'
import { useCartQuantities } from '@/commerce/cart/useCartQuantities'
import { usePagedList } from '@/composables/usePagedList'
import { emitAppEvent, onAppEvent } from '@/platform/events'
import { usePage } from '@/platform/page'
import type { Id } from '@/utils/sameId'
import type { CartKind } from './cartKinds'

type OrderType = 1 | 2 | undefined

/** The cart's cards of one kind of shop, in as many lists as they are looked at in. What changes in one changes in all. */
export function useCartLists({ originType, open }: CartKind, orderTypes: readonly OrderType[]) {
  const { isOnTop } = usePage()
  const tabs = orderTypes.map((orderType) => {
    const list = usePagedList<CartCard>({
      load: (page, size) => selectShoppingCart({ page, size, originType, ...(orderType && { orderType }) }),
      keyOf: ({ originId }) => originId,
    })
    /** The batches that are ticked here, by their ids. */
    const ticks = shallowReactive(new Set<string>())
    return { list, ticks }
  })

  /** A card without batches goes. An answer that is still on its way may not know of the change: it is asked anew. */
  function changeBatches(change: (batch: CartBatch) => CartBatch | undefined) {
    const isReading = tabs.some(({ list }) => list.loading.value)
    for (const { list } of tabs) {
      for (const { originId, groupListDto } of list.rows.value) {
        const left = groupListDto.flatMap((batch) => change(batch) ?? [])
        if (left.length) list.change(originId, { groupListDto: left })
        else list.remove(originId)
      }
    }
    if (isReading) void renew()
  }

  const changeLines = (change: (line: CartLine) => CartLine) =>
    changeBatches((batch) => ({ ...batch, shoppingCartDto: batch.shoppingCartDto.map(change) }))

  /** Answers whether that has been done. */
  async function removeBatches(batchIds: Id[]) {
    const isDone = await deleteFromCart({ originType, batchIds }, renew)
    if (isDone) changeBatches((batch) => (batchIds.includes(batch.batchId) ? undefined : batch))
    return isDone
  }

  /** Reads again what has been read; the old cards stay until the new ones are there. */
  async function renew() {
    await Promise.all(tabs.map(({ list }) => (list.loaded.value || list.loading.value ? list.renew() : undefined)))
    // A shop that has closed meanwhile, or a goods that is gone, stops nobody from buying the rest.
    for (const { list, ticks } of tabs) {
      for (const { originStatus, groupListDto } of list.rows.value) {
        const lost = groupListDto.filter((batch) => originStatus !== open || batch.shoppingCartDto.some(hindranceOf))
        for (const { batchId } of lost) ticks.delete(String(batchId))
      }
    }
  }

  onAppEvent('cart-outdated', () => void renew())

  const quantities = useCartQuantities({
    update: saveQuantity,
    fit: fitQuantity,
    saved(lines, quantity) {
      const { batchId } = lines[0]!
      changeLines((line) => (line.batchId === batchId ? { ...line, quantity } : line))
      if (!isOnTop()) emitAppEvent('cart-outdated')
    },
    lost: renew,
    remove: ([line]) => removeBatches([line!.batchId]),
  })

  return { tabs, renew, removeBatches, changeLines, ...quantities }
}

export type CartLists = ReturnType<typeof useCartLists>
export type CartTab = CartLists['tabs'][number]
