import { createPinia, setActivePinia } from 'pinia'
import { expect, test } from 'vitest'
import { memberRole } from '@/utils/codes'
import { orderView } from './orderView'

test('who runs a stall and buys there takes an order back like anybody else', () => {
  setActivePinia(createPinia())
  for (const userRole of Object.values(memberRole)) {
    const { side, mayUse } = orderView({ userRole })
    expect([side, mayUse('取消订单')]).toEqual(['buyer', true])
  }
})
