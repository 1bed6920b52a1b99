/*
 * Checks that prefix, separators and full-width digits leave the same eleven digits.
 */
import { expect, test } from 'vitest'
import { phoneDigits } from './phoneNumber'

test.each(['+86 138 0013 8000', '138-0013-8000', '１３８００１３８０００'])('%j is a number to sign in with', (typed) =>
  expect(phoneDigits(typed)).toBe('13800138000'),
)
