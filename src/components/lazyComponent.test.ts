// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { createApp, h } from 'vue'
import { lazyComponent } from './lazyComponent'

test('a part that the network lost is asked for until it comes', async () => {
  vi.useFakeTimers()
  const load = vi.fn(async () => () => h('p', 'here'))
  load.mockRejectedValueOnce(new TypeError('Failed to fetch')).mockRejectedValueOnce(new TypeError('Failed to fetch'))
  const host = document.createElement('div')
  createApp(lazyComponent(load)).mount(host)
  await vi.advanceTimersByTimeAsync(3500)
  expect(host.textContent).toBe('here')
  expect(load).toHaveBeenCalledTimes(3)
  vi.useRealTimers()
})
