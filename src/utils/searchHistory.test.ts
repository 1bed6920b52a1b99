/*
 * Checks the order, length and clearing of the search history, and that each user has a separate
 * one.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it } from 'vitest'
import { storage } from '@/platform/storage'
import { useUserStore } from '@/stores/user'
import { homeSearchHistoryStore as history, stallSearchHistoryStore } from './searchHistory'

beforeEach(() => setActivePinia(createPinia()))

it('keeps the last twenty keywords, newest first and each once', () => {
  // A stored value that is no list reads as an empty history.
  storage.set('search_history', 'not a list')
  expect(history.get()).toEqual([])

  for (let number = 1; number <= 20; number++) history.add(`词${number}`)
  // "词5" moves to the front instead of being added twice, so the length stays twenty.
  history.add('词5')
  history.add('')
  expect(history.get()).toHaveLength(20)
  expect(history.get().slice(0, 2)).toEqual(['词5', '词20'])

  // This is the twenty-first keyword, so the oldest, "词1", falls off the end.
  history.add('新词')
  expect(history.get()).toHaveLength(20)
  expect(history.get()).not.toContain('词1')
  expect(stallSearchHistoryStore.get()).toEqual([])

  history.clear()
  expect(storage.has('search_history')).toBe(false)
})

it('shows nobody what somebody else has searched for', () => {
  const { setUserInfo } = useUserStore()
  setUserInfo({ id: 1 })
  history.add('徽章')
  expect(history.get()).toEqual(['徽章'])
  setUserInfo({ id: 2 })
  expect(history.get()).toEqual([])
  // The first user's list is still there after the switch to another and back.
  setUserInfo({ id: 1 })
  expect(history.get()).toEqual(['徽章'])
  setUserInfo({ id: 2 })
  history.add('立牌')
  expect(history.get()).toEqual(['立牌'])
})
