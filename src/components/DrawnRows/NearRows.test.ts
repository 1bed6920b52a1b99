// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { createApp, h, nextTick, type Component } from 'vue'
import NearRows from './NearRows.vue'

type Row = { id: number }
type Watcher = (entries: { isIntersecting: boolean; boundingClientRect: { height: number } }[]) => void

test('rows far from the view leave an empty place of their height, and count on when they come back', async () => {
  const watchers: Watcher[] = []
  const looks = vi.fn()
  vi.stubGlobal(
    'IntersectionObserver',
    class {
      constructor(watcher: Watcher) {
        watchers.push(watcher)
      }
      observe = looks
      disconnect() {}
    },
  )
  const rows = Array.from({ length: 12 }, (_, at): Row => ({ id: at + 1 }))
  const root = document.body.appendChild(document.createElement('div'))
  const draw = ({ row, index }: { row: object; index: number }) => h('button', `${(row as Row).id}/${index} `)
  createApp(() => h(NearRows as unknown as Component, { rows }, { default: draw })).mount(root)
  const turn = async (block: number, isIntersecting: boolean, height: number) => {
    watchers[block]!([{ isIntersecting, boundingClientRect: { height } }])
    await nextTick()
    const place = root.querySelectorAll<HTMLElement>('.near-block')[block]!
    return [place.textContent!.trim(), place.style.height]
  }
  const second = '6/5 7/6 8/7 9/8 10/9'
  expect(await turn(1, false, 500)).toEqual(['', '500px'])
  // A page above covers the list.
  expect(await turn(1, false, 0)).toEqual(['', '500px'])
  expect(await turn(1, true, 500)).toEqual([second, ''])
  root.querySelectorAll('button')[6]!.focus()
  expect(await turn(1, false, 500)).toEqual([second, ''])
  // The browser tells only of what has moved: once the focus has gone elsewhere it has to be asked.
  looks.mockClear()
  root.querySelectorAll('button')[0]!.focus()
  expect(looks).toHaveBeenCalledWith(root.querySelectorAll('.near-block')[1])
  expect(await turn(1, false, 500)).toEqual(['', '500px'])
})
