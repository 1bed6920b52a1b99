import { afterEach, beforeEach, expect, test } from 'vitest'
import type { GrouponOrder } from '../../src/api/grouponOrder'
import type { CartCard } from '../../src/api/shoppingCart'
import { groupOrderState, moneySource, paymentKind, paymentState, shopKind } from '../../src/utils/codes'
import { chatGroupMembers, chatGroups, systemMessageRecords } from '../chat/chats'
import { coupons, type CouponRow } from '../commerce/coupons'
import { walletFlows } from '../commerce/income'
import { groupGoods } from '../groupBuy/goods'
import { groupBuyNamed } from '../groupBuy/groupBuys'
import { groupOrderNodes, groupOrders, nodesOf, type GroupOrderRow } from '../groupBuy/orders'
import { startServer, type RunningServer } from '../index'
import { call, payTrade } from '../testing'
import { personNamed } from '../world/people'

let server: RunningServer
beforeEach(async () => {
  server = await startServer({ quiet: true })
})
afterEach(() => server.close())

const as = <Data = Record<string, unknown>>(name: string, path: string, body?: unknown) =>
  call<Data>(server, path, body, personNamed(server.db, name).id)

const badges = '星海第三弹徽章拼团'
const goods = (name: string) => server.db(groupGoods).filter((row) => row.name === name)[0]!
const shop = (title: string) => groupBuyNamed(server.db, title)

async function fill(buyer: string, title: string, ...names: [name: string, quantity: number, specId?: number][]) {
  const { id } = shop(title)
  const lines = names.map(([name, quantity, specId]) => ({ goodsId: goods(name).id, quantity, specId }))
  return (await as(buyer, `shoppingCart/add/${id}/0`, lines)).message
}

async function cartOf(buyer: string, title: string) {
  const query = { originType: shopKind.groupBuy, originId: shop(title).id }
  const { data } = await as<CartCard[]>(buyer, 'shoppingCart/select', query)
  return (data[0]?.groupListDto ?? []).flatMap((batch) => batch.shoppingCartDto)
}

async function confirm(buyer: string, ...titles: string[]) {
  const lines = (await Promise.all(titles.map((title) => cartOf(buyer, title)))).flat()
  return as<GrouponOrder[]>(buyer, 'grouponOrder/confirm', { originType: 0, ids: lines.map(({ id }) => id) })
}

/** 林小满's, without those that she has had before. */
let before = 0
beforeEach(() => (before = server.db(groupOrders).all().length))
const placed = () => server.db(groupOrders).all().slice(before).filter(({ userId }) => userId === 1) // prettier-ignore

const create = (buyer: string, orders: GrouponOrder[]) =>
  as<{ orderNo: string | null; channel: string | null }>(buyer, 'grouponOrder/create', orders)
const pay = (orderNo: unknown) => payTrade(server, orderNo)

test('a mark that is sent twice stands on its order once', async () => {
  const { id: grouponId, ownerId } = shop(badges)
  const order = server.db(groupOrders).filter((row) => row.grouponId === grouponId)[0]!
  const sent = { grouponId, ids: [order.id], markContent: JSON.stringify([{ type: 0, content: '先发' }]) }
  for (const _ of [1, 2]) await call(server, 'grouponOrder/batchInsertMarkContent', sent, ownerId)
  expect(order.marks).toEqual([{ type: 0, content: '先发' }])
})

