/*
 * Tests how drags are replayed, checked against newer columns and recorded, on columns written as
 * strings: each letter is a set, each dash a free row.
 */
import { expect, test } from 'vitest'
import type { GrouponSortChart } from '@/api/grouponSortChart'
import type { ScheduleColumn } from './scheduleGrid'
import { isAsBefore, movesBetween, replay, type Drag } from './sorting'

const column = (names: string, id = 1): ScheduleColumn => ({
  id,
  name: '徽章',
  filePath: '',
  price: 1,
  total: 9,
  residue: 0,
  cells: [...names].map((name) =>
    name === '-' ? null : ({ id: name, orderId: name, userId: name } as GrouponSortChart),
  ),
})
/**
 * Rows count from 1 in these tests, as in the recorded moves, but from 0 in toRow.
 */
const drag = (slotId: string, row: number): Drag => ({ goodsId: 1, slotId, toRow: row - 1 })
const namesIn = ([first]: ScheduleColumn[]) => first!.cells.map((slot) => slot?.id ?? '-').join('')

test('drags are done again on what has come, gone and moved meanwhile', () => {
  const before = [column('ABCDE')]
  const drags = [drag('E', 1), drag('A', 3)]
  // E to row 1 gives EABCD; taking A out leaves EBCD, and A goes in again as the third.
  expect(namesIn(replay(before, drags))).toBe('EBACD')
  // Somebody has ordered: nothing has moved. Somebody was taken off, or dragged by another leader: it has.
  expect(isAsBefore(before, [column('ABCDEF')], drags)).toBe(true)
  expect(isAsBefore(before, [column('ABDE')], drags)).toBe(false)
  expect(isAsBefore(before, [column('BACDE')], drags)).toBe(false)
  expect(namesIn(replay([column('ABDEF')], drags))).toBe('EBADF')
  // Free rows count as places: without A the column is B-C-, and A goes in before C.
  expect(namesIn(replay([column('AB-C-')], [drag('A', 3)]))).toBe('B-AC-')
})

// In the last case the first three rows go from ABC through BCA, CBA and ACB to BAC, so A and B
// have swapped.
test('the record tells where each dragged set stood and stands, whatever the way between', () => {
  const before = [column('ABCDEF')]
  const record = (...drags: Drag[]) =>
    movesBetween(before, replay(before, drags), drags).map((move) => [move.id, move.originLocation, move.currLocation])
  expect(record(drag('A', 3), drag('A', 2))).toEqual([['A', 1, 2]])
  expect(record(drag('A', 3), drag('A', 1))).toEqual([])
  // Later drags shift what was dragged before.
  expect(record(drag('A', 3), drag('F', 1))).toEqual([
    ['A', 1, 4],
    ['F', 6, 1],
  ])
  // As seen by rows each has been put back, yet two have changed places.
  expect(record(drag('A', 3), drag('B', 2), drag('A', 1), drag('B', 1))).toEqual([
    ['A', 1, 2],
    ['B', 2, 1],
  ])
})
