import { afterEach, beforeEach, expect, test } from 'vitest'
import type { GrouponDeliveryOrder } from '../../src/api/grouponDeliveryOrder'
import type { StockByGroupon, StockedOrder } from '../../src/api/grouponPendingDelivery'
import type { ReceiveAddress } from '../../src/api/receiveAddress'
import { addressCopy } from '../../src/utils/addressCopy'
import {
  collection,
  dispatchPayment,
  dispatchState,
  groupBuyState,
  groupOrderState,
  GroupAdminPermission,
  moneySource,
  paymentKind,
  paymentState,
  preemptionRole,
  postageRule,
} from '../../src/utils/codes'
import { systemMessageRecords } from '../chat/chats'
import { templateInForce } from '../commerce/freight'
import { walletFlows } from '../commerce/income'
import { groupGoods } from '../groupBuy/goods'
import { dispatches } from '../groupBuy/dispatches'
import { linesIn, orderOf } from '../groupBuy/parcelGoods'
import { groupBuyNamed } from '../groupBuy/groupBuys'
import { dueNodesOf, groupOrderLines, groupOrderNodes, groupOrders, linesOf, nodesOf } from '../groupBuy/orders'
import { findGroupBuy, groupHelpers } from '../groupBuy/staff'
import { settleSchedule, slotsOfLine } from '../groupBuy/schedule/slots'
import { groupTransfers, hold, release, transferState } from '../groupBuy/transfers'
import { startServer, type RunningServer } from '../index'
import { call, payTrade } from '../testing'
import { people, personNamed } from '../world/people'

let server: RunningServer
beforeEach(async () => {
  server = await startServer({ quiet: true })
})
afterEach(() => server.close())

const as = <Data = Record<string, unknown>>(name: string, path: string, body?: unknown) =>
  call<Data>(server, path, body, personNamed(server.db, name).id)
const member = '林小满'
const minute = 60_000
const day = 24 * 60 * minute
const leader = '团长阿柚'
const pay = (orderNo: unknown) => payTrade(server, orderNo)

async function propose(isWanted: (order: StockedOrder) => boolean) {
  const { data } = await as<StockedOrder[]>(member, 'grouponPendingDelivery/selectByDelivery', { page: 1, size: 99 })
  const deliveryIds = data.filter(isWanted).flatMap((order) => order.pendingDeliveryDto.map(({ id }) => id))
  return as<GrouponDeliveryOrder>(member, 'grouponDeliveryOrder/confirm', { deliveryIds })
}
/** Four pieces, 37 days in stock. */
const stands = ({ grouponName, pendingDeliveryDto }: StockedOrder) =>
  grouponName === '月海立牌拼团' && pendingDeliveryDto.length === 2
type Trade = { orderNo: string; alipayPayParams: string | null }
const tradeIn = ({ alipayPayParams }: Trade) => new URLSearchParams(alipayPayParams ?? '').get('orderNo')

test('kept goods go with one parcel, which is paid once and brings its leader the money once', async () => {
  const { data: draft } = await propose(stands)
  expect(draft).toMatchObject({ freightAmount: 8.1, stockpileAmount: 12, totalAmount: 20.1 })
  const body = { ...draft, freightAmount: 0, payType: 1 }
  const { data: first } = await as<Trade>(member, 'grouponDeliveryOrder/add', body)
  const { data: again } = await as<Trade>(member, 'grouponDeliveryOrder/add', body)
  expect(again).toEqual(first)
  const dispatch = server.db(dispatches).all().at(-1)! // prettier-ignore
  const order = server.db(groupOrders).filter(({ id }) => linesOf(server.db, id).some((line) => line.dispatchId === dispatch.id))[0]! // prettier-ignore
  expect([dispatch.status, order.status]).toEqual([dispatchState.unpaid, groupOrderState.toDispatch])
  expect((await pay(tradeIn(first))).data).toMatchObject({ amount: 2010 })
  expect(order.status).toBe(groupOrderState.toShip)

  const shipped = { ...dispatch, logisticsNo: 'BG1', logisticsCompany: 'BG' }
  expect((await as('小鹿', 'grouponDeliveryOrder/updateLogisticsInfo', shipped)).message).toBe('无操作权限')
  await as(leader, 'grouponDeliveryOrder/updateLogisticsInfo', shipped)
  // By the order's id as well as by the parcel's own.
  await as(member, `grouponDeliveryOrder/confirmReceived/${order.id}`)
  await as(member, `grouponDeliveryOrder/confirmReceived/${dispatch.id}`)
  expect([dispatch.status, order.status]).toEqual([dispatchState.done, groupOrderState.done])
  const income = server.db(walletFlows).filter(({ originId }) => originId === dispatch.id)
  expect(income.map(({ type, originType, amount }) => [type, originType, amount])).toEqual([
    [0, moneySource.dispatch, 2010],
    [1, moneySource.dispatch, 2 * 3990 + 2 * 2990 + 2010],
  ])
})

