// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { sidewaysSwipe } from './sidewaysSwipe'

const touch = (type: string, clientX: number, clientY = 500) =>
  Object.assign(new Event(type, { bubbles: true }), { changedTouches: [{ clientX, clientY }] })

test.each([
  ['to the left', 80, 500, [[1]]],
  ['to the right', 560, 510, [[-1]]],
  ['mostly down', 230, 700, []],
  ['hardly at all', 290, 500, []],
])('a finger that moves %s, off a placeholder that has gone by then', (_, x, y, steps) => {
  const turn = vi.fn()
  const list = document.createElement('div')
  const placeholder = list.appendChild(document.createElement('i'))
  list.addEventListener('touchstart', sidewaysSwipe(turn).touchstartPassive as unknown as EventListener)
  placeholder.dispatchEvent(touch('touchstart', 320))
  placeholder.remove()
  placeholder.dispatchEvent(touch('touchend', x, y))
  expect(turn.mock.calls).toEqual(steps)
})

test('of two lists within each other the inner one turns, and none while a strip is scrolled', () => {
  const [outer, inner] = [vi.fn(), vi.fn()]
  const list = document.body.appendChild(document.createElement('div'))
  const within = list.appendChild(document.createElement('div'))
  const strip = list.appendChild(document.createElement('div'))
  for (const [element, turn] of [[list, outer] as const, [within, inner] as const]) {
    element.addEventListener('touchstart', sidewaysSwipe(turn).touchstartPassive as unknown as EventListener)
  }
  strip.style.overflowX = 'auto'
  Object.defineProperties(strip, { scrollWidth: { value: 900 }, clientWidth: { value: 300 } })
  for (const element of [within, strip]) {
    element.dispatchEvent(touch('touchstart', 320))
    element.dispatchEvent(touch('touchend', 80))
  }
  expect(inner).toHaveBeenCalledOnce()
  expect(outer).not.toHaveBeenCalled()
})
