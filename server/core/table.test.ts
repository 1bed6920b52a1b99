import { expect, test } from 'vitest'
import { createClock } from './clock'
import { createDb, table } from './table'

const talks = table<{ id: number }>('talks', () => [{}, {}])
const parcels = table<{ id: number | string }>('parcels', () => [{}, { id: '1934567890123456789' }], { firstId: 501 })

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

test('an id tells of which table it is, and one too long for a number stays as it is', () => {
  const db = createDb('town', createClock())
  const ids = [db(talks).add({}).id, db(parcels).add({}).id, db(talks).add({}).id]
  expect(new Set(ids).size).toBe(3)
  expect(ids.every(Number.isSafeInteger)).toBe(true)
  expect(db(parcels).all()).toMatchObject([{ id: 501 }, { id: '1934567890123456789' }, { id: ids[1] }])
})
