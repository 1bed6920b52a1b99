import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { CartLine } from '@/api/shoppingCart'
import { TransportError, transportCodes } from '@/platform/http'
import { chanceFrom } from '../../../server/core/chance'
import { fitQuantity } from './batchRules'
import { useCartQuantities } from './useCartQuantities'

vi.mock('@/platform/messages', () => ({ toast: () => undefined }))
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/** Two goods in a cart, behind a line on which answers come late, are refused or get lost. */
function shopFor(seed: number) {
  const chance = chanceFrom(seed)
  const stored = new Map([1, 2].map((id) => [id, 1]))
  const lines = [1, 2].map((id) => ({ id, batchId: id, quantity: 1, residue: 50 }) as CartLine)
  const later = () => new Promise((resolve) => setTimeout(resolve, chance.between(5, 2000)))
  const sent = { count: 0 }

  const cart = useCartQuantities({
    fit: fitQuantity,
    async update([line], quantity) {
      const fate = chance.random()
      sent.count++
      await later()
      if (fate < 0.1) throw '商品已下架'
      stored.set(Number(line!.id), quantity)
      if (fate < 0.2) throw new TransportError(transportCodes.timeout, 'timeout')
      await later()
    },
    saved: (some, quantity) => some.forEach((line) => (line.quantity = quantity)),
    lost: () => lines.forEach((line) => (line.quantity = stored.get(Number(line.id))!)),
    remove: async () => false,
  })
  return { chance, stored, lines, cart, sent }
}

it('lets nobody to the till unless the server has every quantity that shows', async () => {
  let passed = 0
  for (let seed = 1; seed <= 300; seed++) {
    const { chance, stored, lines, cart } = shopFor(seed)
    for (let taps = chance.between(1, 12); taps > 0; taps--) {
      const line = chance.pick(lines)
      cart.choose([line], chance.between(1, 9))
      await vi.advanceTimersByTimeAsync(chance.pick([0, 20, 300, 600, 3000]))
    }
    const isReady = cart.flush()
    await vi.advanceTimersByTimeAsync(60_000)
    const shown = lines.map((line) => cart.quantityOf(line))
    if (await isReady) {
      passed++
      expect(shown, `seed ${seed}`).toEqual([...stored.values()])
    }
  }
  expect(passed).toBeGreaterThan(150)
})

it('sends ten quick taps as one update', async () => {
  const { lines, cart, sent } = shopFor(3)
  for (let quantity = 2; quantity < 12; quantity++) {
    cart.choose([lines[0]!], quantity)
    expect(cart.quantityOf(lines[0]!)).toBe(quantity)
    await vi.advanceTimersByTimeAsync(80)
  }
  await vi.advanceTimersByTimeAsync(10_000)
  expect(sent.count).toBe(1)
})
