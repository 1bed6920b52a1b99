import { expect, test, vi } from 'vitest'
import { getOneGrouponOrder, type PlacedOrder } from '@/api/grouponOrder'
import { collection, groupOrderState, paymentState } from '@/utils/codes'
import { dueNow } from './amounts'
import { groupOrders } from './kind'
import { lossOf } from './states'

vi.mock('@/api/grouponOrder')

test('an order that brings its payments under both names costs less by the coupon that is put on one', async () => {
  const pays = () => [{ id: 1, status: paymentState.due, totalAmount: 20 }]
  const answer = { data: { payParams: pays(), grouponOrderPayDtos: pays() } }
  vi.mocked(getOneGrouponOrder).mockResolvedValue(answer as never)
  const order = (await groupOrders.read(1)).data!
  order.grouponOrderPayDtos[0]!.discounts = 5
  expect(dueNow(order)).toBe(1500)
})

test('of what is charged later a buyer reads what their button pays, a leader all that is missing', () => {
  const payParams = [10.4, 40].map((totalAmount, id) => ({ id, status: paymentState.due, totalAmount }))
  const order = { status: groupOrderState.restDue, paymentType: collection.platform, quantity: 1, payParams }
  const sumFor = (side: 'buyer' | 'seller') =>
    groupOrders.pay.barSum!(order as unknown as PlacedOrder, 5040, side).amount
  expect([sumFor('buyer'), sumFor('seller')]).toEqual([1040, 5040])
  expect(lossOf({ ...order, additional: 1 } as unknown as PlacedOrder, groupOrderState.paid)).toBe('确认后不能改回')
})
