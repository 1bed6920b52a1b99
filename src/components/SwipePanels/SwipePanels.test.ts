// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { createApp, h, nextTick, ref } from 'vue'
import SwipePanels from './SwipePanels.vue'

test('on a phone that stutters the chosen panel comes up, and none beside it', async () => {
  vi.useFakeTimers()
  const chosen = ref(2)
  const host = document.createElement('div')
  createApp(() =>
    h(SwipePanels, {
      keys: ['a', 'b', 'c'],
      modelValue: chosen.value,
      'onUpdate:modelValue': (index: number) => (chosen.value = index),
    }),
  ).mount(host)
  const frame = host.firstElementChild as HTMLElement
  Object.defineProperty(frame, 'clientWidth', { value: 390 })
  frame.scrollLeft = 780
  // The smooth way stands still after its first step, and carries the jump that was to end it too far.
  const steps = [778, 41, 390]
  frame.scrollTo = () => {
    frame.scrollLeft = steps.shift()!
    frame.dispatchEvent(new Event('scroll'))
  }

  chosen.value = 1
  await nextTick()
  await vi.advanceTimersByTimeAsync(1000)
  expect([chosen.value, frame.scrollLeft]).toEqual([1, 390])
  vi.useRealTimers()
})
