import { expect, test } from 'vitest'
import { monthCells } from './calendar'
import { stageLines } from './stageLines'

test('a month starts under its weekday, and only days that are over can be missed', () => {
  expect(monthCells('2026-11-03', '').leadCells).toBe(6) // A Sunday.
  expect(monthCells('2027-02-03', '').leadCells).toBe(0) // A Monday.
  const { days } = monthCells('2028-02-03', '1000')
  expect(days).toHaveLength(29)
  expect(days.slice(0, 4)).toMatchObject([
    { date: '2028-02-01', checked: true, missed: false },
    { date: '2028-02-02', checked: false, missed: true },
    { today: true, missed: false },
    { missed: false },
  ])
  expect(monthCells('2028-02-03', null).days.some(({ checked, missed }) => checked || missed)).toBe(false)
})

const line = (left: number, right: number, isReached: boolean) => ({ left, right, isReached })

test.each([
  [5, [3, 7, 15], [line(100, 100, true), line(0, 0, false), line(0, 0, false)]],
  [6, [3, 7, 15], [line(100, 100, true), line(50, 0, false), line(0, 0, false)]],
  [2, [4, 8], [line(50, 0, false), line(0, 0, false)]],
  [3, [3], [line(100, 100, true)]],
  [2, [3], [line((2 / 3) * 100, 0, false)]],
  [0, [0, 4], [line(0, 0, true), line(0, 0, false)]],
])('%i days on the way to %j', (days, conditions, lines) => {
  expect(stageLines(days, conditions)).toEqual(lines)
})
