import { afterEach, beforeEach, expect, test } from 'vitest'
import type { GrouponOrder } from '../../src/api/grouponOrder'
import type { SortChartColumn, SortChartUserRow } from '../../src/api/grouponSortChart'
import type { CartCard } from '../../src/api/shoppingCart'
import { collection, groupOrderState, paymentKind } from '../../src/utils/codes'
import { systemMessageRecords } from '../chat/chats'
import { coupons } from '../commerce/coupons'
import { groupCatalogue } from '../groupBuy/catalogue'
import { groupGoods } from '../groupBuy/goods'
import { groupBuyNamed } from '../groupBuy/groupBuys'
import { dueNodesOf, groupOrderLines, groupOrderNodes, groupOrders, isLive, linesOf, nodesOf } from '../groupBuy/orders'
import { boxedGroupBuy, cardGroupBuy } from '../groupBuy/sampleBoxes'
import { holderOf } from '../groupBuy/schedule/chart'
import { recordsOf } from '../groupBuy/schedule/records'
import { scheduleSlots } from '../groupBuy/schedule/slots'
import { startServer, type RunningServer } from '../index'
import { call, payTrade } from '../testing'
import { people, personNamed } from '../world/people'

let server: RunningServer
beforeEach(async () => {
  server = await startServer({ quiet: true })
})
afterEach(() => server.close())

const [leader, helper, member] = ['蓝莓松饼', '小明明', '林小满']
const as = <Data = Record<string, unknown>>(name: string, path: string, body?: unknown) =>
  call<Data>(server, path, body, personNamed(server.db, name).id)
const shop = (title = boxedGroupBuy) => groupBuyNamed(server.db, title).id
const goods = (name: string, title = boxedGroupBuy) =>
  server.db(groupGoods).filter((row) => row.name === name && row.shopId === shop(title))[0]!
const box = (name: string) =>
  server.db(groupCatalogue.categories).filter((row) => row.name === name && row.shopId === shop())[0]!

const chart = async (boxName = '闪卡盒') =>
  (await as<SortChartColumn[]>(member, `grouponSortChart/select/${shop()}/${box(boxName).id}`)).data
const column = async (name: string, boxName?: string) => (await chart(boxName)).find((one) => one.name === name)!
const namesOf = async (name: string, boxName?: string) =>
  (await column(name, boxName)).chartDtos.map((slot) => slot?.userName ?? null)
const slotOf = async (name: string, holder: string, boxName?: string) =>
  (await column(name, boxName)).chartDtos.find((slot) => slot?.userName === holder)!

interface Wishes {
  title?: string
  couponId?: number
  shareId?: number
}
async function order(buyer: string, name: string, quantity: number, { title, couponId, shareId }: Wishes = {}) {
  await as(buyer, `shoppingCart/add/${shop(title)}/0`, [{ goodsId: goods(name, title).id, quantity }])
  const { data } = await as<CartCard[]>(buyer, 'shoppingCart/select', { originType: 0, originId: shop(title) })
  const ids = data.flatMap((card) => card.groupListDto.flatMap((batch) => batch.shoppingCartDto.map(({ id }) => id)))
  const { data: orders } = await as<GrouponOrder[]>(buyer, 'grouponOrder/confirm', { originType: 0, ids, shareId })
  if (couponId) orders[0]!.grouponOrderPayDtos[0]!.couponId = couponId
  return as<{ orderNo: string }>(buyer, 'grouponOrder/create', orders)
}

/** Columns as a leader sends them, with some names in other rows. */
const sent = (
  columns: SortChartColumn[],
  change: (slots: SortChartColumn['chartDtos']) => SortChartColumn['chartDtos'],
) =>
  columns.map((one) => ({
    ...one,
    chartDtos: change([...one.chartDtos]).flatMap((slot, at) => (slot ? [{ ...slot, index: at + 1 }] : [])),
  }))

