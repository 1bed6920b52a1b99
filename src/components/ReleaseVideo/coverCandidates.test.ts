import { expect, test } from 'vitest'
import { coverCandidates, defaultCover } from './coverCandidates'

const video = 'https://files/clip.mp4'
const first = defaultCover(video)

test.each([
  ['12.6 seconds, cover untouched', first, 12.6, 12],
  ['half a second', first, 0.5, 1],
  ['a stored post with its own cover', 'https://files/cover.png', 0, 2],
])('%s', (_, cover, duration, count) => {
  const candidates = coverCandidates(video, cover, duration)
  expect(candidates).toHaveLength(count)
  expect(candidates[0]).toBe(cover)
})
