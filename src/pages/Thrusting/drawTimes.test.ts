/*
 * Checks the window of draw times and its texts for fixed moments. Each case hands in its own
 * "now" in place of the running clock, so the outcome doesn't hang on the day of the run.
 */
import { expect, test } from 'vitest'
import { serverTimeText } from '@/utils/serverTime'
import { drawDays, shortDrawTime, fullDrawTime, hourText, isDrawable } from './drawTimes'

/**
 * The written offset makes the text Beijing time in whatever zone the tests run.
 */
const at = (time: string) => Date.parse(`${time}+08:00`)

// At 14:00 sharp the 14 o'clock draw is gone, so 15时 comes first, yet the last hour, exactly 30
// days on, still counts.
test.each([
  ['2026-03-01T14:05', '今天 3月1日', '15时', '3月31日', '14时'],
  ['2026-03-01T14:00', '今天 3月1日', '15时', '3月31日', '14时'],
  ['2026-03-01T23:30', '明天 3月2日', '00时', '3月31日', '23时'],
  ['2026-12-31T23:59:59.999', '明天 1月1日', '00时', '1月30日', '23时'],
])('at %s prizes may be drawn from %s %s to %s %s', (now, firstDay, firstHour, lastDay, lastHour) => {
  const days = drawDays(at(now))
  const last = days[days.length - 1]!
  expect([days[0]!.label, hourText(days[0]!.moments[0]!)]).toEqual([firstDay, firstHour])
  expect([last.label, hourText(last.moments[last.moments.length - 1]!)]).toEqual([lastDay, lastHour])
})

test('a draw time is over once its hour has begun', () => {
  const nine = at('2026-03-05T09:00')
  expect(isDrawable(nine, at('2026-03-05T08:59:59.999'))).toBe(true)
  expect(isDrawable(nine, nine)).toBe(false)
  expect(isDrawable(undefined, nine)).toBe(false)
})

test('a draw time reads alike on every phone', () => {
  const nine = at('2026-03-05T09:00')
  expect([shortDrawTime(nine), fullDrawTime(nine)]).toEqual(['3月5日 09:00', '2026年3月5日 09:00'])
  expect(serverTimeText(nine)).toBe('2026-03-05 09:00:00')
})
