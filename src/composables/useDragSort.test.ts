// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { useDragSort } from './useDragSort'

test('a row lands where its middle is, within the list, and a short drag moves nothing', () => {
  const drop = vi.fn()
  let pitch = 50
  const { handle, itemStyle } = effectScope().run(() => useDragSort({ count: () => 4, pitch: () => pitch, drop }))!
  const currentTarget = { setPointerCapture() {} }
  const drag = (from: number, distance: number) => {
    const { pointerdown, pointermove, pointerup } = handle(from)
    pointerdown({ clientY: 100, pointerId: 1, currentTarget } as unknown as PointerEvent)
    // Measured now, rows that have made room would stand further apart.
    pitch = 100
    pointermove({ clientY: 100 + distance } as PointerEvent)
    const style = itemStyle(2)
    pointerup()
    pitch = 50
    return style
  }

  expect(drag(0, 105)).toMatchObject({ transform: 'translateY(-50px)' })
  drag(1, 1000)
  drag(3, -60)
  drag(2, 24)
  // Carried past the end it would make the list longer, which then scrolls on for ever.
  expect(drag(2, 1000)).toMatchObject({ transform: 'translateY(50px)' })
  expect(drop.mock.calls).toEqual([
    [0, 2],
    [1, 3],
    [3, 2],
    [2, 3],
  ])
  expect(itemStyle(2)).toBeUndefined()
})