test('nothing is sent where nobody delivers, and a parcel that is called off gives its goods back', async () => {
  const { data: draft } = await propose(stands)
  const { data: addresses } = await as<{ id: number; provinceName: string }[]>(member, 'receiveAddress/select', {})
  const [, guangdong, tibet] = addresses
  const freight = (addressId: number) => as(member, 'grouponDeliveryOrder/resetFreightAmount', { ...draft, addressId })
  expect((await freight(guangdong!.id)).data).toBe(12.3)
  expect((await freight(tibet!.id)).message).toBe('该地区不配送，请更换收货地址')
  const toTibet = await as(member, 'grouponDeliveryOrder/add', { ...draft, addressId: tibet!.id })
  expect(toTibet.message).toBe('该地区不配送，请更换收货地址')

  await as(member, 'grouponDeliveryOrder/add', { ...draft, payType: 1 })
  const dispatch = server.db(dispatches).all().at(-1)! // prettier-ignore
  expect((await propose(stands)).message).toBe('请选择要排发的订单')
  await as(member, `grouponDeliveryOrder/cancel/${dispatch.id}`)
  expect(dispatch.payStatus).toBe(dispatchPayment.timedOut)
  expect((await propose(stands)).data).toMatchObject({ totalAmount: 20.1 })
})

test('goods that are sent free of charge add nothing to the freight, and still go nowhere that is barred', async () => {
  const template = templateInForce(server.db, personNamed(server.db, leader).id)!
  template.rule = postageRule.piece
  const { data: draft } = await propose(stands)
  expect(draft).toMatchObject({ freightAmount: 4 * 8.1 })
  for (const [name, freight] of [
    ['月海立牌', 2 * 8.1],
    ['浪花立牌', 0],
  ] as const) {
    server.db(groupGoods).filter((one) => one.name === name)[0]!.freeShip = 1
    expect((await propose(stands)).data, name).toMatchObject({ freightAmount: freight })
  }
  template.rule = postageRule.parcel
  expect((await propose(stands)).data).toMatchObject({ freightAmount: 0 })
  const tibet = (await as<ReceiveAddress[]>(member, 'receiveAddress/select', {})).data[2]!
  const moved = await as(member, 'grouponDeliveryOrder/resetFreightAmount', { ...draft, addressId: tibet.id })
  expect(moved.message).toBe('该地区不配送，请更换收货地址')
})

test('while goods lie in a parcel that nobody has paid for, neither their order nor one set of it can be cancelled', async () => {
  const { data: draft } = await propose(stands)
  await as(member, 'grouponDeliveryOrder/add', draft)
  const dispatch = server.db(dispatches).all().at(-1)! // prettier-ignore
  const [line] = linesIn(server.db, dispatch)
  const order = orderOf(server.db, line!)
  findGroupBuy(server.db, order.grouponId).type = 1
  settleSchedule(server.db, order.grouponId)
  const [set] = slotsOfLine(server.db, line!.id)
  const endings = [`grouponSortChart/undoSort/${set!.id}`, `grouponOrder/cancel/${order.id}`]
  for (const path of endings) expect((await as(leader, path)).message, path).toBe('请先取消排发')
  await as(member, `grouponDeliveryOrder/cancel/${dispatch.id}`)
  for (const path of endings) expect(await as(leader, path), path).toMatchObject({ success: true })
})