test('a bundle lies in the cart as one thing, and the same once more adds up', async () => {
  expect(await fill('木木不困', badges, ['亚克力展架', 1])).toBe('「亚克力展架」不能单独购买')
  expect(await fill('木木不困', badges, ['星座套装', 1], ['挂件', 1])).toBe('「星座套装」须和「亚克力展架」一起购买')
  await fill('木木不困', badges, ['星座套装', 3], ['亚克力展架', 3])
  await fill('木木不困', badges, ['星座套装', 2], ['亚克力展架', 2], ['挂件', 1])
  const lines = await cartOf('木木不困', badges)
  expect(lines.map(({ goodsName, quantity }) => [goodsName, quantity])).toEqual([
    ['星座套装', 5],
    ['亚克力展架', 5],
    ['挂件', 1],
  ])
  expect(new Set(lines.map(({ batchId }) => batchId)).size).toBe(2)

  const [main, , single] = lines
  await as('木木不困', `shoppingCart/update/${shop(badges).id}/0`, [{ ...main, quantity: 4, price: 0.01 }])
  expect((await cartOf('木木不困', badges)).map(({ quantity, price }) => [quantity, price])).toEqual([
    [4, 30],
    [4, 5],
    [1, 8],
  ])
  const others = await as('小鹿', `shoppingCart/update/${shop(badges).id}/0`, [{ ...single, quantity: 9 }])
  expect(others.message).toBe('购物车里没有该商品')
})

test('an order takes stock, coupon and cart with it, once, and gives them back when nobody pays', async () => {
  await fill('林小满', badges, ['银河徽章', 2])
  await fill('林小满', '夏日祭浴衣立牌', ['浴衣立牌', 1])
  const { data: orders } = await confirm('林小满', badges, '夏日祭浴衣立牌')
  const coupon = server.db(coupons).all()[0]!
  const online = orders.find((one) => one.grouponName === badges)!
  await fill('林小满', badges, ['流星徽章', 1])
  const { data: onAnotherPhone } = await confirm('林小满', badges)
  Object.assign(online.grouponOrderPayDtos[0]!, { couponId: coupon.id, totalAmount: 0.01 })

  expect((await create('林小满', [online, ...onAnotherPhone])).message).toBe('订单重复')
  const { data: first } = await create('林小满', orders)
  const { data: again } = await create('林小满', orders)
  expect(again.orderNo).toBe(first.orderNo)
  expect((await create('林小满', onAnotherPhone)).message).toBe('商品已不在购物车，请重新选择')
  const made = placed()
  expect(made).toHaveLength(2)
  expect([goods('银河徽章').residue, goods('浴衣立牌').residue, coupon.orderId]).toEqual([38, 2, made[0]!.id])
  expect(await cartOf('林小满', badges)).toMatchObject([{ goodsName: '流星徽章', quantity: 1 }])
  expect((await pay(first.orderNo)).data).toMatchObject({ amount: 500, status: 'paid' })
  expect(made.map(({ status }) => status)).toEqual([groupOrderState.paid, groupOrderState.unpaid])

  await fill('小鹿', badges, ['银河徽章', 38])
  const { data: hers } = await confirm('小鹿', badges)
  const { data: trade } = await create('小鹿', hers)
  expect(goods('银河徽章').residue).toBe(0)
  server.clock.move(31 * 60_000)
  await fill('阿圆', badges, ['银河徽章', 38])
  expect((await confirm('阿圆', badges)).code).toBe(200)

  expect((await create('小鹿', hers)).message).toBe('订单已关闭，请重新选购')
  // Money that comes too late goes back.
  await pay(trade.orderNo)
  const late = server.db(groupOrders).filter(({ userId }) => userId === personNamed(server.db, '小鹿').id)
  expect(late[late.length - 1]!.status).toBe(groupOrderState.timedOut)
  const nodes = server.db(groupOrderNodes).filter(({ orderId }) => orderId === late[late.length - 1]!.id)
  expect(nodes.map(({ type, amount }) => [type, amount])).toEqual([
    [0, 47500],
    [5, 47500],
  ])
  const expenses = server.db(walletFlows).filter(({ originType }) => originType === moneySource.goods)
  expect(expenses).toMatchObject([{ userId: 1, originId: made[0]!.id, amount: 500 }])
})

