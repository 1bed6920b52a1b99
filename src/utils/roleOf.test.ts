import { expect, test } from 'vitest'
import { roleOf } from './roleOf'

test('only a 0 that was sent is the owner', () => {
  expect([0, '0', 1, '2'].map(roleOf)).toEqual([0, 0, 1, 2])
  for (const nobody of [null, undefined, '', ' ', 'null', -1, '-1', false, []]) expect(roleOf(nobody)).toBeUndefined()
})
