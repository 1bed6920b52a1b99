/*
 * Checks how roles are read from loose values, and which of them grant a right.
 */
import { expect, test } from 'vitest'
import { GroupAdminPermission } from './codes'
import { hasRight, roleOf } from './roleOf'

test('only a 0 that was sent is the owner', () => {
  expect([0, '0', 1, '2'].map(roleOf)).toEqual([0, 0, 1, 2])
  // `Number` turns null, false, blank texts and an empty array into 0, the owner's code; the digit
  // pattern refuses them first.
  for (const nobody of [null, undefined, '', ' ', 'null', -1, '-1', false, []]) expect(roleOf(nobody)).toBeUndefined()
})

test.each([
  ['the owner', { role: 0 }, true],
  ['an admin with this right', { role: 1, auths: '0,2' }, true],
  ['an admin without it', { role: 1, auths: '0,1' }, false],
  ['who has no role', { role: null, auths: '' }, false],
])('%s, %j, manages orders: %s', (_, somebody, may) => {
  expect(hasRight(somebody, GroupAdminPermission.orders)).toBe(may)
})
