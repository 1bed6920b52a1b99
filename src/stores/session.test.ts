/*
 * Checks that the change of tokens at a sign-out reaches the disk although another value keeps
 * failing to be written.
 */
import { expect, it, vi } from 'vitest'
import { loadStorage, storage, storageSettled } from '@/platform/storage'
import { removeAccessToken, setRefreshToken } from './session'

it('stores a sign-out beside a value that is too large for the disk', async () => {
  const disk = new Map<string, string | null>([['token', '"old"']])
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  await loadStorage({
    readAll: async () => [...disk] as [string, string][],
    write: async (entries) => {
      // One oversized text fails its whole batch, so tokens written together with the chat would
      // be lost.
      if (entries.some(([, text]) => text && text.length > 100)) throw new Error('disk full')
      for (const [key, text] of entries) disk.set(key, text)
    },
  })
  storage.set('chat', 'x'.repeat(200))
  await storageSettled()
  removeAccessToken()
  setRefreshToken('new')
  await storageSettled()
  // A removal is written as null, and the chat's text never arrives.
  expect([...disk]).toEqual([
    ['token', null],
    ['refreshToken', '"new"'],
  ])
})
