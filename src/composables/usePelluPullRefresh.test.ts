import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { usePelluPullRefresh } from './usePelluPullRefresh'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

const touch = (x: number, y: number) =>
  ({ touches: [{ clientX: x, clientY: y }], changedTouches: [], cancelable: false }) as unknown as TouchEvent

function pullable(load: () => unknown = () => undefined) {
  const onRefresh = vi.fn(load)
  const pull = usePelluPullRefresh(onRefresh)
  const drag = (...moves: [x: number, y: number][]) => {
    pull.handlePullStart(touch(0, 0))
    for (const [x, y] of moves) pull.handlePullMove(touch(x, y))
  }
  return { ...pull, onRefresh, drag }
}

test.each([
  ['69 px springs back', 69, 0],
  ['70 px refreshes', 70, 1],
])('letting go at %s', (_, distance, refreshes) => {
  const { drag, handlePullEnd, pullDistance, onRefresh } = pullable()
  drag([0, distance / 0.48])
  expect(pullDistance.value).toBeCloseTo(distance)
  handlePullEnd()
  expect(onRefresh).toHaveBeenCalledTimes(refreshes)
})

test.each([
  ['mostly sideways', [[9, 10]], 'horizontal'],
  ['mostly down', [[10, 12]], 'vertical'],
  ['up', [[0, -9]], 'horizontal'],
  ['too short to tell', [[7, 7]], ''],
  ['sideways first, then far down', [[9, 0], [9, 300]], 'horizontal'], // prettier-ignore
] as const)('a move %s', (_, moves, direction) => {
  const { drag, pullDirection, isPulling } = pullable()
  drag(...(moves as unknown as [number, number][]))
  expect(pullDirection.value).toBe(direction)
  expect(isPulling.value).toBe(direction === 'vertical')
})

test('a list that is scrolled down is not pulled', () => {
  const { drag, handleScroll, handlePullEnd, onRefresh } = pullable()
  handleScroll({ target: { scrollTop: 3 } } as unknown as Event)
  drag([0, 300])
  handlePullEnd()
  expect(onRefresh).not.toHaveBeenCalled()
})

test('a failed refresh shows for 900 ms, springs back 320 ms later, and runs once', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => undefined)
  const { runRefresh, refreshing, contentPaddingStyle, onRefresh } = pullable(() =>
    Promise.reject(new Error('offline')),
  )
  void runRefresh()
  void runRefresh()
  await vi.advanceTimersByTimeAsync(1219)
  expect(refreshing.value).toBe(true)
  expect(contentPaddingStyle.value.paddingTop).toBe('70px')
  await vi.advanceTimersByTimeAsync(1)
  expect(refreshing.value).toBe(false)
  expect(contentPaddingStyle.value.paddingTop).toBe('0px')
  expect(onRefresh).toHaveBeenCalledTimes(1)
})
