import { expect, test } from 'vitest'
import { createClock } from './clock'
import { createDb, table } from './table'

const talks = table<{ id: number }>('talks', () => [{}, {}])

test('after a restart new rows carry no id that phones know from the last run; the samples keep theirs', () => {
  const clock = createClock()
  const idsOfOneRun = () => {
    const rows = createDb('town', clock)(talks)
    return [...rows.all().map(({ id }) => id), rows.add({}).id, rows.add({}).id]
  }
  const before = idsOfOneRun()
  clock.move(1000)
  const after = idsOfOneRun()
  expect(before.slice(0, 2)).toEqual([1, 2])
  expect(new Set([...before, ...after]).size).toBe(6)
  expect(after.every(Number.isSafeInteger)).toBe(true)
})
