import { expect, test } from 'vitest'
import { cutArea, frameFor } from './cut'

test('cuts what lies beneath the frame', () => {
  const picture = { width: 1000, height: 600 }
  const frame = { width: 300, height: 300 }
  // Half size, moved so far to the right that the picture's left edge meets the frame's.
  expect(cutArea(picture, frame, { scale: 0.5, x: 100, y: 0 })).toEqual({ left: 0, top: 0, width: 600, height: 600 })
  expect(cutArea(picture, frame, { scale: 1, x: 0, y: -50 })).toEqual({ left: 350, top: 200, width: 300, height: 300 })
})

test('a frame keeps its shape within the stage', () => {
  expect(frameFor(4 / 3, 348, 700)).toEqual({ width: 300, height: 225 })
  expect(frameFor(1, 800, 348)).toEqual({ width: 300, height: 300 })
})
