import { afterEach, beforeEach, expect, test } from 'vitest'
import { collection, groupOrderState, paymentKind, stallOrderState, storeOrderState } from '../../src/utils/codes'
import type { Db } from '../core'
import { groupOrders, nodesOf } from '../groupBuy/orders'
import { startServer, type RunningServer } from '../index'
import { stallOrders } from '../stall/orders'
import { storeOrders } from '../store/orders'
import { call, payTrade } from '../testing'

let server: RunningServer
beforeEach(async () => {
  server = await startServer({ quiet: true })
})
afterEach(() => server.close())

const waits = ({ status, paymentType }: { status: number; paymentType: number }) =>
  !status && paymentType === collection.platform

interface Shop {
  pay: string
  read: string
  unpaid: (db: Db) => { order: { id: number; userId: number }; payment: number }
  /** What its buyer reads of the money, in the order's record. */
  tells: (amount: number) => object
}

const own = (order: { id: number; userId: number }) => ({ order, payment: order.id })
const shops: [name: string, shop: Shop][] = [
  [
    'group-buy',
    {
      pay: 'grouponOrderPay/pay',
      read: 'grouponOrder/getOne',
      unpaid(db) {
        const [order] = db(groupOrders).filter(waits)
        return { order: order!, payment: nodesOf(db, order!.id)[0]!.id }
      },
      tells: (totalAmount) => ({
        status: groupOrderState.timedOut,
        grouponOrderPayDtos: [{}, { type: paymentKind.refund, totalAmount }],
      }),
    },
  ],
  [
    'stall',
    {
      pay: 'boothOrder/pay',
      read: 'boothOrder/getOne',
      unpaid: (db) => own(db(stallOrders).filter(waits)[0]!),
      tells: (payAmount) => ({ status: stallOrderState.timedOut, payAmount }),
    },
  ],
  [
    'store',
    {
      pay: 'personalStoreOrder/continuePay',
      read: 'personalStoreOrder/select',
      unpaid: (db) => own(db(storeOrders).filter(waits)[0]!),
      tells: (payAmount) => ({ status: storeOrderState.timedOut, orderPays: [{ status: 2, payAmount }] }),
    },
  ],
]

test.each(shops)(
  '%s: money that comes when nobody has looked for an hour goes back, and its order says so',
  async (_, shop) => {
    const { order, payment } = shop.unpaid(server.db)
    const { data: trade } = await call(server, shop.pay, { id: payment, payType: 1 }, order.userId)
    server.clock.move(60 * 60_000)
    const { data: paid } = await payTrade(server, trade.orderNo)
    const { data: closed } = await call(server, `${shop.read}/${order.id}`, {}, order.userId)
    expect(closed).toMatchObject(shop.tells(Number(paid.amount) / 100))
  },
)
