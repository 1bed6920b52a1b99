import { expect, test } from 'vitest'
import { usePagedList } from '@/composables/usePagedList'
import { openDialog, toastText } from '@/platform/messages'
import { useSaveQueue } from './useSaveQueue'

/** A server with one record, and the list that shows it. Saves and lists wait until the test lets them go. */
function shop() {
  const stored = { id: 7, name: '徽章', price: '18.00', residue: 100 }
  const waiting: (() => void)[] = []
  const hold = () => new Promise<void>((resolve) => waiting.push(resolve))
  const state = { stored, saves: [] as string[], refuses: false }
  const openPage = () =>
    useSaveQueue({
      read: async () => ({ ...stored }),
      save: async (row: typeof stored) => {
        state.saves.push(`${row.name} ${row.price} ${row.residue}`)
        await hold()
        if (state.refuses) throw new Error('refused')
        Object.assign(stored, row)
      },
      show: (row) => list.change(row.id, row),
    })
  const queue = openPage()
  async function select() {
    const data = [{ ...stored }]
    await hold()
    return { code: 200, success: true, message: '', data }
  }
  const list = usePagedList<typeof stored>({ load: () => queue.read(select) })
  /** Lets go what was asked last. */
  const answer = async () => {
    await expect.poll(() => waiting.length).toBeGreaterThan(0)
    waiting.pop()!()
  }
  return { state, openPage, queue, list, answer }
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

test('who leaves is asked once, until the last of their changes has arrived', async () => {
  const { state, queue, answer } = shop()
  void queue.change(7, { price: '20.00' })
  await expect.poll(() => state.saves.length).toBe(1)
  void queue.change(7, { name: '银河徽章' })
  const asked = queue.sending.ask(queue.hasUnsaved, { text: '有修改还没有保存，确定离开吗？' })
  await answer()
  await expect.poll(() => state.saves.length).toBe(2)
  expect(openDialog.value?.text).toBe('正在提交，离开后仍会生效')
  await answer()
  expect(await asked).toMatchObject({ dismissed: true })
  expect(queue.hasUnsaved()).toBe(false)
})

test('a list and a change wait for the change that a page has left on its way', async () => {
  const { state, openPage, queue, answer } = shop()
  void queue.change(7, { price: '15.00' })
  await expect.poll(() => state.saves.length).toBe(1)
  const next = openPage()
  const shown = next.read(async () => ({ code: 200, success: true, message: '', data: [{ ...state.stored }] }))
  const done = next.change(7, { name: '银河徽章' })
  await answer()
  expect((await shown).data).toMatchObject([{ price: '15.00' }])
  await answer()
  expect(await done).toBe(true)
  expect(state.stored).toMatchObject({ name: '银河徽章', price: '15.00' })
})

test('keeps what failed, shows it, and sends it along with the next change', async () => {
  const { state, queue, list, answer } = shop()
  state.refuses = true
  const first = queue.change('7', { price: '20.00' })
  await answer()
  expect(await first).toBe(false)
  expect(queue.hasFailed(7)).toBe(true)
  expect(queue.hasUnsaved()).toBe(true)
  const shown = list.refresh()
  await answer()
  await shown
  expect(list.find(7)!.price).toBe('20.00')

  state.refuses = false
  const second = queue.change(7, { name: '银河徽章' })
  await answer()
  expect(await second).toBe(true)
  expect(state.stored).toMatchObject({ name: '银河徽章', price: '20.00' })
  expect(queue.hasFailed(7)).toBe(false)
})

test('shows what is there after a save, also when an older list arrives late', async () => {
  const { state, queue, list, answer } = shop()
  const early = list.refresh()
  await answer()
  await early
  state.stored.residue = 70
  const late = list.renew()
  const saved = queue.change(7, { residue: 120 }, 20)
  await expect.poll(() => state.saves).toEqual(['徽章 18.00 90'])
  await answer()
  await answer()
  await Promise.all([late, saved])
  expect(list.find(7)!.residue).toBe(90)
  expect(toastText.value).toBe('库存有变动，现为90')
})
