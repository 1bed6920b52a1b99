import { expect, test } from 'vitest'
import { boundsOf, partsText, readParts, turnPart } from './dateParts'

const range = { earliest: [2026, 12, 23, 21, 50], latest: [2036, 2, 1, 0, 0] }

test('a date stays within its range and its month, whichever part is turned', () => {
  const turns: [from: string, part: number, value: number, to: string][] = [
    ['2027-01-31 08:00', 1, 2, '2027-02-28 08:00:00'],
    ['2028-01-31 08:00', 1, 2, '2028-02-29 08:00:00'],
    ['2027-01-05 08:10', 0, 2026, '2026-12-23 21:50:00'],
    ['2026-12-24 08:10', 2, 23, '2026-12-23 21:50:00'],
    ['2035-05-05 08:10', 0, 2036, '2036-02-01 00:00:00'],
  ]
  for (const [from, part, value, to] of turns) {
    expect(partsText(turnPart(readParts(from, 5), part, value, range))).toBe(to)
  }
  expect(boundsOf([2026, 12, 23, 22, 0], 4, range)).toEqual([0, 59])
  expect(boundsOf([2026, 12, 23, 21, 55], 4, range)).toEqual([50, 59])
})
