/*
 * These tests send requests to a stall backend as named people and compare the answers with the
 * rows in its tables. Each test starts its own server at a fixed time and moves that server's
 * clock to let turns, breaks and days pass. A purchase runs from the cart through a confirmed
 * preview to an order and its payment, and the helpers below cover those steps in that order. Rows
 * taken from the tables are live objects: a test may keep one and see later changes in it, or
 * assign to it to prepare a state that no request would set up as quickly.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { coupons } from '../server/commerce/coupons'
import { payments } from '../server/commerce/payments'
import { startServer, type RunningServer } from '../server/index'
import { stallGoods, stallSpecifications } from '../server/stall/goods'
import { stallOrders } from '../server/stall/orders'
import { stallAdmins } from '../server/stall/staff'
import { stallNamed } from '../server/stall/stalls'
import { stallTickets } from '../server/stall/tickets'
import { call, payTrade } from '../server/testing'
import { personNamed } from '../server/world/people'
import type { Booth } from '@/api/booth'
import type { BoothOrder, BoothOrderPreview } from '@/api/boothOrder'
import type { BoothQueue } from '@/api/boothQueue'
import type { CartCard } from '@/api/shoppingCart'
import { collection, queueState, shelf, stallOrderState } from '@/utils/codes'
import { readMoment } from '@/utils/serverTime'

/**
 * The clock counts in milliseconds, so a move of 7 * minute is 420,000.
 */
const minute = 60_000
const [drawer, bears, clouds] = ['林小满的抽屉', '小熊掌柜的小摊', '云朵贩卖机｜原创贴纸']

let server: RunningServer
// The time is set before the server starts, so that the server begins its day at it. Without fake
// timers this call replaces the date alone, and the real timers behind network requests keep
// running. The offset in the string makes it the same instant in whatever time zone the tests run.
beforeEach(async () => {
  // What a line does depends on the day: no midnight comes into these hours.
  vi.setSystemTime('2026-05-04T10:00:00+08:00')
  server = await startServer({ quiet: true })
})
afterEach(async () => {
  await server.close()
  vi.useRealTimers()
})

/**
 * The person is looked up by name for each request, so one test can switch between buyer, seller
 * and helper from line to line.
 */
const as = <Data>(name: string, path: string, body: unknown = {}) =>
  call<Data>(server, path, body, personNamed(server.db, name).id)
const stall = (title: string) => stallNamed(server.db, title)
/**
 * The lookup needs the stall as well as the name, since a copied stall has goods of the same
 * names. It reads the current name, so goods that were renamed must be asked for by their new one.
 */
const goods = (title: string, name: string) =>
  server.db(stallGoods).filter((row) => row.shopId === stall(title).id && row.name === name)[0]!
const orderNo = (title: string, serialNo: number) =>
  server.db(stallOrders).filter((row) => row.stallId === stall(title).id && row.serialNo === serialNo)[0]!
/**
 * Unlike orderNo, this goes by the number alone, and the first row that carries it counts.
 */
const ticket = (serialNo: number) => server.db(stallTickets).filter((row) => row.serialNo === serialNo)[0]!

async function fillCart(name: string, title: string, wanted: string, quantity: number) {
  await as(name, `shoppingCart/add/${stall(title).id}/1`, [{ goodsId: goods(title, wanted).id, quantity }])
}

/**
 * Confirms everything that the person's cart holds for this stall: cards, their groups and the
 * lines in them are flattened into one list of cart line ids. The preview that comes back carries
 * the id by which buy finds the proposal again.
 */
async function propose(name: string, title: string) {
  const { data } = await as<CartCard[]>(name, 'shoppingCart/select', { originType: 1, originId: stall(title).id })
  const ids = data.flatMap((card) => card.groupListDto.flatMap((batch) => batch.shoppingCartDto.map(({ id }) => id)))
  return as<BoothOrderPreview>(name, `boothOrder/confirm/${stall(title).id}`, ids)
}

/**
 * The server goes by the id in the preview. Tests may therefore send the whole preview, an altered
 * one or the id alone.
 */
const buy = (name: string, preview: object) => as<{ orderNo: string }>(name, 'boothOrder/buy', preview)
const pay = (trade: { orderNo: string }) => payTrade(server, trade.orderNo)
const codeOf = async (name: string, id: unknown) => (await as<{ code: string }>(name, `boothOrder/getOrderCode/${id}`)).data // prettier-ignore

test('a purchase goes from the cart to the bag once, whoever repeats what', async () => {
  await fillCart('青柠汽水', drawer, '星空徽章', 3)
  const { data: preview } = await propose('青柠汽水', drawer)
  // Three badges at 18 yuan make 54. The gift is a row of its own with gift set to 1 and adds
  // nothing to the total.
  expect(preview).toMatchObject({ totalAmount: 54 })
  expect(preview.boothOrderGoodsDto.map(({ goodsName, gift }) => [goodsName, gift])).toEqual([['星空徽章', 0], ['小熊贴纸', 1]]) // prettier-ignore

  const first = await buy('青柠汽水', { ...preview, totalAmount: 0.01 })
  // The first purchase claimed a total of 0.01. Sending the same proposal again with the right
  // total gives the very same answer, so it creates no second order.
  expect(await buy('青柠汽水', preview)).toEqual(first)
  // There were 10 badges, and 3 were taken once: 10 - 3 = 7. A repeat that counted would leave 4.
  expect(goods(drawer, '星空徽章').residue).toBe(7)
  const order = server.db(stallOrders).filter((row) => row.orderNo === first.data.orderNo)[0]!
  expect(order.serialNo).toBe(24)

  await pay(first.data)
  // A page may report a failed payment although the money has arrived. That report must not undo
  // the payment.
  await as('青柠汽水', 'boothOrder/handlerPayError', { orderNo: order.orderNo })
  // Payments are kept in hundredths of a yuan, so 54 yuan are 5400, whatever total the page sent.
  // Matching against an array also checks its length: there is exactly one payment.
  expect(server.db(payments).filter((row) => row.orderNo === order.orderNo)).toMatchObject([{ status: 'paid', amount: 5400 }]) // prettier-ignore

  const code = await codeOf('青柠汽水', order.id)
  expect(await as('云朵贩卖机', 'boothOrder/verify', code)).toMatchObject({ success: false })
  // Its seller reads the number of the order that it names, and hands that one out.
  expect((await as('阿澈', 'boothOrder/verify', { ...code, id: orderNo(drawer, 19).id })).message).toBe('核销码无效')
  expect(await as('阿澈', 'boothOrder/verify', code)).toMatchObject({ success: true })
  // A second reading of the code is refused with the time of the first, even when another person
  // of the stall reads it.
  expect((await as('林小满', 'boothOrder/verify', code)).message).toMatch(/^该订单已于\d\d:\d\d核销$/)
  expect((await as('林小满', `boothOrder/cancel/${order.id}`)).message).toContain('待收货')
  expect(await as('青柠汽水', `boothOrder/finish/${order.id}`)).toMatchObject({ success: true })
  expect(order.status).toBe(stallOrderState.done)
})