test('the schedule tells who holds what, by goods and by person', async () => {
  expect(await namesOf('徽章')).toEqual(['林小满', '小鹿', '阿圆', '木木不困', '云朵贩卖机'])
  expect(await namesOf('立牌')).toEqual(['林小满', null, '小鹿'])
  expect(await column('徽章')).toMatchObject({ price: 88, total: 10, residue: 5 })
  const setsOf = async (name: string) => {
    const path = `grouponSortChart/selectByUserBody/${shop()}/${box('闪卡盒').id}`
    const { data } = await as<SortChartUserRow[]>(member, path)
    return data.find(({ userName }) => userName === name)!.bodyDataDto
  }
  expect(await setsOf('小鹿')).toHaveLength(2)
  await order('小鹿', '徽章', 2)
  const badges = (await setsOf('小鹿')).filter(({ id }) => id === goods('徽章').id)
  expect(badges).toMatchObject([
    { quantity: 1, orderStatus: groupOrderState.restDue },
    { quantity: 2, orderStatus: groupOrderState.unpaid },
  ])
  const { data: large } = await as<SortChartColumn[]>(member, `grouponSortChart/select/${shop()}/${box('年末大箱').id}`)
  expect(large.map(({ chartDtos }) => chartDtos.length)).toEqual(Array.from({ length: 30 }, () => 100))
})

test('whoever orders while a leader sorts keeps the place, and the leader has to look again', async () => {
  const old = await chart()
  await order('青柠汽水', '徽章', 2)
  const turned = sent(old.slice(0, 1), (slots) => slots.reverse())
  expect((await as(leader, `grouponSortChart/reorder/${shop()}`, turned)).message).toBe('排表已有变化，请刷新后重试')
  expect((await namesOf('徽章')).slice(4)).toEqual(['云朵贩卖机', '青柠汽水', '青柠汽水'])

  const now = sent((await chart()).slice(0, 1), (slots) => slots.reverse())
  expect((await as('七七同学', `grouponSortChart/reorder/${shop()}`, now)).message).toBe('无操作权限')
  await as(helper, `grouponSortChart/reorder/${shop()}`, now)
  expect((await namesOf('徽章'))[0]).toBe('青柠汽水')
  // Two in one row, or one that is missing, would cost somebody their place.
  now[0]!.chartDtos[0]!.index = 2
  expect((await as(helper, `grouponSortChart/reorder/${shop()}`, now)).message).toBe('排表已有变化，请刷新后重试')
})

test('two leaders who read the same rows do not undo each other, in whatever columns they sorted', async () => {
  const old = await chart()
  const outdated = '排表已有变化，请刷新后重试'
  const save = async (name: string, columns: unknown) =>
    (await as(name, `grouponSortChart/reorder/${shop()}`, columns)).message
  const [badges, stands] = [sent(old.slice(0, 1), (slots) => slots.reverse()), sent(old.slice(1), (slots) => slots)]
  await save(helper, badges)
  // The whole box goes out, also where its sender has only sorted something else.
  for (const columns of [sent(old, (slots) => slots), [...stands, ...badges]]) {
    expect(await save(leader, columns)).toBe(outdated)
  }
  expect((await namesOf('徽章'))[0]).toBe('云朵贩卖机')
  expect(await save(leader, stands)).toBe('排序修改成功')
  // An older app sends no rows.
  const { chartDtos, ...column } = sent(old.slice(0, 1), (slots) => slots)[0]!
  await save(leader, [{ ...column, chartDtos: chartDtos.map(({ rowAsRead: _row, ...slot }) => slot) }])
  expect((await namesOf('徽章'))[0]).toBe('林小满')
})

test('whoever loses a place hears of it, and what becomes of the money', async () => {
  const records = server.db(systemMessageRecords)
  async function news(name: string, path: string, body?: object) {
    const before = records.all().length
    await as(name, path, body)
    const told = records.all().slice(before)
    return told.map(({ userId, content }) => `${server.db(people).find(userId)!.name}: ${content}`)
  }
  const undo = async (name: string, holder: string) =>
    news(name, `grouponSortChart/undoSort/${(await slotOf('徽章', holder)).id}`)
  const cancelled = `: 「${boxedGroupBuy}」的订单已取消`
  expect(await undo(leader, '林小满')).toEqual([`林小满${cancelled}，¥88.00 将原路退回`])
  expect(await undo(leader, '木木不困')).toEqual([`木木不困${cancelled}`])
  const byCodes = await slotOf('徽章', '小鹿')
  server.db(groupOrders).find(byCodes.orderId)!.paymentType = collection.ownCodes
  expect(await undo('小鹿', '小鹿')).toEqual(
    [leader, '小明明'].map((name) => `${name}${cancelled}，买家已付的款项请您自行退还`),
  )
  const body = { grouponId: shop(), typeId: box('超配盒').id, serialNo: 4 }
  expect(await news(leader, 'grouponSortChart/chartSplit', body)).toEqual(
    ['海盐芝士', '月见草', '雾里看画'].map((name) => `${name}${cancelled}，¥60.00 将原路退回`),
  )
})

