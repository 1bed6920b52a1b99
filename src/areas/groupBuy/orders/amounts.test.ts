import { expect, test } from 'vitest'
import type { GrouponOrderPay } from '@/api/grouponOrderPay'
import { paymentKind, paymentState } from '@/utils/codes'
import { paymentsOf, signedAmount } from './amounts'

const { full, difference, surcharge, refund } = paymentKind
const { later, due, paid, refundAgain } = paymentState

test('payments are found under either name, also where the other is there and empty', () => {
  const pays = [{ id: 1 }] as GrouponOrderPay[]
  for (const order of [
    { payParams: pays },
    { payParams: [], grouponOrderPayDtos: pays },
    { grouponOrderPayDtos: pays },
  ])
    expect(paymentsOf(order)).toBe(pays)
})

test.each([
  ['a payment, without its coupon', full, due, 700],
  ['a surcharge', surcharge, paid, 700],
  ['a difference to be paid', difference, due, 1000],
  ['a difference that was paid', difference, paid, 1000],
  ['a difference that hasn’t begun', difference, later, -1000],
  ['a difference that went back and got lost', difference, refundAgain, -1000],
  ['money that went back', refund, paid, -1000],
])('%s counts with its sign', (_, type, status, amount) => {
  expect(signedAmount({ type, status, totalAmount: 10, discounts: 3 } as GrouponOrderPay)).toBe(amount)
})