test('two hundred buyers of fifty pieces: fifty get one, the others hear what is missing', async () => {
  const badge = goods(drawer, '星空徽章')
  // Writing to the row sets the stock without a request; the server sells from this same object.
  badge.residue = 50
  await fillCart('青柠汽水', drawer, '星空徽章', 1)
  const { data: preview } = await propose('青柠汽水', drawer)
  const { proposals } = await import('../server/commerce/proposals')
  const { cartLines } = await import('../server/commerce/cart')
  // The ids are taken off so that add can give each copy an id of its own.
  const { id: _id, ...proposal } = server.db(proposals).find(preview.id)!
  const { id: _line, ...line } = server.db(cartLines).find(proposal.lines[0]!.cartId)!
  // Every buyer needs a proposal and a cart line of their own. Two hundred requests with one
  // proposal would count as repeats of a single purchase and take one badge.
  const bodies = Array.from({ length: 200 }, () => {
    const { id: cartId } = server.db(cartLines).add(line)
    return server.db(proposals).add({ ...proposal, lines: [{ ...proposal.lines[0]!, cartId }] })
  })
  // All requests are sent before any answer is awaited, so that they compete for the same stock.
  const answers = await Promise.all(bodies.map(({ id }) => buy('青柠汽水', { id })))
  expect(answers.filter(({ success }) => success)).toHaveLength(50)
  // The set folds the 150 refusals into their distinct messages, so a single different failure
  // among them would show.
  expect(new Set(answers.filter(({ success }) => !success).map(({ message }) => message))).toEqual(
    new Set(['「星空徽章」库存不足']),
  )
  expect(badge.residue).toBe(0)
})

test('a queue gives one turn after the other, and an unpaid order ends with its turn', async () => {
  const id = stall(bears).id
  const waresBefore = goods(bears, '小熊挂件').residue
  await fillCart('青柠汽水', bears, '小熊挂件', 2)
  // At 10:00 the turn still belongs to number 33, so the holder of 34 is told to wait.
  const early = await as('青柠汽水', `boothOrder/validateBuy/${id}`)
  expect(early.message).toContain('34号')

  // After seven minutes the turn of number 33 has run out and 34 is at the front.
  server.clock.move(7 * minute)
  const current = () => as<BoothQueue[]>('一颗豆', 'boothQueue/select', { boothId: id, statusList: [0, 4], size: 1 })
  const { data: [holder] } = await current() // prettier-ignore
  expect(holder).toMatchObject({ serialNo: 34, status: queueState.waiting, orderId: null })

  // Who has paid stands in line until their bag is handed out.
  const [first] = (await as<BoothQueue[]>('一颗豆', 'boothQueue/select', { boothId: id, statusList: [0, 4, 5] })).data
  expect(first!.serialNo).toBeLessThan(34)
  expect((await as('一颗豆', `booth/getOne/${id}`)).data).toMatchObject({ currSerialNo: first!.serialNo })

  const { data: preview } = await propose('青柠汽水', bears)
  const { data: trade } = await buy('青柠汽水', preview)
  const [order] = (await as<BoothOrder[]>('青柠汽水', 'boothOrder/select', { boothId: id })).data
  // The order takes its number from the ticket, and as its start the moment at which the ticket's
  // turn began, not the moment of purchase.
  expect(order).toMatchObject({ serialNo: 34, queueOrderTime: holder!.orderTime, status: 0 })
  expect((await as('青柠汽水', `boothQueue/cancel/${holder!.id}`)).message).toBe('请先取消订单后再取消排队')
  // The two pieces leave the stock with the order, before any money has come.
  expect(goods(bears, '小熊挂件').residue).toBe(waresBefore - 2)

  // A turn lasts more than 14 and less than 16 minutes by the tests below, and part of this one
  // has already passed.
  server.clock.move(15 * minute)
  expect((await current()).data[0]).toMatchObject({ serialNo: 35 })
  // With the turn the order has ended too, and its two pieces are back on the shelf.
  expect(goods(bears, '小熊挂件').residue).toBe(waresBefore)
  expect(ticket(34).status).toBe(queueState.timedOut)
  // Money that comes now goes back.
  await pay(trade)
  // The late payment is recorded and returned; it must not bring the order back to life, since its
  // goods may have been sold to the next in line.
  expect(server.db(payments).filter((row) => row.orderNo === trade.orderNo)).toMatchObject([{ status: 'returned' }])
  expect(server.db(stallOrders).find(order!.id)!.status).toBe(stallOrderState.timedOut)
})