test('whoever comes late is told what is missing, and nothing of their order is booked', async () => {
  const stickers = '整箱贴纸分装，按张算'
  await fill('林小满', stickers, ['贴纸', 3])
  expect((await confirm('林小满', stickers)).message).toBe('请先选购必选商品「分装袋」')
  await fill('林小满', stickers, ['分装袋', 1])
  await fill('林小满', '夏日祭浴衣立牌', ['浴衣立牌', 3])
  const { data: orders } = await confirm('林小满', stickers, '夏日祭浴衣立牌')
  const deposit = orders.find(({ grouponName }) => grouponName === stickers)!
  expect(deposit.totalPrice).toBe(30.47)
  expect(deposit.grouponOrderPayDtos.map(({ totalAmount }) => totalAmount)).toEqual([9.14, 21.33])

  // All that is missing is told at once.
  goods('贴纸').residue = 2
  goods('分装袋').residue = 0
  expect((await confirm('林小满', stickers)).message).toBe('「贴纸」「分装袋」库存不足')
  goods('贴纸').residue = 200
  goods('分装袋').residue = 1
  goods('浴衣立牌').residue = 2
  expect((await create('林小满', orders)).message).toBe('「浴衣立牌」库存不足')
  expect(goods('贴纸').residue).toBe(200)
  goods('浴衣立牌').residue = 3
  goods('贴纸').price = 1099
  expect((await create('林小满', orders)).message).toBe('商品价格已变动，请返回后重新提交')
  shop(stickers).status = 2
  expect((await confirm('林小满', stickers)).message).toBe(`「${stickers}」已截团，不能下单`)
  expect(placed()).toEqual([])
  expect(await cartOf('林小满', stickers)).toHaveLength(2)
})

test('nobody gets an order without the gift that they were shown', async () => {
  const gift = server.db(groupGoods).filter((row) => row.shopId === shop(badges).id && row.gift === 1)[0]!
  await fill('木木不困', badges, ['星座套装', 5], ['亚克力展架', 5])
  const { data: orders } = await confirm('木木不困', badges)
  expect(orders[0]!.giftDtos).toMatchObject([{ id: gift.id }])
  gift.systemDisable = 1
  expect((await create('木木不困', orders)).message).toBe('赠品已变动，请返回后重新提交')
  const { data: again } = await confirm('木木不困', badges)
  expect(again[0]!.giftDtos).toBeUndefined()
  expect(await create('木木不困', again)).toMatchObject({ success: true })
})

test('limits count what was ordered before', async () => {
  await fill('木木不困', badges, ['星座套装', 5], ['亚克力展架', 5])
  await create('木木不困', (await confirm('木木不困', badges)).data)
  await fill('木木不困', badges, ['星座套装', 3], ['亚克力展架', 3])
  expect((await confirm('木木不困', badges)).message).toBe('「亚克力展架」每人限购5件，您已购买5件')
})

test('paid orders through somebody’s sharing count for them, each buyer once and never themselves', async () => {
  const pair = shop('双人立牌，找另一半')
  const { data: shareId } = await as('林小满', `grouponShare/share/${pair.id}`)
  for (const buyer of ['青柠汽水', '青柠汽水', '小鹿', '林小满']) {
    await fill(buyer, pair.title, ['左边的她', 1])
    const ids = (await cartOf(buyer, pair.title)).map(({ id }) => id)
    const { data } = await as<GrouponOrder[]>(buyer, 'grouponOrder/confirm', { originType: 0, ids, shareId })
    const { data: trade } = await create(buyer, data)
    if (buyer !== '小鹿') await pay(trade.orderNo)
  }
  expect((await as('林小满', `grouponShare/getOne/${pair.id}`)).data).toMatchObject({ serialNo: 1, helpNum: 1 })
  expect((await as('林小满', 'grouponLocant/countNum', { grouponId: pair.id })).data).toBe(1)
})

