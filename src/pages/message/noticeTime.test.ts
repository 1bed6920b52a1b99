import { expect, it } from 'vitest'
import { formatNoticeTime } from './noticeTime'

const now = new Date(2026, 11, 23, 9, 41).getTime()

it.each([
  [now - 59_000, '刚刚'],
  [now - 60_000, '1分钟前'],
  [(now - 3_599_000) / 1000, '59分钟前'],
  [String(now - 3_600_000), '08:41'],
  [now + 60_000, '09:42'],
  ['2026-12-22 12:00:00', '2026-12-22'],
  ['', ''],
  [0, ''],
  ['soon', ''],
  [undefined, ''],
])('the time %s', (value, shown) => expect(formatNoticeTime(value, now)).toBe(shown))