test('an order that is called off within its turn leaves the turn', async () => {
  server.clock.move(7 * minute)
  await fillCart('青柠汽水', bears, '小熊挂件', 1)
  const { data: trade } = await buy('青柠汽水', (await propose('青柠汽水', bears)).data)
  const order = server.db(stallOrders).filter((row) => row.orderNo === trade.orderNo)[0]!
  await as('青柠汽水', `boothOrder/cancel/${order.id}`)
  // Cancelling frees the ticket but keeps it waiting, so the buyer could still order again within
  // the same turn.
  expect(ticket(34)).toMatchObject({ status: queueState.waiting, orderId: undefined })
  expect(await as('青柠汽水', `boothQueue/cancel/${ticket(34).id}`)).toMatchObject({ success: true })
  // Once 34 has given up the ticket as well, number 35 may buy at once without waiting for the
  // rest of the turn.
  expect(await as('山茶花开了', `boothOrder/validateBuy/${stall(bears).id}`)).toMatchObject({ success: true })
})

test('a closed stall stops the turn, and opening starts it anew', async () => {
  const id = stall(bears).id
  await as('小熊掌柜', `booth/close/${id}`)
  // An hour is several turns long, yet number 33 must still be at the front afterwards, because a
  // closed stall lets no turn run.
  server.clock.move(60 * minute)
  expect((await as('阿圆', `boothOrder/validateBuy/${id}`)).message).toContain('已收摊')
  // A phone would count a turn down that doesn't run.
  const line = async () =>
    (await as<BoothQueue[]>('阿圆', 'boothQueue/select', { boothId: id, statusList: [0, 4] })).data
  expect((await line())[0]).toMatchObject({ serialNo: 33, orderTime: null })
  await as('阿澈', `booth/open/${id}`)
  // The turn counts from the opening and not from where it stood before the break: its start lies
  // within the last minute.
  expect(readMoment((await line())[0]!.orderTime)!.getTime()).toBeGreaterThan(server.clock.now() - minute)
  // Fourteen minutes after opening, 33 may still buy. Two minutes later, at sixteen, the turn has
  // gone to 34.
  server.clock.move(14 * minute)
  expect(await as('阿圆', `boothOrder/validateBuy/${id}`)).toMatchObject({ success: true })
  server.clock.move(2 * minute)
  expect(await as('青柠汽水', `boothOrder/validateBuy/${id}`)).toMatchObject({ success: true })
})

test('a number outlives a break with its unpaid order, but not its day nor its stall', async () => {
  const { id } = stall(bears)
  const set = (path: 'open' | 'close') => as('小熊掌柜', `booth/${path}/${id}`)
  const validate = async (name: string) => (await as(name, `boothOrder/validateBuy/${id}`)).message
  const scan = async (name: string) => {
    const { data } = await as<object>('小熊掌柜', `booth/getDynamicQrCode/${id}`)
    return (await as(name, 'booth/scanQrCode', data)).message
  }
  server.clock.move(7 * minute)
  await fillCart('青柠汽水', bears, '小熊挂件', 1)
  const { data: trade } = await buy('青柠汽水', (await propose('青柠汽水', bears)).data)
  // The field is renamed to no because orderNo is already the helper above.
  const order = server.db(stallOrders).filter(({ orderNo: no }) => no === trade.orderNo)[0]!
  await set('close')
  // The break of 31 minutes ends the unpaid order, while its ticket stays in line without an
  // order.
  server.clock.move(31 * minute)
  await set('open')
  expect(order.status).toBe(stallOrderState.timedOut)
  expect(ticket(34)).toMatchObject({ status: queueState.waiting, orderId: undefined })
  // The turn has started anew with the opening, so 14 minutes on it still holds. With two more it
  // is over, and the number is lost for good.
  server.clock.move(14 * minute)
  expect(await as('青柠汽水', `boothOrder/validateBuy/${id}`)).toMatchObject({ success: true })
  server.clock.move(2 * minute)
  expect(await validate('青柠汽水')).toBe('您的34号已超时，请重新扫码排号')

  await set('close')
  server.clock.move(24 * 60 * minute)
  await set('open')
  // Numbers left waiting from the day before are closed when the stall opens again, at both ends
  // of the line.
  expect([35, 42].map((number) => ticket(number).status)).toEqual([queueState.timedOut, queueState.timedOut])
  expect(await scan('柠檬不酸')).toBe('扫码成功')
  // With the old line gone, a number drawn today has its turn at once.
  expect(await as('柠檬不酸', `boothOrder/validateBuy/${id}`)).toMatchObject({ success: true })
  // A paid ticket is not swept away with the waiting ones: even a day later its buyer is sent to
  // the seller to cancel it.
  expect((await as('小鹿', `boothQueue/cancel/${ticket(21).id}`)).message).toBe('订单已支付，如需取消请联系摊主')

  await as('小熊掌柜', 'booth/update', { id, status: 4 })
  expect(await scan('白桃乌龙')).toBe('摊位已结束')
  // Ending the stall also empties its line. This person could buy a moment ago and now has no
  // waiting ticket there.
  expect((await as('柠檬不酸', 'boothQueue/select', { boothId: id, statusList: [0] })).data).toEqual([])
})

test('whoever comes first in the morning has the turn, though nobody has looked at the line since', async () => {
  const shop = stall(bears)
  // The purchase at 10:07 falls three minutes before closing time, and 23 hours later it is 09:07,
  // seven minutes after opening.
  const hours = { openType: 1, openTime: '2026-05-01 09:00:00', closeTime: '2026-05-01 10:10:00' }
  Object.assign(shop, hours, { paymentType: collection.ownCodes })
  server.clock.move(7 * minute)
  await fillCart('青柠汽水', bears, '小熊挂件', 1)
  const { data: trade } = await buy('青柠汽水', (await propose('青柠汽水', bears)).data)
  // No request reaches the server in between, so closing, opening and the change of day must all
  // take effect when the next one comes in.
  server.clock.move(23 * 60 * minute)

  // Number 35 of the day before.
  const { data: code } = await as<object>('小熊掌柜', `booth/getDynamicQrCode/${shop.id}`)
  await as('山茶花开了', 'booth/scanQrCode', code)
  // The old number 35 doesn't stand in the way of a new one, and neither does 34 with its unpaid
  // order.
  expect(await as('山茶花开了', `boothOrder/validateBuy/${shop.id}`)).toMatchObject({ success: true })
  const unpaid = server.db(stallOrders).filter(({ orderNo: no }) => no === trade.orderNo)[0]!
  expect(unpaid.status).toBe(stallOrderState.timedOut)
})

