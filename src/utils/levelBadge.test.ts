import { expect, test } from 'vitest'
import { getLevelBadge } from './levelBadge'

test('a level beyond the table gets the first badge', () => {
  const first = getLevelBadge(1)
  expect([0, 11, -1, undefined, null].map(getLevelBadge)).toEqual(Array(5).fill(first))
  expect(getLevelBadge(10)).toMatch('10')
})