test('one set leaves its order with its share of the money, and the others move up', async () => {
  const slot = await slotOf('徽章', '林小满')
  const { residue } = goods('徽章')
  expect((await as('小鹿', `grouponSortChart/undoSort/${slot.id}`)).message).toBe('无操作权限')
  await as(member, `grouponSortChart/undoSort/${slot.id}`)
  expect(await namesOf('徽章')).toEqual(['小鹿', '阿圆', '木木不困', '云朵贩卖机'])
  expect(await namesOf('立牌')).toEqual(['林小满', null, '小鹿'])
  expect(goods('徽章').residue).toBe(residue + 1)

  const [rest, part] = [slot.orderId, server.db(groupOrders).all().slice(-1)[0]!.id]
  expect(server.db(groupOrders).find(part)!.status).toBe(groupOrderState.cancelled)
  expect(nodesOf(server.db, Number(rest)).map(({ amount }) => amount)).toEqual([10500])
  const back = nodesOf(server.db, part).filter(({ type }) => type === paymentKind.refund)
  expect(back.map(({ amount }) => amount)).toEqual([8800])
  expect(recordsOf(server.db, shop())[0]).toMatchObject({ operateType: 3, userName: '林小满', goodsName: '徽章' })
  expect((await as(member, `grouponSortChart/undoSort/${slot.id}`)).message).toBe('排表已有变化，请刷新后重试')
})

test('only a leader takes a set off whose goods lie in stock, and nobody one of a group-buy without boxes', async () => {
  const { id, orderGoodsId } = await slotOf('徽章', member)
  const undo = async (name: string) => (await as(name, `grouponSortChart/undoSort/${id}`)).message
  const groupBuy = groupBuyNamed(server.db, boxedGroupBuy)
  server.db(groupOrderLines).find(orderGoodsId)!.stockedAt = server.clock.now()
  expect(await undo(member)).toBe('商品已在囤货中，请联系团长撤排')
  groupBuy.type = 0
  for (const name of [member, leader]) expect(await undo(name)).toBe('该拼团没有排表')
  groupBuy.type = 1
  expect(await undo(leader)).toBe('撤排成功')
})

test('what is too much goes once, with its orders, and is not sold again', async () => {
  const body = { grouponId: shop(), typeId: box('超配盒').id, serialNo: 4 }
  expect((await as('七七同学', 'grouponSortChart/chartSplit', body)).message).toBe('无操作权限')
  expect((await as(leader, 'grouponSortChart/chartSplit', { ...body, serialNo: 3 })).message).toBe(
    '排表已有变化，请刷新后重试',
  )
  const packed = server.db(groupOrders).find((await slotOf('拍立得', '雾里看画', '超配盒')).orderId)!
  packed.status = groupOrderState.toShip
  const refused = await as(leader, 'grouponSortChart/chartSplit', body)
  expect(refused.message).toBe('超配部分已有排发的订单，不能删除')
  packed.status = groupOrderState.paid
  await as(leader, 'grouponSortChart/chartSplit', body)
  expect(await namesOf('拍立得', '超配盒')).toEqual(['小鹿', '糯米团子', '阿圆'])
  expect(await column('拍立得', '超配盒')).toMatchObject({ total: 3, residue: 0 })
  expect((await as(leader, 'grouponSortChart/chartSplit', body)).message).toBe('暂无超配可删除')
})

test('from the row on from which there are too many, nothing stays for sale, also where nobody had ordered it', async () => {
  const left = async () => (await chart()).map(({ name, total, residue }) => `${name} ${residue}/${total}`)
  const body = { grouponId: shop(), typeId: box('闪卡盒').id, serialNo: 5 }
  Object.assign(goods('立牌'), { residue: 7 })
  expect((await left()).slice(0, 2)).toEqual(['徽章 5/10', '立牌 7/9'])
  await as(leader, 'grouponSortChart/preSplit', body)
  await as(leader, 'grouponSortChart/chartSplit', body)
  expect((await left()).slice(0, 2)).toEqual(['徽章 0/4', '立牌 2/4'])
})

