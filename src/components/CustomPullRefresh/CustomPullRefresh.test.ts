// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { h, nextTick, ref } from 'vue'
import { mountOnPage } from '@/platform/page/mountOnPage'
import CustomPullRefresh from './CustomPullRefresh.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

function openList({ disabled = false, onRefresh = vi.fn() } = {}) {
  const refreshing = ref(false)
  const page = mountOnPage(() =>
    h(CustomPullRefresh, { refreshing: refreshing.value, disabled, showText: true, onRefresh }),
  )
  const list = page.querySelector<HTMLElement>('.pellu-scroll-view')!
  const touch = (type: string, y: number) =>
    list.dispatchEvent(Object.assign(new Event(type), { touches: [{ clientX: 0, clientY: y }], changedTouches: [] }))
  const pull = async (distance: number) => {
    touch('touchstart', 0)
    touch('touchmove', distance / 0.48)
    touch('touchend', 0)
    await vi.advanceTimersByTimeAsync(10)
  }
  return { refreshing, onRefresh, pull, tip: () => list.querySelector('.custom-refresher')?.textContent }
}

test('refreshes from 72 px on, for as long as its owner says', async () => {
  const { refreshing, onRefresh, pull, tip } = openList({ onRefresh: vi.fn(() => (refreshing.value = true)) })
  await pull(71)
  expect(onRefresh).not.toHaveBeenCalled()
  await pull(73)
  await pull(100)
  await vi.advanceTimersByTimeAsync(5000)
  expect(onRefresh).toHaveBeenCalledTimes(1)
  expect(tip()).toBe('刷新中')
  refreshing.value = false
  await vi.advanceTimersByTimeAsync(10)
  expect(tip()).toBeUndefined()
})

test('stays open for an owner that takes a moment to begin, and springs back when it does nothing', async () => {
  const { refreshing, pull, tip } = openList()
  await pull(100)
  await vi.advanceTimersByTimeAsync(500)
  expect(tip()).toBe('刷新中')
  refreshing.value = true
  await vi.advanceTimersByTimeAsync(5000)
  expect(tip()).toBe('刷新中')
  refreshing.value = false
  await vi.advanceTimersByTimeAsync(10)
  expect(tip()).toBeUndefined()

  await pull(100)
  await vi.advanceTimersByTimeAsync(2000)
  expect(tip()).toBeUndefined()
})

test('a disabled list is not pulled, but shows a refresh that its owner starts', async () => {
  const { refreshing, onRefresh, pull, tip } = openList({ disabled: true })
  await pull(100)
  expect(onRefresh).not.toHaveBeenCalled()
  refreshing.value = true
  await nextTick()
  expect(tip()).toBe('刷新中')
})
