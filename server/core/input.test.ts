import { expect, test } from 'vitest'
import { text } from './input'

const family = '👨\u200D👩\u200D👧'

test.each([
  ['half an emoji', '满满\uD83D', '满满'],
  ['a sign that turns the words after it around', '\u202E小满\u2066', '小满'],
  ['no sign that holds a family together', family, family],
])('takes out %s', (_, sent, kept) => expect(text(sent, { name: '昵称' })).toBe(kept))

test('keeps what is written as it was typed, but no half of an emoji', () =>
  expect(text('  \u2067שלום\u2069\uDE00', { name: '正文', asTyped: true })).toBe('  \u2067שלום\u2069'))

test.each(['\u200B', '\u3164 \u200D\uFE0F', '\u202E', '\uD83D'])('nobody is called by nothing to be seen: %j', (sent) =>
  expect(() => text(sent, { name: '昵称' })).toThrow('昵称不能为空'),
)
