/*
 * Checks that amounts in yuan become whole fen and come back without drift.
 */
import { expect, test } from 'vitest'
import { dueOf, plainYuan, sumOf, toFen, yuanText } from './money'

test('amounts survive reading, adding and showing to the fen', () => {
  // 1.005 * 100 is 100.49999999999999 in binary, so it rounds to 100 and not to 101.
  expect([19.9, '19.90', 1.005, 0.1 + 0.2, '', null, undefined, 'x'].map(toFen)).toEqual([
    1990, 1990, 100, 30, 0, 0, 0, 0,
  ])
  const prices = Array.from({ length: 1000 }, () => ({ price: '0.10' }))
  expect(yuanText(sumOf(prices, ({ price }) => toFen(price)))).toBe('100.00')
  expect([2430, 2400, 2405].map(plainYuan)).toEqual(['24.3', '24', '24.05'])
  expect(dueOf(1000, 2000)).toBe(0)
})