test('an order that its seller’s codes collect outlives its number, and brings it back when it is paid', async () => {
  const shop = stall(bears)
  shop.paymentType = collection.ownCodes
  server.clock.move(7 * minute)
  await fillCart('青柠汽水', bears, '小熊挂件', 1)
  const { data: trade } = await buy('青柠汽水', (await propose('青柠汽水', bears)).data)
  const order = server.db(stallOrders).filter(({ orderNo: no }) => no === trade.orderNo)[0]!
  // Sixteen minutes are more than a turn. Where the platform collects the money, the order would
  // end here together with its ticket.
  server.clock.move(16 * minute)

  expect(await as('山茶花开了', `boothOrder/validateBuy/${shop.id}`)).toMatchObject({ success: true })
  // The two part ways: the ticket is timed out so that the line can go on, while the order stays
  // open, since the buyer may already have paid the seller directly.
  expect([order.status, ticket(34).status]).toEqual([stallOrderState.unpaid, queueState.timedOut])
  const { data: code } = await as<object>('小熊掌柜', `booth/getDynamicQrCode/${shop.id}`)
  // As long as that order is open, its buyer gets no second number.
  expect((await as('青柠汽水', 'booth/scanQrCode', code)).message).toBe('您有待支付的订单，请先支付或取消')
  const proof = { id: order.id, payCertificatePic: '["/app/files/proof.webp"]' }
  expect(await as('青柠汽水', 'boothOrder/uploadPaymentCertificatePic', proof)).toMatchObject({ success: true })
  // Who has paid must not read that they owe it.
  expect((await as('青柠汽水', 'booth/scanQrCode', code)).message).toBe('您的34号订单已传凭证，请等待摊主核对')
  expect((await as('青柠汽水', `boothOrder/validateBuy/${shop.id}`)).message).toBe(
    '您的34号订单已传凭证，请等待摊主核对',
  )
  // Its seller has looked, and nothing has come: nobody waits for them any more.
  await as('小熊掌柜', 'boothOrder/updateOrderStatus', { ids: [order.id], status: stallOrderState.unpaid })
  // Setting the order back to unpaid changes the answer too: the proof sent earlier no longer
  // counts as waiting to be checked.
  expect((await as('青柠汽水', 'booth/scanQrCode', code)).message).toBe('您有待支付的订单，请先支付或取消')

  // What may be paid isn't closed overnight, and holds nobody up.
  server.clock.move(24 * 60 * minute)
  await as('小熊掌柜', 'boothOrder/updateOrderStatus', { ids: [order.id], status: 1 })
  // The seller's confirmation moves both rows: the order waits to be handed out, and the ticket
  // that had timed out is back in line as paid. Unlike the unpaid order in the test above, this
  // one has had a proof uploaded, and it survives the night.
  expect([order.status, ticket(34).status]).toEqual([stallOrderState.toVerify, queueState.paid])
})

test('a stall that never closes keeps no goods for an unpaid order of the day before', async () => {
  stall(bears).paymentType = collection.ownCodes
  const { residue } = goods(bears, '小熊挂件')
  server.clock.move(7 * minute)
  await fillCart('青柠汽水', bears, '小熊挂件', 1)
  await buy('青柠汽水', (await propose('青柠汽水', bears)).data)
  // A request goes out before the stock is read, so the check also holds if old orders are closed
  // only when somebody asks for something.
  const left = async () => {
    await as('青柠汽水', 'boothGoodsMaster/select', { boothId: stall(bears).id })
    return goods(bears, '小熊挂件').residue
  }
  // It was 10:07 and is now 23:07, still the same day, so the piece stays reserved. The next hour
  // leads to 00:07, and the piece is free again.
  server.clock.move(13 * 60 * minute)
  expect(await left()).toBe(residue - 1)
  server.clock.move(60 * minute)
  expect(await left()).toBe(residue)
})

test('an order from just before midnight is paid after it, and holds up nobody of the next day', async () => {
  const shop = stall(bears)
  shop.paymentType = collection.ownCodes
  const scan = async (name: string) => {
    const { data: code } = await as<object>('小熊掌柜', `booth/getDynamicQrCode/${shop.id}`)
    await as(name, 'booth/scanQrCode', code)
  }
  // From 10:00 this leads to 23:50. The turn that starts there reaches beyond midnight.
  server.clock.move((13 * 60 + 50) * minute)
  await scan('白桃乌龙')
  await fillCart('白桃乌龙', bears, '小熊挂件', 1)
  const { data: trade } = await buy('白桃乌龙', (await propose('白桃乌龙', bears)).data)
  const order = server.db(stallOrders).filter(({ orderNo: no }) => no === trade.orderNo)[0]!
  // Now it is 00:06. An order from 10:07 would have ended with the day, but this one is only 16
  // minutes old.
  server.clock.move(16 * minute)
  // Returns the first number in line next to the number that the stall itself shows as current;
  // the two must agree.
  const current = async () => {
    const line = { boothId: shop.id, statusList: [0, 4, 5] }
    const [first] = (await as<BoothQueue[]>('一颗豆', 'boothQueue/select', line)).data
    const { data } = await as<Booth>('一颗豆', `booth/getOne/${shop.id}`)
    return [first!.serialNo, data.currSerialNo]
  }
  // Only the request matters here, and its result is dropped: looking at the line after midnight
  // must not close the order, and neither must closing the stall below.
  await current()
  expect(order.status).toBe(stallOrderState.unpaid)
  await as('小熊掌柜', `booth/close/${shop.id}`)
  expect(order.status).toBe(stallOrderState.unpaid)

  await as('小熊掌柜', 'boothOrder/updateOrderStatus', { ids: [order.id], status: 1 })
  expect(ticket(order.serialNo).status).toBe(queueState.paid)
  // From 00:06 to 09:06, when the stall opens for the new day.
  server.clock.move(9 * 60 * minute)
  await as('小熊掌柜', `booth/open/${shop.id}`)
  await scan('柠檬不酸')
  // Numbers go on counting overnight instead of starting from one. The paid ticket of the evening
  // before is no longer at the front, so the new one is current at once.
  const next = order.serialNo + 1
  expect(await current()).toEqual([next, next])
})