test('where buyers meet once a group-buy has closed, they come into its chat then, and who takes over with them', async () => {
  const summer = shop('夏日祭浴衣立牌')
  const chat = server.db(chatGroups).add({ groupName: summer.title, groupAvatarUrl: '', notice: '', valid: 1 })
  Object.assign(summer, { groupChat: 2, groupChatId: chat.id, endTime: server.clock.now() + 60 * 60_000 })
  const [first, second, third, friend] = ['青柠汽水', '月见草', '海盐芝士', '雾里看画'] as const
  for (const name of [first, second, third]) {
    await fill(name, summer.title, ['金鱼立牌', 1])
    await create(name, (await confirm(name, summer.title)).data)
  }
  const [order, , dropped] = server.db(groupOrders).all().slice(before)
  await as('团长阿柚', `grouponOrder/cancel/${dropped!.id}`)
  /** Whoever looks at their chats lets the clock close it. */
  async function members() {
    await as('团长阿柚', 'chatFriend/select', {})
    const here = server.db(chatGroupMembers).filter(({ groupId }) => groupId === chat.id)
    return [first, second, third, friend].filter((name) =>
      here.some(({ userId }) => userId === personNamed(server.db, name).id),
    )
  }
  expect(await members()).toEqual([])
  server.clock.move(61 * 60_000)
  expect(await members()).toEqual([first, second])
  await as(second, 'chatGroup/quit', { groupId: chat.id })
  order!.status = groupOrderState.paid
  const { data: offer } = await as<string>(first, `grouponOrder/startTransferOrder/${order!.id}`)
  await as(friend, `grouponOrder/receiveTransferOrder/${offer}/4`)
  expect(await members()).toEqual([first, friend])
})

test('what somebody waits for can’t be deleted', async () => {
  const summer = shop('夏日祭浴衣立牌')
  await fill('小鹿', summer.title, ['金鱼立牌', 1])
  await create('小鹿', (await confirm('小鹿', summer.title)).data)
  const taken = await as<{ id: number }[]>('小鹿', 'groupon/select', { selectType: 0 })
  expect(taken.data.map(({ id }) => id)).toContain(summer.id)

  const { id } = goods('金鱼立牌')
  await as('团长阿柚', `grouponGoodsMaster/addDown/${id}`)
  expect((await as('团长阿柚', `grouponGoodsMaster/delete/${id}`)).message).toBe('该商品还有未完成的订单，不能删除')
  summer.status = 2
  const remove = async () => (await as('团长阿柚', `groupon/delete/${summer.id}`)).message
  expect(await remove()).toBe('还有未完成的订单，不能删除')
  // Nobody has looked since its time to pay ran out.
  for (const order of server.db(groupOrders).filter(({ grouponId }) => grouponId === summer.id)) order.paymentType = 1
  server.clock.move(31 * 60_000)
  expect(await remove()).toBe('删除成功')
})

test('members keep their orders and their other favourites when a leader deletes a group-buy', async () => {
  const old = shop('星海第二弹（已截团）')
  await as('林小满', 'grouponCollect/insert', { grouponId: shop(badges).id })
  for (const order of server.db(groupOrders).filter(({ grouponId }) => grouponId === old.id)) {
    order.status = groupOrderState.done
  }
  expect((await as('团长阿柚', `groupon/delete/${old.id}`)).message).toBe('删除成功')
  const order = server.db(groupOrders).filter(({ grouponId, userId }) => grouponId === old.id && userId === 1)[0]!
  expect((await as('林小满', `grouponOrder/getOne/${order.id}`)).data).toMatchObject({ grouponName: old.title })
  expect((await as('林小满', 'grouponDeliveryOrder/select', { deliveryStatus: 5 })).data).toHaveLength(2)
  const { data: kept } = await as<{ title: string }[]>('林小满', 'groupon/selectMyCollect')
  expect(kept.map(({ title }) => title)).toEqual(expect.arrayContaining([badges, '夏日祭浴衣立牌']))
  expect(JSON.stringify(kept)).not.toContain(old.title)
  expect((await as('林小满', `groupon/getOne/${old.id}`)).message).toBe('拼团不存在')
  expect(JSON.stringify((await as('团长阿柚', 'groupon/selectDraftData')).data)).not.toContain(old.title)
})

