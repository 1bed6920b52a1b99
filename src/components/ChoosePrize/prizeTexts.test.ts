import { expect, test } from 'vitest'
import { conditionText, drawTimeText } from './prizeTexts'

test.each([
  [[2, 0], '点赞、收藏'],
  [['1', '0'], '点赞、关注'],
  [[], '无'],
  [undefined, '无'],
])('the conditions %j read "%s"', (codes, text) => {
  expect(conditionText(codes as number[])).toBe(text)
})

test.each([
  ['2026-12-24 20:30:00', '2026-12-24 20:00'],
  ['', '未设置'],
  ['圣诞夜', '圣诞夜'],
])('the draw time "%s" reads "%s"', (time, text) => {
  expect(drawTimeText(time)).toBe(text)
})