test('whoever is passed over after paying has their money and the stall its goods', async () => {
  const order = orderNo(bears, 22)
  // The stock is copied as a number here, because the row itself will change.
  const { goodsId, quantity } = order.lines[0]!
  const { residue } = server.db(stallGoods).find(goodsId)!
  // Two helpers pass the same order one after the other. The goods must come back once, so the
  // stock below grows by quantity and not by twice that.
  for (const name of ['阿澈', '阿树']) await as(name, `boothOrder/passQueue/${order.id}`)
  expect(order).toMatchObject({ status: stallOrderState.passed, payStatus: 6 })
  expect(ticket(22).status).toBe(queueState.passed)
  expect(server.db(stallGoods).find(goodsId)!.residue).toBe(residue + quantity)
  expect((await as('林小满', `boothOrder/passQueue/${orderNo(bears, 23).id}`)).message).toBe('无操作权限')
  // The row has moved up under the thumb: a ticket that was handed out meanwhile can't be passed.
  const { code } = orderNo(bears, 21)
  // The code is read from the row, as if the buyer had shown it. After this the order is handed
  // out, and passing its ticket is refused and leaves the status alone.
  await as('阿树', 'boothOrder/verify', { code })
  expect(await as('阿澈', `boothQueue/passQueue/${ticket(21).id}`)).toMatchObject({ success: false })
  expect(ticket(21).status).toBe(queueState.verified)
})

test('a queue number is for who stands at the table, and one for each', async () => {
  const id = stall(bears).id
  const show = async () => (await as<object>('小熊掌柜', `booth/getDynamicQrCode/${id}`)).data
  const code = await show()
  // The code carries these three fields and nothing else, in this order.
  expect(Object.keys(code)).toEqual(['id', 'type', 'code'])
  // The shown code is spread last, so an orderType of its own replaces 'stall'. That is how the
  // code of an order gets into the same scanner below.
  const scan = (name: string, shown: object) => as(name, 'booth/scanQrCode', { orderType: 'stall', ...shown })
  // Scanning twice is no error, but the second scan hands out no further number: the highest stays
  // at 43.
  for (const _ of [1, 2]) expect(await scan('柠檬不酸', code)).toMatchObject({ success: true })
  const highest = () => as<number>('一颗豆', `booth/getBoothMaxSerialNo/${id}`)
  expect((await highest()).data).toBe(43)
  // After 46 seconds the same code is refused as expired, while a freshly fetched one works.
  server.clock.move(46_000)
  expect((await scan('一颗豆', code)).message).toBe('动态码已过期，请重新扫描')
  expect(await scan('一颗豆', await show())).toMatchObject({ success: true })
  // Codes of orders and of stalls are told apart.
  const own = { orderType: 'StallOrder', ...(await codeOf('小鹿', orderNo(bears, 21).id)) }
  expect((await scan('一颗豆', own)).message).toContain('订单核销码')
  expect((await as('小熊掌柜', 'boothOrder/verify', { orderType: 'stall', ...code })).message).toContain('摊位码')
  // With goods in the bag, but not confirmed, there is no second number.
  await as('阿树', 'boothOrder/verify', own)
  // The ticket has been used, but the order is finished only when the buyer confirms. Until then a
  // new number is refused.
  expect((await scan('小鹿', await show())).message).toBe('请先确认收货，再重新排号')
  await as('小鹿', `boothOrder/finish/${orderNo(bears, 21).id}`)
  expect(await scan('小鹿', await show())).toMatchObject({ success: true })
})

test('at a stall with own codes its seller alone says what has been paid', async () => {
  const id = stall(clouds).id
  await fillCart('一颗豆', clouds, '云朵贴纸', 2)
  // Here a buyer must have scanned the stall's code before the cart can be confirmed. The refusal
  // leaves the cart as it is, so the same lines go through after the scan.
  expect((await propose('一颗豆', clouds)).message).toContain('扫描')
  const { data: code } = await as<object>('云朵贩卖机', `booth/generateCode/${id}`)
  await as('一颗豆', 'booth/scanQrCode', { orderType: 'stall', ...code })
  const bought = await buy('一颗豆', (await propose('一颗豆', clouds)).data)
  // There is nothing to pay through the platform, so the answer has no parameters for it.
  expect(bought.data).toMatchObject({ alipayPayParams: null })
  const order = server.db(stallOrders).filter((row) => row.orderNo === bought.data.orderNo)[0]!
  // Two hours without payment don't end this order, for only the seller can tell whether the money
  // has come.
  server.clock.move(120 * minute)
  const set = (name: string, status: number) => as(name, 'boothOrder/updateOrderStatus', { ids: [order.id], status })
  expect((await set('一颗豆', 1)).message).toBe('无操作权限')
  expect(await set('云朵贩卖机', 1)).toMatchObject({ success: true })
  // Back to unpaid is refused because of the order's state and not for lack of rights. The message
  // tells the two apart.
  expect((await set('阿澈', 0)).message).toBe('当前状态不允许修改')
  expect(order.status).toBe(stallOrderState.toVerify)
})

