/*
 * Runs typed texts through the cleaning at each key and the settling on leaving, under a price
 * rule with two decimals and a stock rule of whole pieces.
 */
import { expect, test } from 'vitest'
import { cleanTyped, settleTyped, type NumberRule } from './numberRule'

const price: NumberRule = {
  decimals: 2,
  max: 99999.99,
  maxLength: 8,
  emptyAs: 0,
  tooSmall: '价格不能小于0',
  tooLarge: '价格不能超过99999.99',
}
const stock: NumberRule = { decimals: 0, min: 1, max: 99999, tooSmall: '库存必须为正整数' }

test('only numbers within the rule can be typed', () => {
  const typed = ['1a2', '1.234', '1.2.3', '.5', '100000', '1 2', '007']
  expect(typed.map((text) => cleanTyped(text, price))).toEqual(['12', '1.23', '1.23', '0.5', '99999.99', '12', '7'])
  expect(cleanTyped('3.7', stock)).toBe('3.')
})

test('what is left behind is a number within the rule, and a corrected one is explained', () => {
  expect(settleTyped('12', price)).toEqual({ text: '12.00' })
  expect(settleTyped('12.50', { ...price, isShort: true })).toEqual({ text: '12.5' })
  // `emptyAs` is returned as it stands, without the two decimals that a typed 12 gets.
  expect(settleTyped('', price)).toEqual({ text: '0', said: '价格不能小于0' })
  expect(settleTyped('', stock)).toEqual({ text: '' })
  expect(settleTyped('0', stock)).toEqual({ text: '1', said: '库存必须为正整数' })
  expect(['007', '12.'].map((typed) => settleTyped(typed, stock).text)).toEqual(['7', '12'])
  // `noFractions` looks at the typed text, so the bare point is enough to fall back to `min`.
  expect(settleTyped('3.', { ...stock, noFractions: true })).toEqual({ text: '1', said: '库存必须为正整数' })
})
