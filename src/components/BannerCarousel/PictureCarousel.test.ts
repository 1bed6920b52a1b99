// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createApp, h, shallowRef } from 'vue'
import { pageKey, type PageHandle } from '@/platform/page/usePage'
import PictureCarousel from './PictureCarousel.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('pictures turn only while their page shows', () => {
  const shown = shallowRef(true)
  const root = document.createElement('div')
  const pictures = [{ filePath: '/a.png' }, { filePath: '/b.png' }]
  createApp(() => h(PictureCarousel, { pictures }))
    .provide(pageKey, { shown } as unknown as PageHandle)
    .mount(root)
  const turned = vi.spyOn(root.querySelector('.strip')!, 'scrollTo')
  const turnsIn = (ms: number) => {
    turned.mockClear()
    vi.advanceTimersByTime(ms)
    return turned.mock.calls.length
  }
  expect(turnsIn(8000)).toBe(2)
  shown.value = false
  expect(turnsIn(8000)).toBe(0)
})
