import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope, ref } from 'vue'
import { endOf, useDeadline } from './useDeadline'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('a deadline counts by the clock, ends once, and may be moved', async () => {
  const until = ref<number | undefined>(Date.now() + 3_723_000)
  const end = vi.fn()
  const { text, isOver } = effectScope().run(() => useDeadline(() => until.value, end))!
  expect(text.value).toBe('01:02:03')

  // The phone slept: no timer ran, but the clock did.
  vi.setSystemTime(Date.now() + 3_720_000)
  await vi.advanceTimersByTimeAsync(1000)
  expect(text.value).toBe('00:00:02')
  await vi.advanceTimersByTimeAsync(5000)
  expect([isOver.value, end.mock.calls.length]).toEqual([true, 1])

  until.value = Date.now() + 10_000
  await vi.advanceTimersByTimeAsync(0)
  expect(text.value).toBe('00:00:10')
  until.value = undefined
  await vi.advanceTimersByTimeAsync(60_000)
  expect(end).toHaveBeenCalledTimes(1)
})

test('a phone whose clock is ten minutes slow counts down from the whole time', () => {
  const [minute, now] = [60_000, Date.now()]
  expect(endOf(now + 10 * minute, 30 * minute)).toBe(now + 30 * minute)
  expect(endOf(now - 10 * minute, 30 * minute)).toBe(now + 20 * minute)
  expect(endOf(undefined, 30 * minute)).toBeUndefined()
})
