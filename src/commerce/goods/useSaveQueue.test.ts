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

type Stored = ReturnType<typeof shop>['state']['stored']

/** The record in a list that the server sent as it is now, and that arrives after `meanwhile`. */
async function listed(read: ReturnType<typeof shop>['queue']['read'], stored: Stored, meanwhile?: () => unknown) {
  const data = [{ ...stored }]
  const answer = await read(async () => {
    await meanwhile?.()
    return { code: 200, success: true, message: '', data }
  })
  return answer.data[0]!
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
  expect((await listed(queue.read, state.stored)).price).toBe('20.00')

  state.refuses = false
  const second = queue.change(7, { name: '银河徽章' })
  await answer()
  expect(await second).toBe(true)
  expect(state.stored).toMatchObject({ name: '银河徽章', price: '20.00' })
  expect(queue.hasFailed(7)).toBe(false)
})

test('shows no older value when a list arrives late', async () => {
  const { state, queue, answer } = shop()
  const row = await listed(queue.read, state.stored, () => {
    void answer()
    return queue.change(7, { price: '20.00' })
  })
  expect(state.stored.price).toBe('20.00')
  expect(row.price).toBe('20.00')
})
