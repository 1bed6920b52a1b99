import { shallowReactive } from 'vue'
import { toastTimeout } from '@/api/reasonText'
import type { CartLine } from '@/api/shoppingCart'
import { toast } from '@/platform/messages'
import type { FittedQuantity } from './batchRules'

interface Change {
  lines: CartLine[]
  quantity: number
  /** An older quantity was on its way: what the lines say may not be what the server has. */
  isBehind: boolean
  timer?: ReturnType<typeof setTimeout>
}

interface Settings {
  update: (lines: CartLine[], quantity: number) => Promise<unknown>
  fit: (lines: readonly CartLine[], wanted: number) => FittedQuantity
  /** The server has taken a quantity. */
  saved: (lines: CartLine[], quantity: number) => void
  /** It has refused one, or nobody knows: the cart is to be read again. */
  lost: () => unknown
  /** A batch of which none are left. Answers whether it is gone. */
  remove: (lines: CartLine[]) => Promise<boolean>
}

/** The stepper has been still for that long, in ms. */
const stillness = 500

/** The carts with a quantity that may not have arrived. Their pages may be covered or closed by now. */
const unsettled = new Set<() => Promise<boolean>>()

/** Before goods are ordered or added: everything chosen, on whichever page, must have arrived as it shows. */
export const flushQuantities = async () => (await Promise.all([...unsettled].map((flush) => flush()))).every(Boolean)

/**
 * What the user chooses shows at once on every line of a batch and reaches the server when the stepper is still: one
 * update under way a batch, the newest quantity next.
 */
export function useCartQuantities({ update, fit, saved, lost, remove }: Settings) {
  const changes = shallowReactive(new Map<string, Change>())
  const underWay = new Map<string, Promise<boolean>>()

  const quantityOf = ({ batchId, quantity }: CartLine) => changes.get(String(batchId))?.quantity ?? quantity

  function choose(lines: CartLine[], quantity: number) {
    const key = String(lines[0]!.batchId)
    clearTimeout(changes.get(key)?.timer)
    const timer = setTimeout(() => void save(key), stillness)
    changes.set(key, { lines, quantity, isBehind: underWay.has(key), timer })
    unsettled.add(flush)
  }

  /** Answers whether the server now has what the user has chosen. */
  async function save(key: string): Promise<boolean> {
    const isSaved = await underWay.get(key)
    const change = changes.get(key)
    if (!change) return isSaved ?? true
    if (underWay.has(key)) return save(key)
    clearTimeout(change.timer)
    const sending = send(key, change)
    underWay.set(key, sending)
    try {
      return await sending
    } finally {
      underWay.delete(key)
      if (!changes.size && !underWay.size) unsettled.delete(flush)
    }
  }

  async function send(key: string, change: Change) {
    const { lines } = change
    const { quantity, says } = fit(lines, change.quantity)
    for (const text of says) toast(text)
    const forget = () => void (changes.get(key) === change && changes.delete(key))
    if (!quantity) {
      const isGone = await remove(lines)
      forget()
      return isGone && !says.length
    }
    const shown = { ...change, quantity }
    if (quantity !== change.quantity) changes.set(key, (change = shown))
    if (!change.isBehind && lines.every((line) => line.quantity === quantity)) {
      forget()
      return !says.length
    }
    try {
      await update(lines, quantity)
    } catch (reason) {
      // Refused or without an answer, it is the server's to say what lies there.
      forget()
      toastTimeout(reason)
      await lost()
      return false
    }
    saved(lines, quantity)
    forget()
    return !says.length
  }

  const flush = async () =>
    (await Promise.all([...new Set([...changes.keys(), ...underWay.keys()])].map(save))).every(Boolean)

  return { quantityOf, choose, flush: flushQuantities }
}