test('what an order cost beyond its goods reaches the leader once, with the last of its parcels', async () => {
  const { data: stock } = await as<StockedOrder[]>(member, 'grouponPendingDelivery/selectByDelivery', { size: 99 })
  const { orderId, pendingDeliveryDto } = stock.find(stands)!
  const surcharge = { type: paymentKind.surcharge, status: paymentState.paid, amount: 500, discount: 0 }
  server.db(groupOrderNodes).add({ orderId: Number(orderId), ...surcharge })
  for (const { id } of pendingDeliveryDto) {
    const { data: draft } = await as(member, 'grouponDeliveryOrder/confirm', { deliveryIds: [id] })
    await pay(tradeIn((await as<Trade>(member, 'grouponDeliveryOrder/add', draft)).data))
    const parcel = server.db(dispatches).all().at(-1)! // prettier-ignore
    await as(leader, 'grouponDeliveryOrder/updateLogisticsInfo', {
      ...parcel,
      logisticsNo: 'BG1',
      logisticsCompany: 'BG',
    })
  }
  const { length } = server.db(walletFlows).all()
  await as(member, `grouponDeliveryOrder/confirmReceived/${orderId}`)
  const income = server.db(walletFlows).all().slice(length)
  const freightAndStorage = 810 + 600
  expect(income.map(({ amount }) => amount - freightAndStorage)).toEqual([2 * 3990, 2 * 2990 + 500])
})

test('a parcel goes to its address as it was corrected, with all of its goods, or not at all', async () => {
  const { data: draft } = await propose(stands)
  const save = (body: unknown) => as<Trade>(member, 'grouponDeliveryOrder/add', body)
  expect((await save({ ...draft, couponId: 99 })).message).toBe('优惠券已失效')
  await save(draft)
  const dispatch = server.db(dispatches).all().at(-1)! // prettier-ignore
  expect(dispatch.receivePerson).toBe(draft.receivePerson)

  const [group] = draft.groupDtoList
  const half = { ...draft, groupDtoList: [{ ...group!, pendingDeliveryDto: group!.pendingDeliveryDto.slice(0, 1) }] }
  expect((await save(half)).message).toBe('商品已经申请排发')

  const { data: addresses } = await as<ReceiveAddress[]>(member, 'receiveAddress/select', {})
  const corrected = { ...addresses.find(({ id }) => id === dispatch.addressId)!, addressDetail: '9 号楼' }
  await as(member, 'receiveAddress/update', corrected)
  await save({ ...draft, id: dispatch.id })
  expect(dispatch.receiveAddressDetail).toBe(draft.receiveAddressDetail)
  await save({ ...draft, id: dispatch.id, receiveAddressDetail: '9 号楼' })
  expect(dispatch.receiveAddressDetail).toBe('9 号楼')
  // Nobody sends what isn't paid.
  expect(server.db(systemMessageRecords).filter(({ content = '' }) => content.includes(dispatch.deliveryNo))).toEqual(
    [],
  )
  await as(member, `grouponDeliveryOrder/cancel/${dispatch.id}`)
  expect((await save({ ...draft, id: dispatch.id })).message).toBe('排发订单已取消')
})

test('by code nothing goes to an address that its member has left, nor fewer pieces than they saw', async () => {
  const { data: draft } = await propose(stands)
  const [lineId] = draft.groupDtoList.flatMap((group) => group.pendingDeliveryDto.map(({ id }) => id))
  const line = server.db(groupOrderLines).find(lineId)!
  line.quantity--
  expect((await as(member, 'grouponDeliveryOrder/add', draft)).message).toBe('商品已变动，请返回后重新排发')
  line.quantity++
  orderOf(server.db, line).paymentType = collection.ownCodes
  await as(member, 'grouponDeliveryOrder/add', draft)

  const dispatch = server.db(dispatches).all().at(-1)! // prettier-ignore
  const label = { ...dispatch, logisticsNo: 'BG1', logisticsCompany: 'BG' }
  const ship = async (body: object) => (await as(leader, 'grouponDeliveryOrder/updateLogisticsInfo', body)).message
  const { data: addresses } = await as<ReceiveAddress[]>(member, 'receiveAddress/select', {})
  const toGuangdong = { ...draft, id: dispatch.id, ...addressCopy(addresses[1]!), totalAmount: 24.3 }
  expect(await as(member, 'grouponDeliveryOrder/add', toGuangdong)).toMatchObject({ success: true })
  expect(server.db(systemMessageRecords).all().at(-1)).toMatchObject({
    userId: personNamed(server.db, leader).id,
    content: `排发订单${dispatch.deliveryNo}的收货地址已变更，请按新地址发货`,
  })
  expect(await ship(label)).toBe('收货地址已变更，请重新确认')
  expect(await ship({ ...dispatch, logisticsNo: 'BG1', logisticsCompany: 'BG' })).toBe('发货成功')
})