test('a coupon is spent once, and comes back with the order', async () => {
  // 林小满's stall coupons: 5 yuan from 25 on.
  const mine = personNamed(server.db, '林小满').id
  const coupon = server.db(coupons).filter((row) => row.userId === mine && row.userType === 2 && row.amount === 500)[0]!
  await fillCart('林小满', '阿柚的现货角', '星海徽章现货', 2)
  const preview = (await propose('林小满', '阿柚的现货角')).data
  // The page claims 99 for the coupon, but the server takes the coupon's own 500: two badges cost
  // 2800, and 2800 - 500 = 2300.
  const { data: trade } = await buy('林小满', { ...preview, couponId: coupon.id, couponAmount: 99 })
  const order = server.db(stallOrders).filter((row) => row.orderNo === trade.orderNo)[0]!
  const amount = () => server.db(payments).filter((row) => row.orderNo === trade.orderNo)[0]!.amount
  expect(amount()).toBe(2300)
  // Paying again without the coupon raises the amount of the open payment to the full 2800 and
  // sets the coupon free.
  await as('林小满', 'boothOrder/pay', { id: order.id, couponId: null, remark: '自取' })
  expect(amount()).toBe(2800)
  expect(coupon.orderId).toBeUndefined()
  // A payment that is refused takes no coupon, and gives none back.
  const refused = await as('林小满', 'boothOrder/pay', { id: order.id, couponId: coupon.id, remark: '字'.repeat(21) })
  // The remark is 21 characters long and refused, so neither the coupon nor the order's discount
  // may have changed.
  expect([refused.success, coupon.orderId, order.discount]).toEqual([false, undefined, 0])
  // The page that still asks for 23 yuan is paid: that money goes back, and the order waits for 28.
  await as('林小满', 'dev/pay', { orderNo: trade.orderNo, amount: 23 })
  // dev/pay takes yuan and the table keeps hundredths: 23 is 2300, less than the 2800 now due.
  expect(order.status).toBe(stallOrderState.unpaid)
  await as('林小满', 'boothOrder/pay', { id: order.id, couponId: coupon.id })
  expect(coupon.orderId).toBe(order.id)
  await pay(trade)
  await as('团长阿柚', `boothOrder/cancel/${order.id}`)
  // Cancelling a paid order gives back both parts of the price: the coupon is free again, and the
  // payment of 2300 is returned. There is still one payment row, in spite of the earlier attempts.
  expect(coupon.orderId).toBeUndefined()
  expect(server.db(payments).filter((row) => row.orderNo === trade.orderNo)).toMatchObject([{ status: 'returned', amount: 2300 }]) // prettier-ignore
})

test('what was called off counts towards no limit of a stall', async () => {
  goods(drawer, '星空徽章').limitQuantity = 1
  await fillCart('一颗豆', drawer, '星空徽章', 1)
  const { data: trade } = await buy('一颗豆', (await propose('一颗豆', drawer)).data)
  // The first order has used up the limit of one, so these goods can be put into the cart but not
  // confirmed.
  await fillCart('一颗豆', drawer, '星空徽章', 1)
  expect((await propose('一颗豆', drawer)).message).toContain('每人限购1件')
  const order = server.db(stallOrders).filter((row) => row.orderNo === trade.orderNo)[0]!
  await as('一颗豆', `boothOrder/cancel/${order.id}`)
  // The refused line is still in the cart. Once the first order is cancelled, the same line is
  // accepted.
  expect(await propose('一颗豆', drawer)).toMatchObject({ success: true })
})

test('an order is paid with what it costs when the money comes, and with nothing less', async () => {
  await fillCart('青柠汽水', drawer, '星空徽章', 1)
  const { data: trade } = await buy('青柠汽水', (await propose('青柠汽水', drawer)).data)
  const order = server.db(stallOrders).filter((row) => row.orderNo === trade.orderNo)[0]!
  const [payment] = server.db(payments).filter((row) => row.orderNo === trade.orderNo)
  // The amount drops from 1800 to 1300 behind the order's back, as if an outdated payment were
  // still open.
  payment!.amount -= 500
  await pay(trade)
  expect([payment!.status, order.status]).toEqual(['returned', stallOrderState.unpaid])
  // Asking to pay again works out the amount afresh. The same payment row, returned a moment ago,
  // is used again and ends as paid.
  await pay((await as<{ orderNo: string }>('青柠汽水', 'boothOrder/pay', { id: order.id })).data)
  expect([payment!.status, order.status]).toEqual(['paid', stallOrderState.toVerify])
})

test('nobody turns a coupon into money at their own stall', async () => {
  const mine = personNamed(server.db, '林小满').id
  const coupon = server.db(coupons).filter((row) => row.userId === mine && row.userType === 2)[0]!
  await fillCart('林小满', drawer, '星空徽章', 3)
  const preview = (await propose('林小满', drawer)).data
  const refusal = '优惠券不能用于自己出售的商品'
  // The refusal doesn't use up the proposal: the same preview without the coupon is bought right
  // after. The coupon must then be refused a second time, when it is added on paying.
  expect((await buy('林小满', { ...preview, couponId: coupon.id })).message).toBe(refusal)
  const { data: trade } = await buy('林小满', preview)
  const { id } = server.db(stallOrders).filter((row) => row.orderNo === trade.orderNo)[0]!
  expect((await as('林小满', 'boothOrder/pay', { id, couponId: coupon.id })).message).toBe(refusal)
})

