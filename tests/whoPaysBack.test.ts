/*
 * Checks who is named as the one to return a buyer's money, in a cancel step's question and in the
 * advice on an order that is over. A server is started for each test, and its rows are changed in
 * place. The order is then fetched through the API as user 1, so the refund rules judge what a
 * buyer's page would receive. The first test runs once per entry of a table that hides how each
 * kind of shop records a payment; the second covers a group order whose payments have moved to
 * another order.
 */
import { afterEach, beforeEach, expect, test } from 'vitest'
import { groupOrders as groupOrderRows, nodesOf } from '../server/groupBuy/orders'
import { startServer, type RunningServer } from '../server/index'
import { stallOrders as stallOrderRows } from '../server/stall/orders'
import { storeOrders as storeOrderRows } from '../server/store/orders'
import { call } from '../server/testing'
import type { PlacedOrder } from '@/api/grouponOrder'
import { groupOrders } from '@/areas/groupBuy/orders/kind'
import { stallOrders } from '@/areas/stall/orders/kind'
import { storeOrders } from '@/areas/store/orders/kind'
import type { AnyOrder, OrderKind, OrderSide } from '@/commerce/orders/orderKind'
import { isOwedBySeller, whomToAsk } from '@/commerce/orders/refunds'
import {
  collection,
  groupOrderState,
  paymentState,
  stallOrderState,
  stallPayment,
  storeOrderState,
} from '@/utils/codes'

let server: RunningServer
beforeEach(async () => {
  server = await startServer({ quiet: true })
})
afterEach(() => server.close())

/** An order of each kind of shop, paid to its seller's codes or not, as its buyer reads it then. */
const shops = [
  {
    seller: '团长',
    kind: groupOrders,
    path: 'grouponOrder/getOne',
    // A function, because the table is built when the module loads, before `beforeEach` has set
    // `server`.
    rows: () => server.db(groupOrderRows),
    pay(id: number, paidAt?: number) {
      // A group order's payment lies on its nodes, so all of them change together. Leaving out
      // `paidAt` puts them back to due, which undoes an earlier call.
      for (const node of nodesOf(server.db, id))
        Object.assign(node, { paidAt, status: paidAt ? paymentState.paid : paymentState.due })
    },
    states: [groupOrderState.unpaid, groupOrderState.paid, groupOrderState.cancelled],
  },
  {
    seller: '摊主',
    kind: stallOrders,
    path: 'boothOrder/getOne',
    rows: () => server.db(stallOrderRows),
    pay: (id: number, paidAt?: number) =>
      Object.assign(server.db(stallOrderRows).find(id)!, {
        paidAt,
        payStatus: paidAt ? stallPayment.paid : stallPayment.due,
      }),
    states: [stallOrderState.unpaid, stallOrderState.toVerify, stallOrderState.passed],
  },
  {
    seller: '店长',
    kind: storeOrders,
    path: 'personalStoreOrder/select',
    rows: () => server.db(storeOrderRows),
    // Replaces the whole list: repeated calls never add up, and no `paidAt` leaves it empty.
    pay: (id: number, paidAt?: number) =>
      Object.assign(server.db(storeOrderRows).find(id)!, { payments: paidAt ? [{ amount: 100, paidAt }] : [] }),
    states: [storeOrderState.unpaid, storeOrderState.paid, storeOrderState.cancelled],
  },
]

test.each(shops)('money on the codes of a $seller: each side is told who gives it back', async (shop) => {
  const { seller, path, pay, rows } = shop
  const kind = shop.kind as unknown as OrderKind<AnyOrder, '取消订单', never>
  // Relies on the order of `states`: open, paid or awaiting a check, then over. For a stall the
  // last is `passed`, not a cancelled state.
  const [unpaid, paid, over] = shop.states as [number, number, number]
  const order = rows().filter(({ userId }) => userId === 1)[0]!
  order.time = server.clock.now()
  // Sets payment, status, vouchers and payment type on every call, so nothing lingers from the
  // read before. Calls share one row and must be awaited in turn.
  async function read(status: number, wanted: { paidAt?: number; vouchers?: string[]; paymentType?: number }) {
    pay(order.id, wanted.paidAt)
    const { vouchers = [], paymentType = collection.ownCodes } = wanted
    Object.assign(order, { status, vouchers, paymentType })
    return (await call<AnyOrder>(server, `${path}/${order.id}`, {}, 1)).data
  }
  const question = (one: AnyOrder, side: OrderSide) => {
    const step = kind.steps.取消订单(one, { side, onPage: false })
    // The refund notice is the question's second line; a step with no question, or with a single
    // line, gives undefined.
    return 'question' in step ? step.question!.split('\n')[1] : undefined
  }
  const [toSeller, toBuyer] = ['买家已付的款项请您自行退还', `退款请联系${seller}`]
  const proof = { vouchers: ['/proof.webp'] }

  // A voucher is enough for the notice, even with the status unpaid and no `paidAt`.
  const proven = await read(unpaid, proof)
  expect([question(proven, 'seller'), question(proven, 'buyer')]).toEqual([toSeller, toBuyer])
  expect(question(await read(paid, { paidAt: 1 }), 'seller')).toBe(toSeller)
  const free = await read(unpaid, {})
  expect([question(free, 'seller'), question(free, 'buyer')]).toEqual([undefined, undefined])

  expect(kind.seller).toBe(seller)
  const owes = async (...state: Parameters<typeof read>) => isOwedBySeller(kind, await read(...state))
  expect(await owes(over, proof)).toBe(true)
  expect(await owes(over, { paidAt: 1 })).toBe(true)
  expect(await owes(over, {})).toBe(false)
  // The same payment as the line before, but collected by the platform, so the seller owes
  // nothing.
  expect(await owes(over, { paidAt: 1, paymentType: collection.platform })).toBe(false)
  expect(await owes(paid, { paidAt: 1 })).toBe(false)

  const advice = async (...state: Parameters<typeof read>) => whomToAsk(kind, await read(...state))
  expect(await advice(over, proof)).toBe(toBuyer)
  // With neither voucher nor payment on record, the advice turns conditional instead of vanishing.
  expect(await advice(over, {})).toBe(`如已付款，请联系${seller}`)
  expect(await advice(over, { paymentType: collection.platform })).toBe('')
  expect(await advice(unpaid, {})).toBe('')
})

test('nobody is sent to their leader for the payments of an order that another has taken over', async () => {
  const [order, other] = server.db(groupOrderRows).filter(({ userId }) => userId === 1)
  // Leaves the first order without nodes. Cancelled with its nodes merely due, it would get
  // `如已付款，请联系团长`, as in the test above; here the advice must be empty.
  for (const node of nodesOf(server.db, order!.id)) node.orderId = other!.id
  Object.assign(order!, { status: groupOrderState.cancelled, paymentType: collection.ownCodes, vouchers: [] })
  const { data } = await call<PlacedOrder>(server, `grouponOrder/getOne/${order!.id}`, {}, 1)
  expect(whomToAsk(groupOrders, data)).toBe('')
})
