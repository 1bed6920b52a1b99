import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { CartLine } from '@/api/shoppingCart'
import { TransportError, transportCodes } from '@/platform/http'
import { chanceFrom } from '../../../server/core/chance'
import { fitQuantity } from './batchRules'
import { useCartQuantities } from './useCartQuantities'

vi.mock('@/platform/messages')
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/** Two goods in a cart, behind a line on which answers come late, are refused or get lost. */
function shopFor(seed: number) {
  const chance = chanceFrom(seed)
  const stored = new Map([1, 2].map((id) => [id, 1]))
  const lines = [1, 2].map((id) => ({ id, batchId: id, quantity: 1, residue: 50 }) as CartLine)
  /** What was chosen last, unless it was refused or nobody knows. */
  const wished = new Map<number, number>()
  const later = () => new Promise((resolve) => setTimeout(resolve, chance.between(5, 2000)))
  const show = (id: number, quantity: number) => (lines[id - 1] = { ...lines[id - 1]!, quantity })
  const sent = { count: 0 }

  const cart = useCartQuantities({
    fit: fitQuantity,
    async update([line], quantity) {
      const fate = chance.random()
      const id = Number(line!.id)
      sent.count++
      await later()
      if (fate < 0.2 && wished.get(id) === quantity) wished.delete(id)
      if (fate < 0.1) throw '商品已下架'
      stored.set(id, quantity)
      if (fate < 0.2) throw new TransportError(transportCodes.timeout, 'timeout')
      await later()
    },
    saved: ([line], quantity) => void show(Number(line!.id), quantity),
    async lost() {
      await later()
      for (const [id, quantity] of stored) show(id, quantity)
    },
    remove: async () => false,
  })

  function choose(id: number, quantity: number) {
    wished.set(id, quantity)
    cart.choose([lines[id - 1]!], quantity)
  }
  return { chance, stored, wished, lines, cart, choose, sent }
}

it('lets nobody to the till unless the server has every quantity that shows', async () => {
  let passed = 0
  for (let seed = 1; seed <= 300; seed++) {
    const { chance, stored, wished, lines, cart, choose } = shopFor(seed)
    for (let taps = chance.between(1, 12); taps > 0; taps--) {
      choose(chance.between(1, 2), chance.between(1, 9))
      await vi.advanceTimersByTimeAsync(chance.pick([0, 20, 300, 600, 3000]))
    }
    const isReady = cart.flush()
    await vi.advanceTimersByTimeAsync(60_000)
    const shown = lines.map((line) => cart.quantityOf(line))
    if (await isReady) {
      passed++
      expect(shown, `seed ${seed}`).toEqual([...stored.values()])
      for (const [id, quantity] of wished) expect(shown[id - 1], `seed ${seed}`).toBe(quantity)
    }
  }
  expect(passed).toBeGreaterThan(150)
})

it('stops at the till when a quantity that is on its way gets refused', async () => {
  const line = { id: 1, batchId: 1, quantity: 1, residue: 50 } as CartLine
  const refuse = () => new Promise((_, reject) => setTimeout(reject, 2000, '商品已下架'))
  const none = () => undefined
  const cart = useCartQuantities({
    update: refuse,
    fit: fitQuantity,
    saved: none,
    lost: none,
    remove: async () => false,
  })
  cart.choose([line], 3)
  await vi.advanceTimersByTimeAsync(1000)
  const isReady = cart.flush()
  await vi.advanceTimersByTimeAsync(3000)
  expect(await isReady).toBe(false)
})

it('sends ten quick taps as one update', async () => {
  const { lines, cart, choose, sent } = shopFor(3)
  for (let quantity = 2; quantity < 12; quantity++) {
    choose(1, quantity)
    expect(cart.quantityOf(lines[0]!)).toBe(quantity)
    await vi.advanceTimersByTimeAsync(80)
  }
  await vi.advanceTimersByTimeAsync(10_000)
  expect(sent.count).toBe(1)
})