test('an order with sets on both sides of the line is divided to the fen', async () => {
  await order('青柠汽水', '徽章', 3)
  const body = { grouponId: shop(), typeId: box('闪卡盒').id, serialNo: 7 }
  await as(leader, 'grouponSortChart/preSplit', body)
  const { id: buyer } = personNamed(server.db, '青柠汽水')
  const orders = server.db(groupOrders).filter(({ userId, grouponId }) => userId === buyer && grouponId === shop())
  const parts = orders.map(({ id }) => [
    linesOf(server.db, id).reduce((sum, { quantity }) => sum + quantity, 0),
    nodesOf(server.db, id).reduce((sum, { amount }) => sum + amount, 0),
  ])
  expect(parts).toEqual([
    [1, 8800],
    [2, 17600],
  ])
})

test('whoever gets something for nothing along with what costs money owes nothing for it once they are divided', async () => {
  const buyer = '青柠汽水'
  Object.assign(groupBuyNamed(server.db, boxedGroupBuy), { payType: 1, payPercent: 50 })
  goods('徽章').price = 0
  await as(buyer, `shoppingCart/add/${shop()}/0`, [{ goodsId: goods('立牌').id, quantity: 1 }])
  const { data: trade } = await order(buyer, '徽章', 1)
  await payTrade(server, trade.orderNo)
  const [whole] = server.db(groupOrders).all().slice(-1)
  await as(leader, 'groupon/additionallyCharge', { orderIds: [whole!.id], addType: 3 })
  const { data: rest } = await as<{ orderNo: string }>(
    buyer,
    'grouponOrderPay/pay',
    dueNodesOf(server.db, whole!.id)[0],
  )
  await as(leader, 'grouponSortChart/preSplit', { grouponId: shop(), typeId: box('闪卡盒').id, serialNo: 6 })
  const [part] = server.db(groupOrders).all().slice(-1)
  expect([whole, part].map((one) => [one!.status, dueNodesOf(server.db, one!.id).length])).toEqual([
    [groupOrderState.restDue, 1],
    [groupOrderState.toDispatch, 0],
  ])
  await payTrade(server, rest.orderNo)
  expect(whole!.status).toBe(groupOrderState.toDispatch)
  expect(server.db(systemMessageRecords).filter(({ content = '' }) => content.includes('付款已失效'))).toEqual([])
})

test('the coupon of an order that was divided comes back with its last set', async () => {
  const coupon = server.db(coupons).all()[0]!
  const { data: trade } = await order(member, '徽章', 3, { couponId: coupon.id })
  await payTrade(server, trade.orderNo)
  const sets = (await column('徽章')).chartDtos.slice(-3)
  for (const set of sets.slice(1)) {
    await as(member, 'grouponSortChart/transOrder', { orderId: set!.orderId, chartId: set!.id, transferType: 2 })
  }
  const isSpent = []
  for (const set of sets) {
    await as(member, `grouponSortChart/undoSort/${set!.id}`)
    isSpent.push(coupon.orderId !== undefined)
  }
  expect(isSpent).toEqual([true, true, false])
})

test('one goods can go to a friend, and the set bears the new name', async () => {
  const slot = await slotOf('徽章', '林小满')
  const wanted = { orderId: slot.orderId, chartId: slot.id, transferType: 2 }
  const before = server.db(groupOrders).all().length
  expect((await as(helper, 'grouponSortChart/transOrder', wanted)).message).toBe('只有买家和团长可以转单')
  expect(server.db(groupOrders).all()).toHaveLength(before)
  const { data: record } = await as<number>(member, 'grouponSortChart/transOrder', wanted)
  const { data: trade } = await as<{ orderNo: string }>('木木不困', `grouponOrder/receiveTransferOrder/${record}/1`)
  await payTrade(server, trade.orderNo)
  expect((await namesOf('徽章'))[0]).toBe('木木不困')
  expect((await namesOf('立牌'))[0]).toBe('林小满')
  expect(recordsOf(server.db, shop())[0]).toMatchObject({
    operateType: 7,
    userName: '林小满',
    transferUserName: '木木不困',
  })
})

