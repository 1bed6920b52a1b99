import { expect, it } from 'vitest'
import { storage } from '@/platform/storage'
import { homeSearchHistoryStore as history, stallSearchHistoryStore } from './searchHistory'

it('keeps the last twenty keywords, newest first and each once', () => {
  storage.set('search_history', 'not a list')
  expect(history.get()).toEqual([])

  for (let number = 1; number <= 20; number++) history.add(`词${number}`)
  history.add('词5')
  history.add('')
  expect(history.get()).toHaveLength(20)
  expect(history.get().slice(0, 2)).toEqual(['词5', '词20'])

  history.add('新词')
  expect(history.get()).toHaveLength(20)
  expect(history.get()).not.toContain('词1')
  expect(stallSearchHistoryStore.get()).toEqual([])

  history.clear()
  expect(storage.has('search_history')).toBe(false)
})
