import { expect, test } from 'vitest'
import { useSaveQueue } from './useSaveQueue'

/** A server with one record; its answers wait until the test lets them go. */
function shop() {
  const stored = { id: 7, name: '徽章', price: '18.00', residue: 100 }
  const waiting: (() => void)[] = []
  const state = { stored, saves: [] as string[], refuses: false }
  const queue = useSaveQueue({
    read: async () => ({ ...stored }),
    save: async (row: typeof stored) => {
      state.saves.push(`${row.name} ${row.price} ${row.residue}`)
      await new Promise<void>((resolve) => waiting.push(resolve))
      if (state.refuses) throw new Error('refused')
      Object.assign(stored, row)
    },
  })
  const answer = async () => {
    await expect.poll(() => waiting.length).toBeGreaterThan(0)
    waiting.shift()!()
  }
  return { state, queue, answer }
}

test('saves one after the other, each with what was changed since, over what was sold meanwhile', async () => {
  const { state, queue, answer } = shop()
  const done = queue.change(7, { name: '星空徽章' })
  await expect.poll(() => state.saves.length).toBe(1)
  void queue.change(7, { price: '20.00' })
  void queue.change(7, { name: '银河徽章' })
  expect(state.saves).toHaveLength(1)
  await answer()
  state.stored.residue = 70
  await answer()
  expect(await done).toBe(true)
  expect(state.saves).toEqual(['星空徽章 18.00 100', '银河徽章 20.00 70'])
})

test('keeps what failed, shows it, and sends it along with the next change', async () => {
  const { state, queue, answer } = shop()
  state.refuses = true
  const first = queue.change('7', { price: '20.00' })
  await answer()
  expect(await first).toBe(false)
  expect(queue.hasFailed(7)).toBe(true)
  expect(queue.withPending(state.stored).price).toBe('20.00')

  state.refuses = false
  const second = queue.change(7, { name: '银河徽章' })
  await answer()
  expect(await second).toBe(true)
  expect(state.stored).toMatchObject({ name: '银河徽章', price: '20.00' })
  expect(queue.hasFailed(7)).toBe(false)
})