test('position cards lift a member one row, as many times as they last', async () => {
  const id = shop(cardGroupBuy)
  const find = () => server.db(scheduleSlots).filter(({ goodsId }) => goodsId === goods('主唱立牌', cardGroupBuy).id)
  const own = find()[2]!
  const cards = async () =>
    (await as<number>(member, 'grouponLocant/countNum', { grouponId: id, status: 0, valid: 1 })).data
  expect(await cards()).toBe(3)
  await as(member, 'grouponSortChart/riseIndex', { id: own.id })
  expect([own.row, await cards()]).toEqual([2, 1])
  expect((await as(member, 'grouponSortChart/riseIndex', { id: own.id })).message).toBe('位次卡不足')
  expect(
    find()
      .map(({ row }) => row)
      .sort(),
  ).toEqual([1, 2, 3])
})

test('a help goes with its order until its card is spent, and nobody helps twice in a group-buy', async () => {
  const grouponId = shop(cardGroupBuy)
  const cards = async (name: string) =>
    (await as<number>(name, 'grouponLocant/countNum', { grouponId, status: 0 })).data
  const setsOf = (name: string) => {
    const { id } = personNamed(server.db, name)
    return server.db(scheduleSlots).filter((slot) => {
      const { order } = holderOf(server.db, slot)
      return order.userId === id && order.grouponId === grouponId
    })
  }
  await as(member, 'grouponSortChart/riseIndex', { id: setsOf(member)[0]!.id })
  const left = []
  for (const friend of ['阿圆', '小明明', '木木不困']) {
    await as(friend, `grouponSortChart/undoSort/${setsOf(friend)[0]!.id}`)
    left.push(await cards(member))
  }
  expect(left).toEqual([1, 1, 0])

  const { data: shareId } = await as<number>('小鹿', `grouponShare/share/${grouponId}`)
  for (const friend of ['阿圆', '木木不困']) {
    const { data: trade } = await order(friend, '主唱立牌', 1, { title: cardGroupBuy, shareId })
    await payTrade(server, trade.orderNo)
  }
  expect([await cards(member), await cards('小鹿')]).toEqual([0, 1])
  // Whoever takes a set over has not come through the sharing.
  const handed = server.db(groupOrders).all().slice(-1)[0]!
  const { data: record } = await as<number>('木木不困', 'grouponSortChart/transOrder', {
    orderId: handed.id,
    transferType: 1,
  })
  const { data: trade } = await as<{ orderNo: string }>('青柠汽水', `grouponOrder/receiveTransferOrder/${record}/1`)
  await payTrade(server, trade.orderNo)
  expect([handed.userId, await cards('小鹿')]).toEqual([personNamed(server.db, '青柠汽水').id, 0])
})

test('whatever happens at once, every piece of every order stands in the schedule exactly once', async () => {
  const names = ['青柠汽水', '小鹿', '阿圆', '七七同学']
  await as(leader, 'grouponGoodsMaster/batchUpdateStockByTypeId', { grouponId: shop(), typeId: box('闪卡盒').id, totalOperator: 0, residue: 20 }) // prettier-ignore
  for (let step = 0; step < 40; step++) {
    const [buyer, one] = [names[step % 4]!, (await column(step % 3 ? '徽章' : '立牌')).chartDtos.filter(Boolean)]
    const slot = one[(step * 7) % one.length]
    await Promise.all([
      order(buyer, step % 2 ? '徽章' : '立牌', (step % 3) + 1),
      step % 5 === 0 && as(leader, `grouponSortChart/undoSort/${slot?.id}`),
      step % 7 === 0 && as(leader, `grouponOrder/cancel/${slot?.orderId}`),
      as(
        helper,
        `grouponSortChart/reorder/${shop()}`,
        sent(await chart(), (slots) => slots.reverse()),
      ),
    ])
  }
  for (const name of ['徽章', '立牌']) {
    const slots = (await column(name)).chartDtos.filter(Boolean)
    const live = server.db(groupOrders).filter((row) => row.grouponId === shop() && isLive(row))
    const pieces = live
      .flatMap(({ id }) => linesOf(server.db, id))
      .reduce((sum, line) => sum + (line.name === name ? line.quantity : 0), 0)
    expect([slots.length, goods(name).sold]).toEqual([pieces, pieces])
    expect(new Set(slots.map((slot) => slot!.id)).size).toBe(pieces)
  }
  expect(server.db(groupOrderNodes).filter(({ amount }) => amount < 0)).toEqual([])
})
