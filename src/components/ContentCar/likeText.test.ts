import { expect, test } from 'vitest'
import { likeText } from './likeText'

test('likes from ten thousand on are counted in w', () => {
  expect([0, 9999, 10000, 12345, 99999].map(likeText)).toEqual(['0', '9999', '1.0w', '1.2w', '10.0w'])
})