test('a payment that is given up keeps its coupon, and money for another sum than is due now goes back', async () => {
  const [order] = server.db(groupOrders).filter(({ userId, status }) => userId === 1 && !status)
  const [node] = nodesOf(server.db, order!.id)
  const [twenty, , five] = server.db(coupons).all()
  const open = async (coupon: CouponRow) =>
    (await as<{ orderNo: string }>('林小满', 'grouponOrderPay/pay', { id: node!.id, couponId: coupon.id })).data.orderNo
  const given = await open(twenty!)
  await as('林小满', 'grouponOrderPay/handlerPayError', { tradeNo: given })
  expect([node!.discount, twenty!.orderId]).toEqual([2000, order!.id])

  const wanted = await open(five!)
  expect((await pay(given)).data).toMatchObject({ status: 'returned' })
  expect([order!.status, twenty!.orderId]).toEqual([groupOrderState.unpaid, undefined])
  expect((await pay(wanted)).data).toMatchObject({ status: 'paid', amount: node!.amount - 500 })
  expect(order!.status).toBe(groupOrderState.paid)
})

test('behind a deposit the rest is due once no more is charged, and its buyer hears of it once', async () => {
  const order = server.db(groupOrders).filter(({ userId, grouponId, status }) => userId === 1 && grouponId === shop('月海画集预订').id && !status)[0]! // prettier-ignore
  const payNext = async () => {
    const node = nodesOf(server.db, order.id).find(({ status }) => status === paymentState.due)!
    const { data } = await as<{ orderNo: string }>('林小满', 'grouponOrderPay/pay', { id: node.id })
    return (await pay(data.orderNo)).data
  }
  const told = () => server.db(systemMessageRecords).filter(({ content }) => !!content?.endsWith('有新的尾款待支付')).length // prettier-ignore
  const before = told()
  expect(await payNext()).toMatchObject({ amount: 3000 })
  for (let times = 0; times < 2; times++) {
    await as('团长阿柚', 'groupon/additionallyCharge', { addType: 3, orderIds: [order.id] })
  }
  expect([order.status, told() - before]).toEqual([groupOrderState.restDue, 1])
  expect(await payNext()).toMatchObject({ amount: 6999 })
  expect(order.status).toBe(groupOrderState.toDispatch)
})

test('an order that is named twice is charged once', async () => {
  const [order] = server.db(groupOrders).filter(({ grouponId, status }) => grouponId === shop(badges).id && status === groupOrderState.paid) // prettier-ignore
  const charge = { addType: 0, amount: 5, orderIds: [order!.id, String(order!.id)] }
  expect(await as('团长阿柚', 'groupon/additionallyCharge', charge)).toMatchObject({ success: true })
  expect(nodesOf(server.db, order!.id).filter(({ type }) => type === paymentKind.surcharge)).toHaveLength(1)
})

test.each([
  ['80', 1, '0.05', 400],
  ['80', 2, '0.05', 800],
  ['0.1', 3, '0.05', 2],
  ['0.1', 1, '0.01', '加收金额不足0.01元'],
  ['0', 1, '5', '的商品没有设置克重'],
])('%s g, %i times, cost by the gram what their leader has set: ¥%s', async (weight, quantity, amount, due) => {
  const badge = goods('银河徽章')
  const buyer = '林小满'
  await as('团长阿柚', 'grouponGoodsMaster/update', { id: badge.id, weight })
  await fill(buyer, badges, ['银河徽章', quantity])
  await create(buyer, (await confirm(buyer, badges)).data)
  const [order] = placed()
  const charge = { addType: 2, amount, orderIds: [order!.id] }
  const { success, message } = await as('团长阿柚', 'groupon/additionallyCharge', charge)
  const surcharge = nodesOf(server.db, order!.id).find(({ type }) => type === paymentKind.surcharge)
  expect(success ? surcharge?.amount : message).toBe(success ? due : `订单${order!.orderNo}${due}`)
})

