import { expect, test } from 'vitest'
import { cutText } from './cutText'

test.each([
  ['a text within the limit stays', 'abc', 3, 'abc'],
  ['a longer one keeps its beginning', 'abcd', 3, 'abc'],
  ['no half of an emoji is kept', 'ab😀', 3, 'ab'],
  ['a whole emoji at the limit is kept', 'a😀b', 3, 'a😀'],
])('%s', (_, text, max, kept) => {
  expect(cutText(text, max)).toBe(kept)
})
