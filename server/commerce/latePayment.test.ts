import { afterEach, beforeEach, expect, test } from 'vitest'
import {
  collection,
  groupOrderState,
  paymentKind,
  stallOrderState,
  storeOrderState,
  storeTransferState,
} from '../../src/utils/codes'
import { yuanText } from '../../src/utils/money'
import { addresses } from '../account/addresses'
import { systemMessageRecords } from '../chat/chats'
import type { Db } from '../core'
import { groupOrders, nodesOf } from '../groupBuy/orders'
import { startServer, type RunningServer } from '../index'
import { stallOrders } from '../stall/orders'
import { storeOrders } from '../store/orders'
import { storeTransfers } from '../store/transfers'
import { call, payTrade } from '../testing'
import { personNamed } from '../world/people'
import { walletFlows } from './income'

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
  '%s: money that comes when nobody has looked for an hour goes back, and its order says so, as does a message',
  async (_, shop) => {
    const { order, payment } = shop.unpaid(server.db)
    const { data: trade } = await call(server, shop.pay, { id: payment, payType: 1 }, order.userId)
    server.clock.move(60 * 60_000)
    const { data: paid } = await payTrade(server, trade.orderNo)
    const { data: closed } = await call(server, `${shop.read}/${order.id}`, {}, order.userId)
    expect(closed).toMatchObject(shop.tells(Number(paid.amount) / 100))
    const content = `您的付款已失效，¥${yuanText(Number(paid.amount))} 将原路退回`
    const told = { userId: order.userId, content, extraData: { id: order.id } }
    expect(server.db(systemMessageRecords).all().at(-1)).toMatchObject(told)
  },
)

test.each(shops)('%s: money that comes twice is taken once', async (_, shop) => {
  const { order, payment } = shop.unpaid(server.db)
  const open = async () => (await call(server, shop.pay, { id: payment, payType: 1 }, order.userId)).data.orderNo
  const given = await open()
  await call(server, 'grouponOrderPay/handlerPayError', { tradeNo: given }, order.userId)
  const { length } = server.db(walletFlows).all()
  for (const trade of [await open(), given]) await payTrade(server, trade)
  expect(server.db(walletFlows).all().slice(length)).toMatchObject([{ userId: order.userId, originId: order.id }])
})

/** What 林小满 gives away: the order, and what the card in the chat knows it by. */
const offers: [name: string, family: string, offer: () => Promise<[{ userId: number }, id: unknown]>][] = [
  [
    'group-buy',
    'grouponOrder',
    async () => {
      const [order] = server
        .db(groupOrders)
        .filter(({ userId, status }) => userId === 1 && status === groupOrderState.paid)
      return [order!, (await call(server, `grouponOrder/startTransferOrder/${order!.id}`, {}, 1)).data]
    },
  ],
  [
    'store',
    'personalStoreTransferRecord',
    async () => {
      const [offer] = server.db(storeTransfers).filter(({ status }) => status === storeTransferState.approved)
      return [server.db(storeOrders).find(offer!.orderId)!, offer!.id]
    },
  ],
]

test.each(offers)(
  '%s: whoever accepts an order after somebody who never paid gets a trade of their own',
  async (_, family, offer) => {
    const [order, id] = await offer()
    const [home] = server.db(addresses).all()
    const [first, second] = ['小鹿', '阿圆'].map((name) => personNamed(server.db, name).id) as [number, number]
    for (const userId of [first, second]) server.db(addresses).add({ ...home!, id: undefined, userId })
    const accept = async (userId: number) =>
      (await call(server, `${family}/receiveTransferOrder/${id}/1`, {}, userId)).data.orderNo
    const left = await accept(first)
    server.clock.move(16 * 60_000)
    await payTrade(server, await accept(second))
    expect(order.userId).toBe(second)
    expect((await payTrade(server, left)).data).toMatchObject({ status: 'returned' })
  },
)