test('what sellers note for each other stays among them', async () => {
  const order = orderNo(drawer, 8)
  // The notes travel as a JSON string inside the order, so they have to be parsed before they can
  // be counted.
  const marks = async (name: string) => JSON.parse((await as<BoothOrder>(name, `boothOrder/getOne/${order.id}`)).data.markContent!) // prettier-ignore
  expect(await marks('七七同学')).toEqual([{ type: 0, content: '先发' }])
  // The same order shows two notes to a helper of the stall and one to the person above, who has
  // no rights there.
  expect(await marks('阿澈')).toHaveLength(2)
  expect((await as('七七同学', 'boothOrder/selectForAdmin', { boothId: order.stallId })).message).toBe('无操作权限')
  expect(await as('小鹿', `boothOrder/getOne/${order.id}`)).toMatchObject({ success: false })
})

test('collection codes are for who pays to them, and nobody swaps them at a published stall', async () => {
  const { id, payTypeOne } = stall(clouds)
  // One expectation for each of the two answers that shown collects. They need only contain the
  // stored value, since an answer may put something around it.
  const codes = Array.from({ length: 2 }, () => expect.stringContaining(payTypeOne!))
  // Both the single stall and the search result are checked, as either could give the codes away.
  // Without a person the request is made by nobody in particular.
  const shown = async (person?: number) => {
    const one = await call<Booth>(server, `booth/getOne/${id}`, {}, person)
    const { data: rows } = await call<Booth[]>(server, 'booth/select', { keywords: clouds }, person)
    return [one.data.payTypeOne, rows[0]!.payTypeOne]
  }
  expect(await shown()).toEqual([undefined, undefined])
  // Being signed in is not enough; this person has no order at the stall.
  expect(await shown(personNamed(server.db, '青柠汽水').id)).toEqual([undefined, undefined])
  expect(await shown(personNamed(server.db, '阿澈').id)).toEqual(codes)

  const { data: record } = await as<Booth>('云朵贩卖机', `booth/getOne/${id}`)
  for (const code of ['payTypeOne', 'payTypeTwo']) {
    const answer = await as('云朵贩卖机', 'booth/update', { ...record, [code]: '/app/files/mine.webp' })
    expect(answer.message).toBe('发布后不允许修改收款码')
  }
  // The unchanged record, sent back whole, is accepted. What is refused above is a different
  // value, not the mere presence of the field.
  expect(await as('云朵贩卖机', 'booth/update', record)).toMatchObject({ success: true })
})

test('proofs are kept for money on own codes, after its payment by who manages the orders alone', async () => {
  const order = orderNo(drawer, 20)
  const { unpaid, toVerify, cancelled } = stallOrderState
  const { ownCodes, platform } = collection
  // The drawer's helper may manage its orders; this one may only look after its goods.
  server.db(stallAdmins).add({ stallId: order.stallId, userId: personNamed(server.db, '阿树').id, auths: [1] })
  const [saved, online] = ['保存成功', '该订单在线支付，无需上传付款凭证']
  // Each case gives who sends a proof, how the order is collected, its state and the answer. The
  // way of payment counts even for the owner; until the money is confirmed the buyer and either
  // helper may send one, and afterwards rights over the orders are needed.
  const cases: [name: string, paymentType: number, status: number, answer: string][] = [
    ['小鹿', platform, unpaid, online],
    ['林小满', platform, unpaid, online],
    ['小鹿', ownCodes, unpaid, saved],
    ['阿树', ownCodes, unpaid, saved],
    ['青柠汽水', ownCodes, unpaid, '无操作权限'],
    ['小鹿', ownCodes, toVerify, '订单待核销，不能修改付款凭证'],
    ['阿树', ownCodes, cancelled, '订单已取消，不能修改付款凭证'],
    ['阿澈', ownCodes, cancelled, saved],
  ]
  for (const [name, paymentType, status, answer] of cases) {
    // The one order is reset for every case. Otherwise a proof saved by an earlier case would
    // still be counted in a later one.
    Object.assign(order, { paymentType, status, vouchers: [] })
    const sent = { id: order.id, payCertificatePic: '["/app/files/proof.webp"]' }
    const { message } = await as(name, 'boothOrder/uploadPaymentCertificatePic', sent)
    // The name stands on both sides so that a failure shows which case it was. One voucher is
    // expected after a saved proof, none after a refusal.
    expect([name, message, order.vouchers.length]).toEqual([name, answer, Number(answer === saved)])
  }
})

test('only its owner ends a stall, and nobody opens it again; its orders can still be handed out', async () => {
  const { id } = stall(drawer)
  // The code is taken before the stall ends; handing out with it must still work afterwards.
  const { code } = orderNo(drawer, 19)
  const end = { id, title: '新的抽屉', status: 4 }
  // Its helper may change its title, too.
  server.db(stallAdmins).filter(({ stallId }) => stallId === id)[0]!.auths = [0, 1, 2]
  // The new title alone would be allowed to this helper, but together with the end of the stall
  // the request is refused.
  expect((await as('阿澈', 'booth/update', end)).message).toBe('无操作权限')
  expect(await as('林小满', 'booth/update', end)).toMatchObject({ success: true })
  for (const path of ['open', 'close']) expect((await as('林小满', `booth/${path}/${id}`)).message).toContain('已结束')
  expect(await as('阿澈', 'boothOrder/verify', { code })).toMatchObject({ success: true })
})

test('a deleted stall leaves its buyers what they have bought there', async () => {
  const { id } = stall('小鹿的森林手作')
  // The size of 100 keeps the count from being cut off by a shorter page.
  const bought = async () => (await as<BoothOrder[]>('七七同学', 'boothOrder/select', { size: 100 })).data.length
  const before = await bought()
  // A stall with unfinished orders can't be deleted, not even by its owner.
  expect((await as('林小满', `booth/delete/${stall(drawer).id}`)).message).toContain('未完成的订单')
  expect(await as('小鹿', `booth/delete/${id}`)).toMatchObject({ success: true })
  expect(await bought()).toBe(before)
  expect((await as('小鹿', `booth/getOne/${id}`)).message).toBe('摊位不存在')
  const { data } = await as<{ id: number }[]>('小鹿', 'booth/select', { selectType: 2, size: 100 })
  expect(data.map((row) => row.id)).not.toContain(id)
})

