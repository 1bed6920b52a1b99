import { expect, test } from 'vitest'
import { collection, dispatchPayment, dispatchState } from '@/utils/codes'
import { isDue, isPayable, paidFor } from './dispatchMoney'

type Parcel = keyof typeof dispatchState
type Payment = keyof typeof dispatchPayment

test.each<[parcel: Parcel, payment: Payment, by: keyof typeof collection, paidAmount: number, told: string]>([
  ['unpaid', 'due', 'platform', 0, '需付 去支付'],
  ['unpaid', 'paying', 'platform', 0, '需付 去支付'],
  ['unpaid', 'failed', 'platform', 0, '需付 去支付'],
  ['unpaid', 'timedOut', 'platform', 0, '需付 去支付'],
  ['toShip', 'paid', 'platform', 8.1, '已付：8.1'],
  ['toShip', 'due', 'platform', 0, '需付'],
  ['toShip', 'due', 'ownCodes', 0, '需付 去支付'],
  ['shipped', 'due', 'ownCodes', 0, '需付'],
  ['received', 'paid', 'platform', 8.1, '已付：8.1'],
  // A coupon covered all of it.
  ['done', 'paid', 'platform', 0, '已付：0'],
  ['cancelled', 'due', 'ownCodes', 0, ''],
  ['cancelled', 'timedOut', 'platform', 0, ''],
  ['cancelled', 'timedOut', 'platform', 8.1, '已退款：8.1'],
  ['cancelled', 'refundAgain', 'platform', 8.1, '已付：8.1'],
])('parcel %s, payment %s by %s, %d paid: "%s"', (parcel, payment, by, paidAmount, told) => {
  const [deliveryStatus, payStatus] = [dispatchState[parcel], dispatchPayment[payment]]
  const record = { deliveryStatus, payStatus, paymentType: collection[by], groupDtoList: [], paidAmount }
  const sum = paidFor(record)
  const words = [
    sum && `${sum.label}${sum.amount / 100}`,
    !sum && isDue(record) && '需付',
    isPayable(record) && '去支付',
  ]
  expect(words.filter(Boolean).join(' ')).toBe(told)
})
