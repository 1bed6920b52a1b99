import { expect, test, vi } from 'vitest'
import { getOneGrouponOrder } from '@/api/grouponOrder'
import { paymentState } from '@/utils/codes'
import { dueNow } from './amounts'
import { groupOrders } from './kind'

vi.mock('@/api/grouponOrder')

test('an order that brings its payments under both names costs less by the coupon that is put on one', async () => {
  const pays = () => [{ id: 1, status: paymentState.due, totalAmount: 20 }]
  const answer = { data: { payParams: pays(), grouponOrderPayDtos: pays() } }
  vi.mocked(getOneGrouponOrder).mockResolvedValue(answer as never)
  const order = (await groupOrders.read(1)).data!
  order.grouponOrderPayDtos[0]!.discounts = 5
  expect(dueNow(order)).toBe(1500)
})
