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
