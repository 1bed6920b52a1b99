import { expect, test } from 'vitest'
import { mediaHeight } from './mediaHeight'

test.each([
  ['fits the width', 600, 300, 188],
  ['is never a thin line', 1000, 100, 110],
  ['never fills the screen alone', 100, 1000, 500],
])('a picture at full width %s', (_, width, height, px) => {
  expect(mediaHeight({ width, height }, 375)).toBe(px)
})
