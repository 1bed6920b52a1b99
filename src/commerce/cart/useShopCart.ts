import { computed, ref } from 'vue'
import { toastTimeout } from '@/api/reasonText'
import { selectShoppingCart, type CartBatch, type CartLine, type ShopKind } from '@/api/shoppingCart'
import { emitAppEvent, onAppEvent } from '@/platform/events'
import { toast } from '@/platform/messages'
import { onPageRetry, usePage } from '@/platform/page'
import { getAccessToken } from '@/stores/session'
import type { Id } from '@/utils/sameId'
import { costOf, fitDroppedStock, fitQuantity, isOverStock, linesIn, piecesIn } from './batchRules'
import { deleteFromCart } from './deleteFromCart'
import { saveQuantity } from './saveQuantity'
import { useCartQuantities } from './useCartQuantities'

/**
 * What the user has chosen in one shop. Guests have chosen nothing. `keepsLines`: nothing is taken out of it singly, and
 * 0 becomes the start quantity.
 */
export function useShopCart(originType: ShopKind, originId: Id, { keepsLines = false } = {}) {
  const { isOnTop } = usePage()
  const batches = ref<CartBatch[]>([])
  const state = ref<'loading' | 'ready' | 'failed'>('loading')
  let requestId = 0
  let underWay = 0
  let reading = Promise.resolve(true)

  const reload = () => (reading = read())

  /** Answers whether it came. That to an older question is dropped: it may not know of the last goods. */
  async function read() {
    const asked = ++requestId
    if (!getAccessToken()) {
      batches.value = []
      state.value = 'ready'
      return true
    }
    underWay++
    if (state.value === 'failed') state.value = 'loading'
    const answer = await selectShoppingCart({ originType, originId }).catch(toastTimeout)
    underWay--
    if (answer && asked === requestId) batches.value = answer.data?.[0]?.groupListDto ?? []
    if (answer) state.value = 'ready'
    else if (state.value === 'loading') state.value = 'failed'
    return Boolean(answer)
  }

  onAppEvent('cart-outdated', () => void reload())
  onPageRetry(() => state.value === 'failed' && reload())
  // Whoever uses the phone next sees nobody else's goods.
  onAppEvent('logout', () => void reload())

  const withBatch = (line: CartLine) =>
    batches.value.find(({ batchId }) => batchId === line.batchId)?.shoppingCartDto ?? [line]

  /** Takes a batch out, or all of them. Answers whether that has been done. */
  async function remove(batchId?: Id, done = '') {
    const what = batchId === undefined ? { originId } : { batchIds: [batchId] }
    if (!(await deleteFromCart({ originType, ...what }, reload))) return false
    batches.value = batches.value.filter((batch) => batchId !== undefined && batch.batchId !== batchId)
    if (done) toast(done)
    if (isOnTop()) void reload()
    else emitAppEvent('cart-outdated')
    return true
  }

  const quantities = useCartQuantities({
    update: saveQuantity,
    // Lowered to nothing, the batch goes without a word.
    fit: (lines, wanted) =>
      isOverStock(lines)
        ? fitDroppedStock(lines, keepsLines ? Math.max(wanted, 1) : wanted)
        : (wanted > 0 || keepsLines ? fitQuantity : fitDroppedStock)(lines, wanted),
    saved(lines, quantity) {
      // The cart may have been read again since they were chosen.
      for (const line of withBatch(lines[0]!)) line.quantity = quantity
      // Whoever has gone on at once looks at a cart that was read too early.
      if (!isOnTop()) emitAppEvent('cart-outdated')
      else if (underWay) void reload()
    },
    lost: reload,
    remove: ([line]) => remove(line!.batchId),
  })

  const { quantityOf } = quantities

  /** Before an order: goods that were added a moment ago belong to it, too. */
  async function flush() {
    return ((await reading) || (await reload())) && quantities.flush()
  }

  const count = computed(() => piecesIn(batches.value, quantityOf))
  const sum = computed(() => costOf(batches.value, quantityOf))
  const lines = computed(() => linesIn(batches.value))

  return {
    keepsLines,
    batches,
    state,
    lines,
    count,
    sum,
    quantityOf,
    choose: (line: CartLine, quantity: number) => quantities.choose(withBatch(line), quantity),
    flush,
    reload,
    /** What lies there is known, as far as the line allows. */
    isRead: () => reading,
    removeBatch: (line: CartLine, done: string) => remove(line.batchId, done),
    clear: (done: string) => remove(undefined, done),
  }
}

export type ShopCart = ReturnType<typeof useShopCart>
