import { expect, test } from 'vitest'
import { collection, dispatchState, stallOrderState, storeOrderState, walletFlow } from '../../src/utils/codes'
import type { Db } from '../core'
import { dispatches } from '../groupBuy/dispatches'
import { startServer } from '../index'
import { stallOrders } from '../stall/orders'
import { storeOrders } from '../store/orders'
import { call } from '../testing'
import { walletFlows } from './income'

interface Sale {
  id: number
  userId: number
  status: number
  paymentType: number
}

/** What its buyer has, and how they say so. */
const shops: [shop: string, sales: (db: Db) => Sale[], status: number, receive: (id: number) => string][] = [
  [
    'group-buy',
    (db) => db(dispatches).all(),
    dispatchState.shipped,
    (id) => `grouponDeliveryOrder/confirmReceived/${id}`,
  ],
  ['stall', (db) => db(stallOrders).all(), stallOrderState.verified, (id) => `boothOrder/finish/${id}`],
  ['store', (db) => db(storeOrders).all(), storeOrderState.shipped, () => 'personalStoreOrder/confirmReceive'],
]

test.each(shops)(
  '%s: a seller gets what the platform has collected, and nothing for money on their own codes',
  async (...shop) => {
    const [, sales, status, receive] = shop
    const server = await startServer({ quiet: true })
    const sale = sales(server.db).filter((row) => row.status === status)
    const paid = []
    for (const [at, paymentType] of [collection.platform, collection.ownCodes].entries()) {
      const { id, userId } = Object.assign(sale[at]!, { paymentType })
      expect(await call(server, receive(id), { id }, userId)).toMatchObject({ success: true })
      paid.push(server.db(walletFlows).filter((flow) => flow.type === walletFlow.income && flow.originId === id).length)
    }
    expect(paid).toEqual([1, 0])
    await server.close()
  },
)
