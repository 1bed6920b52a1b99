import { expect, test } from 'vitest'
import type { BoothOrder } from '@/api/boothOrder'
import { collection, stallOrderState } from '@/utils/codes'
import { sellerSums } from './amounts'

const { cancelled, passed } = stallOrderState
const { ownCodes, platform } = collection

test.each([
  ['cancelled after the seller had the money', cancelled, ownCodes, 441, ['实收: 441']],
  ['passed over after it', passed, ownCodes, 441, ['实收: 441']],
  ['cancelled before it', cancelled, ownCodes, null, ['需付: 441']],
  ['cancelled, and paid back by itself', cancelled, platform, 441, ['需付: 441', '原路退回 441']],
  ['passed over, and paid back by itself', passed, platform, 441, ['原路退回 441']],
])('a seller sees of an order that was %s where its money is', (_, status, paymentType, payAmount, sums) => {
  const order = { status, paymentType, payAmount, totalAmount: 441 } as BoothOrder
  expect(sellerSums(order).map(({ name, amount }) => `${name} ${amount}`)).toEqual(sums)
})
