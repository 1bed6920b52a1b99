import { expect, test } from 'vitest'
import { dealIntoColumns } from './columns'

const rows = Array.from({ length: 7 }, (_, id) => ({ id, title: `第${id}张` }))

test.each([
  [3, [[0, 3, 6], [1, 4], [2, 5]]], // prettier-ignore
  [0, [[0, 1, 2, 3, 4, 5, 6]]],
  [-2, [[0, 1, 2, 3, 4, 5, 6]]],
])('%i columns', (columns, expected) => {
  const dealt = dealIntoColumns<(typeof rows)[number]>()(rows, columns)
  expect(dealt.map((column) => column.flat().map(({ item }) => item.index))).toEqual(expected)
})

test('the next page leaves the cards above it as they are', () => {
  const deal = dealIntoColumns<object>()
  const nameless = [{ title: '甲' }, { title: '乙' }, { title: '丙' }]
  const before = deal(nameless, 2)
  const after = deal([...nameless, { title: '丁' }], 2)
  expect(after[0]).toEqual(before[0])
  expect(after[0]![0]![1]!.item).toBe(before[0]![0]![1]!.item)
  expect(after[1]!.flat().map(({ key }) => key)).toEqual(['1_0', '1_1'])
})

test('a row that came twice gets two keys', () => {
  const [column] = dealIntoColumns<object>()([{ id: 1 }, { id: 2 }, { id: 1 }], 1)
  expect(new Set(column!.flat().map(({ key }) => key)).size).toBe(3)
})

test('a row that was changed in place gets a new card, and the others keep theirs', () => {
  const deal = dealIntoColumns<{ id: number; likes: number }>()
  const liked = [{ id: 1, likes: 3 }, { id: 2, likes: 5 }] // prettier-ignore
  const [before] = deal(liked, 1)
  liked[0]!.likes++
  const [after] = deal(liked, 1)
  expect(after![0]![0]!.item.likes).toBe(4)
  expect(after![0]![1]!.item).toBe(before![0]![1]!.item)
})
