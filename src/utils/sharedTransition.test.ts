import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { storage } from '@/platform/storage'
import { saveSharedTransitionRect, takeSharedTransitionRect } from './sharedTransition'

const card = { left: 12, top: 90, width: 170, height: 240, imageMode: 'widthFix' as const }

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('a card is handed over once, to the page of its own kind', () => {
  saveSharedTransitionRect('article', card)
  expect(takeSharedTransitionRect('stall')).toBeUndefined()
  expect(takeSharedTransitionRect('article')).toMatchObject(card)
  expect(takeSharedTransitionRect('article')).toBeUndefined()
})

test('a card tapped more than 30 seconds ago is forgotten', () => {
  saveSharedTransitionRect('article', card)
  vi.advanceTimersByTime(31_000)
  expect(takeSharedTransitionRect('article')).toBeUndefined()
  expect(storage.has('pellu_shared_transition_rect_article')).toBe(false)
})

test('boxes without a size are no boxes', () => {
  saveSharedTransitionRect('article', { ...card, width: 0 })
  expect(takeSharedTransitionRect('article')).toBeUndefined()
  saveSharedTransitionRect('article', { ...card, imageRect: { left: 1, top: 1, width: 0, height: 9 } })
  expect(takeSharedTransitionRect('article')).toMatchObject({ imageRect: null })
})
