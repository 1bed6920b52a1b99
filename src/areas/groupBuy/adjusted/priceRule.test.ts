import { expect, test } from 'vitest'
import type { GrouponGoods } from '@/api/grouponGoodsMaster'
import { parseAdjustmentInput } from './adjustmentInput'
import { readAdjustedGoods, repriceAdjustedGoods, smallestAverage, writeAdjustedGoods } from './priceRule'

const goods = (fields: Partial<GrouponGoods> & { adjustPrice?: number }) => fields as GrouponGoods

test('a goods costs the average of its box and its adjustment, read and written alike', () => {
  const rows: [
    price: GrouponGoods['price'],
    adjustPrice: number | undefined,
    average: number | string,
    read: object,
  ][] = [
    [12.5, undefined, 10, { price: 12.5, adjustPrice: 2.5 }],
    ['88.00', 5, '100.00', { price: 88, adjustPrice: -12 }],
    [0, undefined, 10, { price: 0, adjustPrice: -10 }],
    ['', -3, 10, { price: 7, adjustPrice: -3 }],
    [null, undefined, 100, { price: 100, adjustPrice: 0 }],
    ['0.3', undefined, 0.1, { price: 0.3, adjustPrice: 0.2 }],
  ]
  for (const [price, adjustPrice, average, read] of rows) {
    const row = readAdjustedGoods(goods({ price, adjustPrice }), average)
    expect(row).toEqual(read)
    expect(writeAdjustedGoods(row, average)).toEqual({ price: row.price })
  }
})

test('a new average moves the prices, and lies above what the cheapest goods is lowered by', () => {
  expect(repriceAdjustedGoods(readAdjustedGoods(goods({ price: 7 }), 10), 12)).toEqual({ price: 9, adjustPrice: -3 })
  const box = (adjustments: number[]) => smallestAverage(adjustments.map((adjustPrice) => ({ adjustPrice })))
  expect(box([-30, 5, -80])).toBe(80)
  expect(box([5])).toBe(0)
})

test('a typed adjustment keeps its sign, one point and two decimals', () => {
  const typed = ['1,23.456', '-.5', '+8', '12-', 'abc', '-', ' -007', '.', '1.2.3', '', null]
  expect(typed.map(parseAdjustmentInput)).toEqual(['123.45', '-0.5', '8', '12', '', '-', '-7', '0.', '1.23', '', ''])
  expect(parseAdjustmentInput('－１，２５０')).toBe('-1250')
})
