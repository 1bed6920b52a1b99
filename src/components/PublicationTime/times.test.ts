import { afterEach, expect, test, vi } from 'vitest'
import { dayLabel, daysFrom, earliestTime, hoursOf, minutesOf, timeText } from './times'

afterEach(() => vi.unstubAllEnvs())

const opened = (time: string) => earliestTime(Date.parse(`${time}+08:00`))
const firstTime = (earliest: number) => {
  const hour = hoursOf(earliest, 0)[0]!
  return timeText(daysFrom(earliest)[0]!, hour, minutesOf(earliest, 0, hour)[0]!)
}

test.each([
  ['in the afternoon', '2026-12-23T14:53:20', '2026-12-23 15:03:00'],
  ['just before midnight, the next day', '2026-12-23T23:55:00', '2026-12-24 00:05:00'],
  ['on the last evening of the year', '2026-12-31T23:50:00', '2027-01-01 00:00:00'],
])('the first time offered is ten minutes ahead, wherever the phone is: %s', (_, now, first) => {
  for (const zone of ['Asia/Shanghai', 'Asia/Tokyo', 'Europe/London']) {
    vi.stubEnv('TZ', zone)
    expect(firstTime(opened(now)), zone).toBe(first)
  }
})

test('only the first day and its first hour begin late', () => {
  const earliest = opened('2026-12-23T14:53:20')
  expect(minutesOf(earliest, 0, 16)).toHaveLength(60)
  expect(minutesOf(earliest, 1, 15)).toHaveLength(60)
  expect(hoursOf(earliest, 1)).toHaveLength(24)
  expect(daysFrom(earliest).map(dayLabel)).toEqual(
    ['23', '24', '25', '26', '27', '28', '29'].map((day) => `12月${day}日`),
  )
})
