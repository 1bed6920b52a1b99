/*
 * Checks how numbers, texts and flags from the server turn into labels, and that a value without a
 * match gives an empty text instead of an error.
 */
import { expect, test } from 'vitest'
import { getCodeLabel, getListLabel } from './codeTable'

// 11 lies one past the last order status, and "七" is no number, so neither finds a label.
test.each([
  ['OrderStatus', 7, '待发货'],
  ['OrderStatus', ' 7 ', '待发货'],
  ['OrderStatus', '', '待支付'],
  ['OrderStatus', 11, ''],
  ['OrderStatus', '七', ''],
  ['OrderStatus', undefined, ''],
  ['OrderStatus', null, ''],
  ['CommodityIsGift', true, '是'],
  ['CommodityIsFreeShipping', 0, '不包邮'],
  ['ClubArticleVisibleStatus', 4, '仅自己可见'],
  ['PolicyType', '14', '拼团助力规则'],
] as const)('%s %j is "%s"', (table, value, label) => {
  expect(getCodeLabel(table, value)).toBe(label)
})

test("a page's own list is read by kind and value, under the page's own keys", () => {
  const joining = [
    { label: '直接加入', value: 0, hint: '无需审核', key: 'free' },
    { label: '审核加入', value: 1, hint: null, key: 'checked' },
  ]
  expect(getListLabel(joining, 1)).toBe('审核加入')
  expect(getListLabel(joining, '1')).toBe('')
  expect(getListLabel(joining, 'free', 'hint', 'key')).toBe('无需审核')
  expect(getListLabel(joining, 'checked', 'hint', 'key')).toBe('')
})
