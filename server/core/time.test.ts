import { expect, test } from 'vitest'
import { timeAgo } from './time'

test.each([
  ['2026-12-31 21:20', '2027-01-02 00:10', '2026-12-31 21:20'],
  ['2027-01-01 00:05', '2027-12-31 23:50', '01-01 00:05'],
  // In London it is still the old year.
  ['2027-01-01 07:30', '2027-01-02 09:00', '01-01 07:30'],
])('%s, read at %s, is %s', (written, read, text) => {
  const moment = (time: string) => Date.parse(`${time.replace(' ', 'T')}+08:00`)
  expect(timeAgo(moment(written), moment(read))).toBe(text)
})