test('nobody pays another sum than they have seen, for a new parcel or a saved one', async () => {
  const { data: draft } = await propose(stands)
  const { length } = server.db(dispatches).all()
  const save = (path: 'add' | 'pay', body: unknown) => as<Trade>(member, `grouponDeliveryOrder/${path}`, body)
  server.clock.move(day)
  expect((await save('add', draft)).message).toBe('费用已变动，请确认后支付')
  expect(server.db(dispatches).all()).toHaveLength(length)
  const { data: today } = await propose(stands)
  expect(today).toMatchObject({ freightAmount: 8.1, totalAmount: 20.5 })
  const { data: former } = await save('add', today)

  const dispatch = server.db(dispatches).all().at(-1)! // prettier-ignore
  const { data: addresses } = await as<ReceiveAddress[]>(member, 'receiveAddress/select', {})
  const toGuangdong = { ...today, id: dispatch.id, ...addressCopy(addresses[1]!) }
  expect((await save('pay', toGuangdong)).message).toBe('费用已变动，请确认后支付')
  expect(dispatch).toMatchObject({ freight: 810, receiveAddress: today.receiveAddress })
  const { data: present } = await save('pay', { ...toGuangdong, totalAmount: 24.7 })
  expect((await pay(tradeIn(former))).data).toMatchObject({ status: 'returned' })
  expect((await pay(tradeIn(present))).data).toMatchObject({ status: 'paid', amount: 2470 })
})

test('storage runs until the parcel is paid, with the sum that its payment was opened with', async () => {
  const { data: draft } = await propose(stands)
  await as(member, 'grouponDeliveryOrder/add', draft)
  const dispatch = server.db(dispatches).all().at(-1)! // prettier-ignore
  const read = async () =>
    (await as<GrouponDeliveryOrder>(member, `grouponDeliveryOrder/getForUser/${dispatch.id}`)).data
  const open = (body: unknown) => as<Trade>(member, 'grouponDeliveryOrder/pay', body)
  server.clock.move(day)
  expect((await open({ ...draft, id: dispatch.id })).message).toBe('费用已变动，请确认后支付')
  const today = await read()
  expect(today.stockpileAmount).toBe(12.4)
  const { data: late } = await open(today)

  server.clock.move(day - 10 * minute)
  const { data: trade } = await open(today)
  expect((await pay(tradeIn(late))).data).toMatchObject({ status: 'returned' })
  server.clock.move(20 * minute)
  expect((await read()).stockpileAmount).toBe(12.8)
  expect((await pay(tradeIn(trade))).data).toMatchObject({ status: 'paid', amount: 2050 })
  server.clock.move(day)
  expect(await read()).toMatchObject({ stockpileAmount: 12.4, paidAmount: 20.5 })
})

test('goods in an unpaid parcel are still in their leader’s stock, and their member is reminded of the payment', async () => {
  const { data: draft } = await propose(stands)
  const { data: trade } = await as<Trade>(member, 'grouponDeliveryOrder/add', draft)
  const dispatch = server.db(dispatches).all().at(-1)! // prettier-ignore
  const [order] = server.db(groupOrders).filter(({ id }) => linesOf(server.db, id).some((line) => line.dispatchId === dispatch.id)) // prettier-ignore
  const isIn = async (name: string, list: string) =>
    JSON.stringify((await as(name, `grouponPendingDelivery/${list}`, { size: 99 })).data).includes(order!.orderNo)
  const lists = ['ownerSelectByGroupon', 'ownerSelectByUser', 'ownerSelectByDelivery']
  for (const list of lists) expect(await isIn(leader, list), list).toBe(true)
  expect(await isIn(member, 'selectByGroupon')).toBe(false)

  // Its group-buy sells on.
  const { data: groups } = await as<StockByGroupon[]>(leader, 'grouponPendingDelivery/ownerSelectByGroupon', {
    size: 99,
  })
  expect(groups.find(({ grouponName }) => grouponName === '月海立牌拼团')!.grouponStatus).toBe(groupBuyState.open)

  const reminders: [path: string, body?: object][] = [
    [`grouponOrder/remindUserDelivery/${order!.id}`],
    ['grouponDeliveryOrder/remindUserDelivery', { orderIds: [order!.id] }],
  ]
  const told = () =>
    server.db(systemMessageRecords).filter(({ userId, content }) => userId === 1 && content === `排发订单${dispatch.deliveryNo}还没有付款，请及时支付`).length // prettier-ignore
  for (const [place, [path, body]] of reminders.entries()) {
    // However often it is tapped, it is one reminder in ten minutes.
    for (let taps = 0; taps < 3; taps++) expect((await as(leader, path, body)).success).toBe(true)
    expect(told()).toBe(place + 1)
    server.clock.move(10 * 60_000)
  }
  await pay(tradeIn(trade))
  for (const list of lists) expect(await isIn(leader, list), list).toBe(false)
  for (const [path, body] of reminders) expect((await as(leader, path, body)).message).toBe('没有待排发的商品')
})