test('there is no payment of ¥0: neither a rest behind a deposit of all nor a refund of what a coupon had paid', async () => {
  const [order] = server.db(groupOrders).filter(({ userId, status }) => userId === 1 && status === groupOrderState.paid)
  const [payment] = nodesOf(server.db, order!.id)
  const { toDispatch, cancelled } = groupOrderState
  const empty = { orderId: order!.id, type: paymentKind.rest, status: paymentState.later, amount: 0, discount: 0 }
  server.db(groupOrderNodes).add(empty)
  await as('团长阿柚', 'groupon/additionallyCharge', { addType: 3, orderIds: [order!.id] })
  expect([order!.status, nodesOf(server.db, order!.id)]).toEqual([toDispatch, [payment]])

  payment!.discount = payment!.amount
  await as('团长阿柚', `grouponOrder/cancel/${order!.id}`)
  expect([order!.status, nodesOf(server.db, order!.id)]).toEqual([cancelled, [payment]])
})

test('who collects by own codes asks for what is still to come, never again for what has been paid', async () => {
  const { later, due, paid } = paymentState
  const { full, deposit, rest, surcharge } = paymentKind
  const orders = server
    .db(groupOrders)
    .filter(({ grouponId, status }) => grouponId === shop('月海挂件拼团').id && status === groupOrderState.paid)
  const withNodes = (order: GroupOrderRow, ...nodes: [type: number, status: number][]) => {
    for (const node of nodesOf(server.db, order.id)) server.db(groupOrderNodes).remove(node.id)
    for (const [type, status] of nodes) {
      server.db(groupOrderNodes).add({ orderId: order.id, type, status, amount: 100, discount: 0 })
    }
    return order
  }
  const reserved = withNodes(orders[1]!, [deposit, paid], [rest, later])
  const unpaid = withNodes(orders[2]!, [full, due], [surcharge, due])
  const charged = withNodes(orders[3]!, [full, paid], [surcharge, paid], [surcharge, paid])
  const settled = withNodes(orders[4]!, [full, paid])
  unpaid.status = groupOrderState.unpaid
  const set = (status: number, ...asked: GroupOrderRow[]) =>
    as('团长阿柚', 'grouponOrder/updateOrderStatus', { ids: asked.map(({ id }) => id), status })
  const ask = (...asked: GroupOrderRow[]) => set(groupOrderState.restDue, ...asked)
  const statesOf = ({ id }: GroupOrderRow) => nodesOf(server.db, id).map(({ status }) => status)

  expect((await ask(reserved, settled)).message).toBe(`订单${settled.orderNo}没有待补的款项`)
  expect(statesOf(reserved)).toEqual([paid, later])
  await ask(reserved, unpaid, charged)
  expect([reserved, unpaid, charged].map(statesOf)).toEqual([
    [paid, due],
    [paid, due],
    [paid, paid, due],
  ])

  // A slip is undone: the rest, which nobody has paid, waits again.
  await set(groupOrderState.unpaid, reserved)
  expect(statesOf(reserved)).toEqual([due, later])
  await set(groupOrderState.paid, reserved)
  expect(statesOf(reserved)).toEqual([paid, later])
})

test('what a leader does to many orders is done to all or to none, and nobody who has paid is told to', async () => {
  const inState = (status: number) =>
    server.db(groupOrders).filter((order) => order.grouponId === shop('月海挂件拼团').id && order.status === status)[0]!
  const [waiting, cancelled] = [inState(groupOrderState.unpaid), inState(groupOrderState.cancelled)]
  const setPaid = (...orders: { id: number }[]) =>
    as('团长阿柚', 'grouponOrder/updateOrderStatus', {
      ids: orders.map(({ id }) => id),
      status: groupOrderState.paid,
    })
  expect(await setPaid(waiting, cancelled)).toMatchObject({ success: false, message: '当前状态不允许修改' })
  expect(waiting.status).toBe(groupOrderState.unpaid)
  waiting.vouchers = []
  const remind = () => as('团长阿柚', `grouponOrder/remindUserPay/${waiting.id}/0`)
  expect((await remind()).success).toBe(true)
  await setPaid(waiting)
  expect((await remind()).success).toBe(false)
})
