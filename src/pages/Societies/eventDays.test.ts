import { expect, test } from 'vitest'
import { lastEndFor } from './eventDays'

test('an activity may last three months, also where the last month is too short', () => {
  const ends = { '2026-12-23': '2027-03-23', '2026-11-30': '2027-03-02', '2027-11-30': '2028-03-01' }
  for (const [start, end] of Object.entries(ends)) expect(lastEndFor(start)).toBe(end)
})