test('only a parcel that waits for somebody is a reason to remind them', async () => {
  const { unpaid, toShip, shipped, cancelled } = dispatchState
  const answers: [state: number, answer: string][] = [
    [unpaid, '该排发还没有付款'],
    [toShip, '提醒成功'],
    [shipped, '该排发已经发货'],
    [cancelled, '该排发已取消，不能发货'],
  ]
  for (const [status, answer] of answers) {
    const { id } = server.db(dispatches).filter((row) => row.userId === 1 && row.status === status)[0]!
    expect((await as(member, `grouponDeliveryOrder/remindGrouponOwner/${id}`)).message).toBe(answer)
  }
  const { id } = server.db(dispatches).filter((row) => row.userId === 1 && row.status === dispatchState.done)[0]!
  expect((await as(leader, `grouponDeliveryOrder/remindUserConfirm/${id}`)).message).toBe('没有待收货的排发')
})

test('goods of leaders who collect the money themselves go separately, and the refusal says which', async () => {
  expect((await propose(() => true)).message).toBe('「星海第二弹（已截团）」由团长直接收款，请分开排发')
})

test('a member hears that their freight came too late, and reads it on a parcel that was called off', async () => {
  const { data: draft } = await propose(stands)
  const { data: trade } = await as<Trade>(member, 'grouponDeliveryOrder/add', draft)
  const dispatch = server.db(dispatches).all().at(-1)! // prettier-ignore
  const read = async () =>
    (await as<GrouponDeliveryOrder>(member, `grouponDeliveryOrder/getForUser/${dispatch.id}`)).data
  const told = () => server.db(systemMessageRecords).filter(({ content }) => content === '您的付款已失效，¥20.10 将原路退回') // prettier-ignore
  server.clock.move(31 * minute)
  await pay(tradeIn(trade))
  expect([told().length, (await read()).paidAmount]).toEqual([1, 0])
  const { data: second } = await as<Trade>(member, 'grouponDeliveryOrder/add', draft)
  await as(leader, `grouponDeliveryOrder/cancel/${dispatch.id}`)
  await pay(tradeIn(second))
  expect([told().length, (await read()).paidAmount]).toEqual([2, 20.1])
})

test('money that comes twice goes back', async () => {
  const { data: draft } = await propose(stands)
  const save = async (body: unknown) => tradeIn((await as<Trade>(member, 'grouponDeliveryOrder/add', body)).data)
  const first = await save(draft)
  const dispatch = server.db(dispatches).all().at(-1)! // prettier-ignore
  await as(member, 'grouponDeliveryOrder/handlePayError', { deliveryNo: dispatch.deliveryNo })
  const second = await save(draft)
  await pay(second)
  await as(leader, 'grouponDeliveryOrder/updateLogisticsInfo', {
    ...dispatch,
    logisticsNo: 'BG1',
    logisticsCompany: 'BG',
  })
  expect((await pay(first)).data).toMatchObject({ status: 'returned' })
  expect(dispatch.status).toBe(dispatchState.shipped)

  const order = server.db(groupOrders).filter(({ userId, status }) => userId === 1 && !status)[0]!
  const [node] = nodesOf(server.db, order.id)
  const open = async () => tradeIn((await as<Trade>(member, 'grouponOrderPay/pay', node)).data)
  const given = await open()
  await as(member, 'grouponOrderPay/handlerPayError', { tradeNo: given })
  for (const trade of [await open(), given]) await pay(trade)
  const sums = nodesOf(server.db, order.id).map(({ type, amount }) => [type, amount])
  expect(sums).toEqual([[node!.type, node!.amount], [paymentKind.refund, node!.amount]]) // prettier-ignore
})

