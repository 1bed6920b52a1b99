/*
 * Tests the storage together with its write-behind queue, partly on a faked IndexedDB and partly
 * on hand-made backends that fail on demand. Each test loads a backend, changes values and waits
 * for `storageSettled` before it looks at what was written. Since the storage keeps its state in
 * module variables, every test imports the module afresh.
 */
import 'fake-indexeddb/auto'
import { beforeEach, expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import type { StorageBackend } from '.'

let module: typeof import('.')
beforeEach(async () => {
  vi.resetModules()
  module = await import('.')
})

it('keeps what was set over a restart, and forgets what was removed', async () => {
  const { browserBackend } = await import('./browserBackend')
  // Each test names its own database, because the faked one outlives the reset of the modules.
  await module.loadStorage(await browserBackend('restart'))
  module.storage.set('record', { list: [1, '二'] })
  module.storage.set('gone', 1)
  module.storage.remove('gone')
  await module.storageSettled()

  // Stands for the restart: the new module has an empty memory, so whatever it knows comes from
  // the database.
  vi.resetModules()
  const restarted = await import('.')
  await restarted.loadStorage(await browserBackend('restart'))
  expect(restarted.storage.get('record')).toEqual({ list: [1, '二'] })
  expect(restarted.storage.has('gone')).toBe(false)
})

it('survives a failing disk and writes everything with the next change', async () => {
  const disk = new Map<string, string | null>()
  let full = true
  const backend: StorageBackend = {
    readAll: async () => [['broken', '{']],
    write: async (entries) => {
      if (full) throw new Error('disk full')
      for (const [key, text] of entries) disk.set(key, text)
    },
  }
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  await module.loadStorage(backend)
  module.storage.set('first', 1)
  // This settles although the write failed: a failed write isn't repeated by itself, it waits for
  // the next change.
  await module.storageSettled()
  expect(module.storage.get('first')).toBe(1)
  full = false
  module.storage.set('second', 2)
  await module.storageSettled()
  // 'first' was put back among the unwritten keys and goes out together with 'second'. The
  // unreadable entry isn't among them, as reading never marks a key for writing.
  expect([...disk]).toEqual([
    ['first', '1'],
    ['second', '2'],
  ])
  expect(module.storage.get('broken')).toBeUndefined()
  expect(module.storage.has('broken')).toBe(true)
})

it('writes in the order of the latest changes, also after a failure', async () => {
  const orders: string[][] = []
  const backend: StorageBackend = {
    readAll: async () => [],
    write: async (entries) => {
      orders.push(entries.map(([key]) => key))
      // Only the first write goes on from here: it changes two keys while it is under way, then
      // fails.
      if (orders.length > 1) return
      module.storage.set('part 2', 2)
      module.storage.set('open', 3)
      throw new Error('disk full')
    },
  }
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  await module.loadStorage(backend)
  // Setting 'open' again moves it behind 'part 1', so the first write holds 'part 1', 'open'.
  for (const key of ['open', 'part 1', 'open']) module.storage.set(key, 1)
  await module.storageSettled()
  module.storage.set('last', 1)
  await module.storageSettled()
  // When the first write fails, 'part 2' and 'open' are waiting anew. Of its own keys only 'part
  // 1' goes back in front, since 'open' has a later change; 'last' then joins at the end.
  expect(orders).toEqual([
    ['part 1', 'open'],
    ['part 1', 'part 2', 'open', 'last'],
  ])
})

it('writes again when the browser has closed its database, at the latest when the app comes to the front', async () => {
  const opened = vi.spyOn(indexedDB, 'open')
  const { browserBackend } = await import('./browserBackend')
  await module.loadStorage(await browserBackend('closed'))
  // Closes every connection opened so far, as a browser may do to a tab in the background.
  const closeDatabase = () => opened.mock.results.forEach(({ value }) => value?.result.close())
  // Reads over a new connection, so it sees the database and not the memory of the storage.
  const stored = async (key: string) => (await browserBackend('closed')).read!(key)

  closeDatabase()
  module.storage.set('draft', 1)
  await module.storageSettled()
  expect(await stored('draft')).toBe('1')

  closeDatabase()
  // Fails a single opening, the one by which the backend would replace its closed connection, so
  // 'draft' stays unwritten.
  opened.mockImplementationOnce(() => {
    throw new Error('not in the background')
  })
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  module.storage.set('draft', 2)
  await module.storageSettled()
  const { appShown } = await import('../app')
  appShown.value = false
  // Vue's watcher compares values once per tick: without this pause, false and true again would
  // look like no change and nothing would be written.
  await nextTick()
  appShown.value = true
  await nextTick()
  await module.storageSettled()
  expect(await stored('draft')).toBe('2')
})
