import { afterEach, beforeEach, expect, test } from 'vitest'
import { collection, dispatchState, groupOrderState, stallOrderState, storeOrderState } from '../../src/utils/codes'
import { systemMessageRecords } from '../chat/chats'
import { dispatches } from '../groupBuy/dispatches'
import { groupBuyNamed } from '../groupBuy/groupBuys'
import { groupOrders } from '../groupBuy/orders'
import { startServer, type RunningServer } from '../index'
import { storeOrders } from '../personalStore/orders'
import { busyStall } from '../stall/sampleLine'
import { ordersOf } from '../stall/orders'
import { stallNamed } from '../stall/stalls'
import { ticketOf } from '../stall/tickets'
import { call } from '../testing'
import { people, personNamed } from '../world/people'

let server: RunningServer
beforeEach(async () => {
  server = await startServer({ quiet: true })
})
afterEach(() => server.close())

const as = <Data = Record<string, unknown>>(name: string, path: string, body?: unknown) =>
  call<Data>(server, path, body, personNamed(server.db, name).id)

/** Who hears what of a step. */
async function news(name: string, path: string, body?: unknown) {
  const records = server.db(systemMessageRecords)
  const before = records.all().length
  expect(await as(name, path, body)).toMatchObject({ success: true })
  return records
    .all()
    .slice(before)
    .map(({ userId, content }) => `${server.db(people).find(userId)!.name}: ${content}`)
}

test('whoever ends what somebody has paid for tells them, once, what becomes of their money', async () => {
  const { db } = server
  const isHers = (wanted: number) => (row: { userId: number; status: number }) =>
    row.userId === 1 && row.status === wanted
  const [online, byCodes] = db(groupOrders).filter(isHers(groupOrderState.toDispatch))
  const [unpaid] = db(groupOrders).filter(isHers(groupOrderState.unpaid))
  const [parcel] = db(dispatches).filter(isHers(dispatchState.toShip))
  const [sent] = db(storeOrders).filter(isHers(storeOrderState.toShip))
  const [first, second, third] = ordersOf(db, stallNamed(db, busyStall).id).filter(
    ({ status }) => status === stallOrderState.toVerify,
  )
  for (const order of [byCodes!, second!, third!]) order.paymentType = collection.ownCodes
  // The money is on the stall's code; nobody there has looked yet.
  Object.assign(third!, { status: stallOrderState.unpaid, paidAt: undefined, vouchers: ['/proof.webp'] })

  const endings: [seller: string, path: string, told?: string, body?: object][] = [
    ['团长阿柚', `grouponOrder/cancel/${online!.id}`, '的订单已取消，¥139.60 将原路退回'],
    ['团长阿柚', `grouponOrder/cancel/${online!.id}`],
    ['团长阿柚', `grouponOrder/cancel/${byCodes!.id}`, '的订单已取消，退款请联系团长'],
    ['团长阿柚', `grouponOrder/cancel/${unpaid!.id}`, '的订单已取消'],
    ['团长阿柚', `grouponDeliveryOrder/cancel/${parcel!.id}`, '已取消，¥8.40 将原路退回'],
    ['云朵贩卖机', 'personalStoreOrder/cancel', '已取消，¥36.10 将原路退回', { id: sent!.id }],
    ['小熊掌柜', `boothOrder/passQueue/${first!.id}`, '已过号，¥40.00 将原路退回'],
    ['小熊掌柜', `boothQueue/passQueue/${ticketOf(db, second!.id)!.id}`, '已过号，退款请联系摊主'],
    ['小熊掌柜', `boothOrder/cancel/${third!.id}`, '已被摊主取消，退款请联系摊主'],
  ]
  for (const [seller, path, told, body] of endings) {
    expect(await news(seller, path, body), path).toEqual(told ? [expect.stringMatching(`${told}$`)] : [])
  }
})

test('all buyers of a group-buy that is called off hear of it, once', async () => {
  const title = '三人立牌，凑齐就发'
  const abort = `groupon/abortiveGroupon/${groupBuyNamed(server.db, title).id}`
  const told = await news('七七同学', abort)
  expect(told).toHaveLength(4)
  expect(told).toContain(`林小满: 「${title}」已流团，¥42.00 将原路退回`)
  expect(await news('七七同学', abort)).toEqual([])
})