test('a cancelled order gives back what it took, and what was paid online', async () => {
  const order = server
    .db(groupOrders)
    .filter(({ userId, status }) => userId === 1 && status === groupOrderState.paid)[0]!
  const [line] = linesOf(server.db, order.id)
  const goods = server.db(groupGoods).find(line!.goodsId)!
  const { residue } = goods
  expect((await as(member, `grouponOrder/cancel/${order.id}`)).message).toBe('当前状态不允许取消')
  await as(leader, `grouponOrder/cancel/${order.id}`)
  await as(leader, `grouponOrder/cancel/${order.id}`)
  expect([order.status, goods.residue]).toEqual([groupOrderState.cancelled, residue + line!.quantity])
  expect(nodesOf(server.db, order.id).map(({ type, amount }) => [type, amount])).toEqual([
    [0, 3990],
    [5, 3990],
  ])
})

test('an order is handed over once, to whoever pays first, without anything private', async () => {
  const order = server.db(groupOrders).filter(({ userId, marks }) => userId === 1 && marks.length > 1)[0]!
  const [payment] = nodesOf(server.db, order.id)
  payment!.discount = 500
  const { data: recordId } = await as(leader, `grouponOrder/startTransferOrder/${order.id}`)
  expect((await as(leader, `grouponOrder/startTransferOrder/${order.id}`)).data).toBe(recordId)
  const offered = await as('青柠汽水', `grouponOrder/viewTransferOrder/${String(recordId)}`)
  expect(offered.data).toMatchObject({ transferOrderStatus: 0, isUser: false, payCertificatePic: null })
  expect(JSON.stringify(offered.data)).not.toMatch('跑单')

  const { data: trade } = await as<Trade>('青柠汽水', `grouponOrder/receiveTransferOrder/${String(recordId)}/1`)
  const late = await as('小明明', `grouponOrder/receiveTransferOrder/${String(recordId)}/1`)
  expect(late.message).toBe('有人正在接收该转单，请稍后再试')
  await pay(tradeIn(trade))
  expect(order).toMatchObject({ userId: personNamed(server.db, '青柠汽水').id, type: 1 })
  // The coupon was the former buyer's: cancelled now, the order gives back all that was paid for it.
  expect(payment).toMatchObject({ amount: 3990, discount: 0 })
  const again = await as('小明明', `grouponOrder/receiveTransferOrder/${String(recordId)}/1`)
  expect(again.message).toBe('转单已被接收')
  const repeated = await as('青柠汽水', `grouponOrder/receiveTransferOrder/${String(recordId)}/1`)
  expect(repeated).toMatchObject({ success: true, data: { orderNo: null } })

  const told = server.db(systemMessageRecords).filter(({ content = '' }) => /^您的.*转/.test(content))
  expect(told.map(({ userId, content }) => [userId, content])).toEqual([
    [1, '您的订单已转给他人，¥34.90 将原路退回'],
    [personNamed(server.db, leader).id, '您的转单已被接收'],
  ])
  expect((await as(member, `grouponOrder/getOne/${order.id}`)).message).toBe('该订单已转给他人')
})

test('on the leader’s codes no helper gives away what a member has paid for, and its proof stays with them', async () => {
  const order = server.db(groupOrders).filter(({ userId, marks }) => userId === 1 && marks.length > 1)[0]!
  const helper = { role: preemptionRole.admin, auths: [GroupAdminPermission.orders] }
  server.db(groupHelpers).add({ grouponId: order.grouponId, userId: personNamed(server.db, '小明明').id, ...helper })
  Object.assign(order, { paymentType: collection.ownCodes, vouchers: ['/account.webp'] })
  const start = (name: string) => as(name, `grouponOrder/startTransferOrder/${order.id}`)
  expect((await start('小明明')).message).toBe('只有买家和团长可以转单')
  const { data: record } = await start(leader)
  await as('青柠汽水', `grouponOrder/receiveTransferOrder/${String(record)}/4`)
  expect(order).toMatchObject({ userId: personNamed(server.db, '青柠汽水').id, vouchers: [] })
  const told = server.db(systemMessageRecords).all().slice(-2)
  expect(told.map(({ content }) => content)).toEqual([
    '您的订单已转给他人，退款请联系团长',
    '您的转单已被接收，请向新买家收款，再退还原买家已付的款项',
  ])
})

