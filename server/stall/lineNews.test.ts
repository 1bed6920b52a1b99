import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { StallCode } from '../../src/api/booth'
import type { CartCard } from '../../src/api/shoppingCart'
import { collection, queueState, shopKind, stallState } from '../../src/utils/codes'
import { systemMessageRecords } from '../chat/chats'
import { startServer, type RunningServer } from '../index'
import { call } from '../testing'
import { people, personNamed } from '../world/people'
import { stallGoods } from './goods'
import { stallOrders } from './orders'
import { busyStall } from './sampleLine'
import { stallNamed, type StallRow } from './stalls'
import { stallTickets } from './tickets'

const minute = 60_000
const seller = '小熊掌柜'

let server: RunningServer
let stall: StallRow
beforeEach(async () => {
  vi.setSystemTime('2026-05-04T10:00:00+08:00')
  server = await startServer({ quiet: true })
  stall = stallNamed(server.db, busyStall)
})
afterEach(async () => {
  await server.close()
  vi.useRealTimers()
})

const as = <Data = Record<string, unknown>>(name: string, path: string, body?: unknown) =>
  call<Data>(server, path, body, personNamed(server.db, name).id)
const ticket = (serialNo: number) => server.db(stallTickets).filter((row) => row.serialNo === serialNo)[0]!
const open = () => as(seller, `booth/open/${stall.id}`)
const close = () => as(seller, `booth/close/${stall.id}`)

/** Who is told what while something is done. */
async function newsOf(act: () => Promise<unknown>) {
  const records = server.db(systemMessageRecords)
  const before = records.all().length
  expect(await act()).toMatchObject({ success: true })
  return records
    .all()
    .slice(before)
    .map(({ userId, content }) => `${server.db(people).find(userId)!.name}: ${content}`)
}
/** Somebody who has nothing to do with any stall is online. */
const beat = () => newsOf(() => as('团长阿柚', 'user/userOnlineHeartbeat'))
const turn = (name: string, number: number, end: string, wanted = '下单并付款') => [
  `${name}: 「${busyStall}」轮到您的${number}号了，请在${end}前${wanted}`,
]

async function scan(name: string) {
  const { data } = await as<StallCode>(seller, `booth/getDynamicQrCode/${stall.id}`)
  await as(name, 'booth/scanQrCode', data)
}

async function order(name: string) {
  const { id: goodsId } = server.db(stallGoods).filter((row) => row.shopId === stall.id && row.name === '小熊挂件')[0]!
  await as(name, `shoppingCart/add/${stall.id}/${shopKind.stall}`, [{ goodsId, quantity: 1 }])
  const asked = { originType: shopKind.stall, originId: stall.id }
  const { data: cart } = await as<CartCard[]>(name, 'shoppingCart/select', asked)
  const ids = cart.flatMap((card) => card.groupListDto.flatMap((batch) => batch.shoppingCartDto.map(({ id }) => id)))
  const { data: preview } = await as(name, `boothOrder/confirm/${stall.id}`, ids)
  const { data } = await as(name, 'boothOrder/buy', preview)
  return server.db(stallOrders).filter(({ orderNo }) => orderNo === data.orderNo)[0]!
}

test('whose turn comes while they wait hears of it once, and again when a break has begun it anew', async () => {
  await beat()
  server.clock.move(7 * minute)
  expect([await beat(), await beat()]).toEqual([turn('青柠汽水', 34, '10:21'), []])
  const link = { title: 'C3', extraData: { id: stall.id, IsPersonal: 0 } }
  expect(server.db(systemMessageRecords).all().at(-1)).toMatchObject(link)

  await close()
  server.clock.move(30 * minute)
  // In the break the next one moves up.
  await as('青柠汽水', `boothQueue/cancel/${ticket(34).id}`)
  expect(await beat()).toEqual([])
  await open()
  expect([await beat(), await beat()]).toEqual([turn('山茶花开了', 35, '10:52'), []])
  await close()
  server.clock.move(minute)
  await open()
  expect(await beat()).toEqual(turn('山茶花开了', 35, '10:53'))
})

test('who has the turn as soon as they come hears nothing, unless the stall has yet to open', async () => {
  for (const row of server.db(stallTickets).all()) row.status = queueState.done
  await scan('柠檬不酸')
  expect(await beat()).toEqual([])

  ticket(43).status = queueState.done
  await close()
  await scan('白桃乌龙')
  expect(await beat()).toEqual([])
  server.clock.move(minute)
  stall.paymentType = collection.ownCodes
  await open()
  expect(await beat()).toEqual(turn('白桃乌龙', 44, '10:16', '下单'))
})

test('who has ordered knows of their turn, also when the order ends within it', async () => {
  await beat()
  server.clock.move(7 * minute)
  // Between two heartbeats, and then through a break.
  await as('青柠汽水', `boothOrder/cancel/${(await order('青柠汽水')).id}`)
  expect([ticket(34).status, await beat()]).toEqual([queueState.waiting, []])
  const { id } = await order('青柠汽水')
  await close()
  server.clock.move(minute)
  await open()
  await as('青柠汽水', `boothOrder/cancel/${id}`)
  expect([ticket(34).status, await beat()]).toEqual([queueState.waiting, []])

  // What wasn't paid in a longer break is over, and with the new turn they may order again.
  await order('青柠汽水')
  await close()
  server.clock.move(31 * minute)
  await open()
  expect(await beat()).toEqual(turn('青柠汽水', 34, '10:54'))
})

test('a deleted stall leaves numbers behind, and keeps nobody from being online', async () => {
  for (const { id } of server.db(stallOrders).filter((row) => row.stallId === stall.id))
    server.db(stallOrders).remove(id)
  const gone = await newsOf(() => as(seller, `booth/delete/${stall.id}`))
  expect(gone).toContain(`山茶花开了: 「${busyStall}」35号因摊位结束已取消`)
  expect(await beat()).toEqual([])
})

test('who stands in the line of a stall that ends hears of it, once, or of the order that ends with it', async () => {
  await beat()
  server.clock.move(7 * minute)
  await order('青柠汽水')
  const end = () => newsOf(() => as(seller, 'booth/update', { id: stall.id, status: stallState.ended }))
  const told = await end()
  const to = (name: string) => told.filter((one) => one.startsWith(name))
  expect(to('青柠汽水')).toEqual([`青柠汽水: 「${busyStall}」34号订单因摊位结束已取消`])
  expect(to('山茶花开了')).toEqual([`山茶花开了: 「${busyStall}」35号因摊位结束已取消`])
  expect([await end(), await beat()]).toEqual([[], []])
})

test('whose number the seller takes hears of it, once; who gives it back knows', async () => {
  const cancel = (name: string, serialNo: number) => newsOf(() => as(name, `boothQueue/cancel/${ticket(serialNo).id}`))
  const told = [`山茶花开了: 「${busyStall}」35号已被摊主取消，请重新扫码排号`]
  expect([await cancel(seller, 35), await cancel(seller, 35)]).toEqual([told, []])
  expect([await cancel('南瓜不是瓜', 36), await cancel(seller, 36)]).toEqual([[], []])
})
