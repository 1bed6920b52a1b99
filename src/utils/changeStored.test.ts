/*
 * Checks changes to a list that the server keeps as one text, when they overlap, fail or are
 * written over. A small in-memory field stands for the server.
 */
import { expect, test } from 'vitest'
import { changeStored, storedList } from './changeStored'

test('changes made together, and what others have changed meanwhile, all stay', async () => {
  const [urgent, again, paid] = ['优先', '优先', '已核'].map((content) => ({ type: 0, content }))
  const order = { markContent: JSON.stringify([urgent, again]) }
  let isOffline = false
  const field = {
    read: async () => order.markContent,
    write: async (text: string) => {
      // The delay lets a second change read the old list, unless it waits for its turn.
      await new Promise((resolve) => setTimeout(resolve))
      if (isOffline) throw new Error('offline')
      order.markContent = text
    },
  }
  // The list grows to three entries, then loses one of the two equal ones.
  await Promise.all([changeStored(field, { add: paid }), changeStored(field, { remove: { type: 0, content: '优先' } })])
  expect(JSON.parse(order.markContent)).toEqual([urgent, paid])

  isOffline = true
  // A failed write doesn't reject: the answer carries the field as it was read again.
  expect(await changeStored(field, { remove: paid })).toEqual({ isDone: false, text: order.markContent })
  isOffline = false
  // Both changes go in one write, and paid isn't added twice.
  await changeStored(field, { remove: urgent }, { add: paid })
  expect(JSON.parse(order.markContent)).toEqual([paid])
})

test('what somebody else has written over in the same moment is sent once more', async () => {
  const [mine, theirs, old] = ['易碎', '先发', '优先'].map((content) => ({ type: 0, content }))
  // Adding: the first write leaves [old, theirs], mine is missing, so the change is applied again
  // to that list. Removing: old is back, so it is taken out once more.
  for (const [change, after] of [
    [{ add: mine }, [old, theirs, mine]],
    [{ remove: old }, [theirs]],
  ] as const) {
    let held = JSON.stringify([old])
    const written: string[] = []
    const write = async (text: string) => {
      // Theirs was made of the list as it had been.
      held = written.push(text) === 1 ? JSON.stringify([old, theirs]) : text
    }
    expect(await changeStored({ read: async () => held, write }, change)).toEqual({ isDone: true, text: held })
    expect(JSON.parse(held)).toEqual(after)
  }
})

test.each([null, undefined, '', '优先', '{}', 'null'])('%j holds no entries', (value) => {
  expect(storedList(value)).toEqual([])
})
