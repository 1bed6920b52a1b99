/*
 * Tests the limit at which a taken coupon is dropped again.
 */
import { expect, test, vi } from 'vitest'
import { ref } from 'vue'
import { useTakenCoupon } from './useTakenCoupon'

vi.mock('@/platform/messages')

test('a coupon stays as long as the sum reaches what it asks for, and not a fen less', () => {
  const order = ref<{ couponId?: number | null }>({})
  const { takeCoupon, checkCoupon } = useTakenCoupon(order)
  takeCoupon({ id: 7, amount: 10, limitAmount: 55 })
  // The limit of 55 yuan is 5500 fen: an equal sum keeps the coupon.
  checkCoupon(5500)
  expect(order.value.couponId).toBe(7)
  checkCoupon(5499)
  expect(order.value.couponId).toBe(null)
})