test('on the leader’s codes nobody gives an order away while a proof of its rest waits for the leader', async () => {
  const order = server
    .db(groupOrders)
    .filter(({ userId, status }) => userId === 1 && status === groupOrderState.restDue)[0]!
  // Its leader knows of the deposit: that proof holds nobody back.
  Object.assign(order, { paymentType: collection.ownCodes, vouchers: ['/app/files/deposit.webp'], isChecked: true })
  const start = async (name: string) => as<number>(name, `grouponOrder/startTransferOrder/${order.id}`)
  const { data: record } = await start(member)
  expect(record).toBeTruthy()
  const proof = { id: order.id, payCertificatePic: '["/app/files/proof.webp"]' }
  expect(await as(member, 'grouponOrder/uploadPaymentCertificatePic', proof)).toMatchObject({ success: true })
  const accept = () => as('青柠汽水', `grouponOrder/receiveTransferOrder/${record}/4`)
  const answers = [await start(member), await start(leader), await accept()]
  expect(answers.map(({ message }) => message)).toEqual(Array(3).fill('尾款结清后才能转单'))
  expect(order).toMatchObject({ userId: 1, vouchers: ['/app/files/proof.webp'] })

  await as(leader, 'grouponOrder/updateOrderStatus', { ids: [order.id], status: groupOrderState.paid })
  expect(await accept()).toMatchObject({ success: true })
})

test('on the leader’s codes who offers an order last has offered it, and the other side hears of it', async () => {
  const { db } = server
  const order = db(groupOrders).filter(({ userId, marks }) => userId === 1 && marks.length > 1)[0]!
  order.paymentType = collection.ownCodes
  const ask = (name: string) => as(name, `grouponOrder/startTransferOrder/${order.id}`)
  const start = async (name: string) => (await ask(name)).data
  const accept = async (record: unknown) =>
    (await as('青柠汽水', `grouponOrder/receiveTransferOrder/${String(record)}/4`)).message
  const { length: before } = db(systemMessageRecords).all()
  const news = () =>
    db(systemMessageRecords)
      .all()
      .slice(before)
      .map(({ userId, content }) => [db(people).find(userId)!.name, content])

  const byMember = await start(member)
  const offer = db(groupTransfers).find(byMember)!
  hold(server, offer, personNamed(db, '青柠汽水'))
  expect((await ask(leader)).message).toBe('有人正在接收该转单，请稍后再试')
  release(offer)
  const byLeader = await start(leader)
  expect(await start(leader)).toBe(byLeader)
  expect(await accept(byMember)).toBe('转单已被取消')
  const again = await start(member)
  expect(await accept(byLeader)).toBe('转单已被取消')
  expect(await accept(again)).toBe('接受转单成功')
  const { title } = findGroupBuy(db, order.grouponId)
  expect(news()).toEqual([
    [member, `「${title}」的转单已被取消`],
    [leader, `「${title}」的转单已被取消`],
    // Nobody owes anything: the two friends settle it.
    [member, '您的转单已被接收'],
  ])
})

test('who gives an order away while paying for its rest gets that back, too', async () => {
  const order = server
    .db(groupOrders)
    .filter(({ userId, status }) => userId === 1 && status === groupOrderState.restDue)[0]!
  const [rest, surcharge] = dueNodesOf(server.db, order.id)
  const open = async (node: unknown) => tradeIn((await as<Trade>(member, 'grouponOrderPay/pay', node)).data)
  const late = await open(rest)
  const { data: recordId } = await as(member, `grouponOrder/startTransferOrder/${order.id}`)
  const accept = async () =>
    tradeIn((await as<Trade>('青柠汽水', `grouponOrder/receiveTransferOrder/${String(recordId)}/1`)).data)
  const tooLittle = await accept()
  await pay(await open(surcharge))
  expect((await pay(tooLittle)).data).toMatchObject({ status: 'returned' })
  expect(order.userId).toBe(1)

  await pay(await accept())
  expect((await pay(late)).data).toMatchObject({ status: 'returned' })
  expect(dueNodesOf(server.db, order.id)).toEqual([rest])
})