test('in the copy of a stall only what is left is on sale', async () => {
  const [badge, cards] = [goods(drawer, '星空徽章'), goods(drawer, '旅行明信片')]
  badge.residue = 0
  const kinds = server.db(stallSpecifications).filter(({ goodsId }) => goodsId === cards.id)
  // The first kind keeps its stock. One kind that is left is enough to put the goods on sale in
  // the copy.
  for (const kind of kinds.slice(1)) kind.residue = 0
  const { data: id } = await as<number>('林小满', `booth/copy/${stall(drawer).id}`)
  // Goods of the copy have the same names as the originals, so the lookup goes by the id of the
  // new stall.
  const stateOf = (name: string) => server.db(stallGoods).filter((row) => row.shopId === id && row.name === name)[0]!.status // prettier-ignore
  expect([stateOf('星空徽章'), stateOf('旅行明信片'), badge.status]).toEqual([
    shelf.waiting,
    shelf.onSale,
    shelf.onSale,
  ])
})

test('a gift goes along from the confirmation of its rule on, whatever a page sends that was opened before', async () => {
  const [owner, title] = ['团长阿柚', '阿柚的现货角']
  const { id } = stall(title)
  const { id: goodsId } = goods(title, '拼团小票夹')
  // The goods are made a gift first, and then the rule names them.
  await as(owner, 'boothGoodsMaster/update', { id: goodsId, gift: 1 })
  await as(owner, 'boothGift/add', { boothId: id, goodsId, giftCondition: 10 })
  // This is what a page opened before the rule would send: its giftType of 0 is out of date and
  // must not switch the gift off.
  await as(owner, 'booth/update', { id, title, giftType: 0 })
  await fillCart('青柠汽水', title, '星海徽章现货', 1)
  // Each call confirms the same cart line anew, so the answer shows the rule as it stands now and
  // not as it was in an earlier preview.
  const offered = async () => {
    const { data } = await as<Booth>('青柠汽水', `booth/getOne/${id}`)
    const { boothOrderGoodsDto: rows } = (await propose('青柠汽水', title)).data
    return [data.giftType, rows.filter(({ gift }) => gift).map(({ goodsName }) => goodsName)]
  }
  expect(await offered()).toEqual([1, ['拼团小票夹']])
  await as(owner, `boothGift/clear/${id}`)
  expect(await offered()).toEqual([0, []])
})

test('nobody gets an order without the gift that they were shown', async () => {
  const gift = goods(drawer, '小熊贴纸')
  const { residue } = gift
  await fillCart('青柠汽水', drawer, '星空徽章', 3)
  const { data: preview } = await propose('青柠汽水', drawer)
  gift.residue = 0
  expect((await buy('青柠汽水', preview)).message).toBe('赠品已变动，请返回后重新提交')
  // The refusal comes before anything is taken: all 10 badges are still there.
  expect(goods(drawer, '星空徽章').residue).toBe(10)
  // With the gift back in stock the same preview can be bought, so the refusal has not used it up.
  gift.residue = residue
  expect(await buy('青柠汽水', preview)).toMatchObject({ success: true })
})

test('a batch changes of each goods what it has, and says when that is nothing', async () => {
  const batch = (names: string[], change: object) => {
    // The ids are looked up before the request, while the goods still have their old names.
    const ids = names.map((name) => goods(drawer, name).id)
    return as('林小满', 'boothGoodsMaster/batchUpdate', { boothId: stall(drawer).id, ids, ...change })
  }
  const names = ['旅行明信片', '小熊贴纸', '星空徽章']
  const cheaper = { priceOperator: 1, price: 2 }
  // One request for three kinds of goods: one sold in specifications, one gift and one plain. Each
  // takes what applies to it, and the name is put in front of the old one.
  await batch(names, { ...cheaper, name: '夏日', freeze: 1, initialQuantity: 2, limitQuantity: 4 })
  const [several, gift, single] = names.map((name) => goods(drawer, `夏日${name}`))
  expect(several).toMatchObject({ freeze: 1 })
  // Goods in specifications have no price or limit of their own, and the gift has no price, so
  // these stay undefined instead of turning into a number.
  expect([several!.price, several!.limitQuantity, gift!.price]).toEqual([undefined, undefined, undefined])
  // The operator 1 subtracts: 18 yuan less 2 are 16, kept as 1600.
  expect(single).toMatchObject({ freeze: 1, price: 1600, limitQuantity: 4 })

  // When none of the chosen goods can take the change, the batch answers with the reason instead
  // of reporting success.
  expect((await batch(['夏日旅行明信片'], cheaper)).message).toBe('多规格不支持批量设置')
  expect((await batch(['夏日小熊贴纸'], cheaper)).message).toBe('赠品没有价格')
  // Its seller may have noted what it is worth.
  gift!.price = 500
  await batch(['夏日小熊贴纸'], cheaper)
  // Now the gift has a price to lower: 500 - 200 = 300.
  expect(gift!.price).toBe(300)
  await batch(['夏日小熊贴纸', '夏日星空徽章'], { priceOperator: 1, price: 4 })
  // Four yuan less would put the gift at -100, so it stays at 300, while the badge goes from 1600
  // to 1200 in the same batch.
  expect([gift!.price, single!.price]).toEqual([300, 1200])
})

test('what is sold in specifications is nobody’s gift', async () => {
  const { id } = goods(drawer, '旅行明信片')
  expect((await as('林小满', 'boothGoodsMaster/update', { id, gift: 1 })).message).toBe('多规格商品不能设为赠品')
  // The refused update must leave the flag as it was.
  expect(goods(drawer, '旅行明信片').gift).toBe(0)
})
