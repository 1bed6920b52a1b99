import { expect, it } from 'vitest'
import { formatFreight, freightInputRule } from './freightInput'

it.each([
  ['012.345', '12.34'],
  ['12345', '9999'],
  ['1.2.3', '1.23'],
  ['.5', '0.5'],
  ['00', '0'],
  ['8元', '8'],
  ['', ''],
])('makes %j the freight %j while it is typed', (typed, shown) => expect(freightInputRule(typed)).toBe(shown))

it.each([
  ['12.50', '12.5'],
  ['12.', '12'],
  [8.1, '8.1'],
  [0, '0'],
  [-3, '0'],
  ['unknown', '0'],
  [20000, '9999'],
])('shows a freight of %j as %j', (yuan, shown) => expect(formatFreight(yuan)).toBe(shown))