test('what is cancelled or packed since it was offered is nobody’s to take over', async () => {
  const offer = async (state: keyof typeof groupOrderState) => {
    const order = server
      .db(groupOrders)
      .filter(
        ({ id, userId, status }) =>
          userId === 1 && status === groupOrderState[state] && linesOf(server.db, id).every((line) => !line.dispatchId),
      )[0]!
    return { order, id: (await as<number>(leader, `grouponOrder/startTransferOrder/${order.id}`)).data }
  }
  const accept = async (id: number) => as<Trade>('青柠汽水', `grouponOrder/receiveTransferOrder/${id}/1`)

  const cancelled = await offer('paid')
  await as(leader, `grouponOrder/cancel/${cancelled.order.id}`)
  expect((await accept(cancelled.id)).message).toBe('转单已被取消')

  const packed = await offer('toDispatch')
  // Whoever takes it over pays for the 37 days, too.
  const offered = await as('青柠汽水', `grouponOrder/viewTransferOrder/${packed.id}`)
  expect(offered.data).toMatchObject({ stockpileAmount: 12 })
  const { data: trade } = await accept(packed.id)
  const { data: draft } = await propose(stands)
  await as(member, 'grouponDeliveryOrder/add', { ...draft, payType: 1 })
  await pay(tradeIn(trade))
  expect(packed.order.userId).toBe(1)
  expect((await accept(packed.id)).message).toBe('转单已被取消')
  expect((await as('青柠汽水', `grouponOrder/viewTransferOrder/${packed.id}`)).data).toMatchObject({
    transferOrderStatus: transferState.withdrawn,
    givenStatus: 0,
  })
  expect((await as('青柠汽水', 'grouponOrder/viewTransferOrder/987')).data).toBe(null)
})

test('who manages all orders in a parcel sees and ships it, once; nobody else does', async () => {
  const { db } = server
  const parcel = db(dispatches).filter(
    (row) => row.userId === personNamed(db, '小明明').id && row.status === dispatchState.toShip,
  )[0]!
  const grouponId = groupBuyNamed(db, '星海第二弹（已截团）').id
  const helper = personNamed(db, '阿圆')
  const listed = async (name: string) => {
    const { data } = await as<{ id: number }[]>(name, 'grouponDeliveryOrder/selectForGrouponOwner', {
      deliveryStatus: 1,
    })
    return data.some(({ id }) => id === parcel.id)
  }
  const stock = async (name: string) =>
    (await as<StockedOrder[]>(name, 'grouponPendingDelivery/ownerSelectByDelivery', {})).data.map(
      (row) => row.ownerName,
    )
  const shipping = { ...parcel, logisticsNo: ' BG2 ', logisticsCompany: 'BG', status: 5 }
  const ship = async (name: string, change = {}) =>
    (await as(name, 'grouponDeliveryOrder/updateLogisticsInfo', { ...shipping, ...change })).message

  expect([await listed(helper.name), await stock(helper.name), await ship(helper.name)]).toEqual([
    false,
    [],
    '无操作权限',
  ])
  db(groupHelpers).add({ grouponId, userId: helper.id, role: 0, auths: [2] })
  expect([await listed(helper.name), await listed(leader), await listed(member)]).toEqual([true, true, false])
  expect(new Set(await stock(helper.name))).toEqual(new Set(['小鹿', '阿圆', member]))
  // The same number again is the same parcel: its first answer got lost.
  const sent = [await ship(helper.name), await ship(leader), await ship(leader, { logisticsNo: 'BG3' })]
  expect(sent).toEqual(['发货成功', '发货成功', '该排发已经发货'])
  expect(parcel).toMatchObject({ status: dispatchState.shipped, logisticsNo: 'BG2' })
  expect((await as(leader, `grouponDeliveryOrder/cancel/${parcel.id}`)).message).toBe('已经发货，不能取消排发')
})
