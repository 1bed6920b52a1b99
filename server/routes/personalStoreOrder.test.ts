import { afterEach, beforeEach, expect, test } from 'vitest'
import type { PersonalStoreOrder, PersonalStoreOrderDraft } from '../../src/api/personalStoreOrder'
import type { CartCard } from '../../src/api/shoppingCart'
import { collection, shopKind, storeOrderState as state } from '../../src/utils/codes'
import { systemMessageRecords } from '../chat/chats'
import { coupons } from '../commerce/coupons'
import { walletFlows } from '../commerce/income'
import { startServer, type RunningServer } from '../index'
import { storeGoods } from '../store/goods'
import { storeOrders, totalOf, type StoreOrderRow } from '../store/orders'
import { storeNamed, stores } from '../store/stores'
import { storeTransfers } from '../store/transfers'
import { call, payTrade } from '../testing'
import { personNamed } from '../world/people'

let server: RunningServer
beforeEach(async () => {
  server = await startServer({ quiet: true })
})
afterEach(() => server.close())

const clouds = '云朵杂货铺'
const as = <Data = Record<string, unknown>>(name: string, path: string, body?: unknown) =>
  call<Data>(server, path, body, personNamed(server.db, name).id)
const storeId = (name = clouds) => storeNamed(server.db, name).id
const goods = (name: string) => server.db(storeGoods).filter((row) => row.name === name)[0]!
const pay = (orderNo: unknown) => payTrade(server, orderNo)
const read = async (name: string, id: unknown) =>
  (await as<PersonalStoreOrder>(name, `personalStoreOrder/select/${id}`)).data

/** What somebody is offered for some pieces. */
async function offer(buyer: string, store: string, ...wanted: [name: string, quantity: number][]) {
  const [originId, originType] = [storeId(store), shopKind.store]
  const lines = wanted.map(([name, quantity]) => ({ goodsId: goods(name).id, quantity }))
  await as(buyer, `shoppingCart/add/${originId}/${originType}`, lines)
  const cart = await as<CartCard[]>(buyer, 'shoppingCart/select', { originType, originId })
  const ids = cart.data
    .flatMap((card) => card.groupListDto)
    .flatMap((batch) => batch.shoppingCartDto.map(({ id }) => id))
  return as<PersonalStoreOrderDraft>(buyer, 'personalStoreOrder/confirm', { originId, originType: 0, ids })
}

const create = (buyer: string, draft: object) =>
  as<{ orderNo: string | null }>(buyer, 'personalStoreOrder/createOrder', { ...draft, payType: 1 })
const orderOf = (draft: { orderNo: string }) =>
  server.db(storeOrders).filter(({ orderNo }) => orderNo === draft.orderNo)[0]!

test('what is offered is what is charged, once, and comes back when nobody pays', async () => {
  const { data: draft } = await offer('林小满', clouds, ['明信片', 4])
  expect(draft).toMatchObject({ goodsAmount: 50, postageAmount: 8.1, totalAmount: 58.1, quantity: 4, addressId: 1 })
  const coupon = server.db(coupons).filter(({ userType }) => userType === 3)[0]!
  const { residue } = goods('明信片')

  // A page's own sums count for nothing.
  const first = await create('林小满', { ...draft, totalAmount: 1, couponId: coupon.id })
  const again = await create('林小满', { ...draft, couponId: coupon.id })
  expect(again.data).toEqual(first.data)
  expect(first.data).toMatchObject({ alipayPayParams: expect.stringContaining('amount=48.1') })
  expect(goods('明信片').residue).toBe(residue - 4)

  server.clock.move(31 * 60_000)
  const { data: listed } = await as<PersonalStoreOrder[]>('林小满', 'personalStoreOrder/select', { page: 1, status: 7 })
  expect(listed[0]).toMatchObject({ orderNo: draft.orderNo, status: state.timedOut })
  // With the four of her older order, whose time is over, too.
  expect([goods('明信片').residue, coupon.orderId]).toEqual([residue + 4, undefined])
  expect((await create('林小满', draft)).message).toBe('订单已关闭，请重新选购')
  // Late money goes back.
  expect((await pay(first.data.orderNo)).data).toMatchObject({ status: 'returned' })
})

test('freight follows the address, and nothing goes where nobody delivers', async () => {
  const { data: draft } = await offer('林小满', clouds, ['云朵贴纸', 1], ['雨滴贴纸', 1])
  const freight = (addressId: unknown) => as('林小满', 'personalStoreOrder/resetPostageAmount', { ...draft, addressId })
  expect((await freight(2)).data).toBe(12.3)
  expect((await freight(3)).message).toBe('该地区暂不配送')
  expect((await create('林小满', { ...draft, addressId: 3 })).message).toBe('该地区暂不配送')
  expect((await create('林小满', { ...draft, addressId: null })).message).toBe('请选择收货地址')
  expect((await freight(4)).message).toBe('收货地址不存在')
  const { data } = await create('林小满', { ...draft, addressId: 2 })
  await pay(data.orderNo)
  expect(await read('云朵贩卖机', orderOf(draft).id)).toMatchObject({
    status: state.toShip,
    totalAmount: 12.6,
    receiveAddressDetail: '体育西路 57 号 9 楼前台',
    orderPays: [{ status: 2, payAmount: 12.6 }],
  })
  const nobody = await offer('青柠汽水', clouds, ['云朵贴纸', 1])
  expect(nobody.data).toMatchObject({ postageAmount: null, totalAmount: 0.1 })
  expect(nobody.data.addressId).toBeUndefined()
})

test('a store that closed meanwhile, a price that changed and a stock that is gone are told by name', async () => {
  const { data: draft } = await offer('林小满', clouds, ['云朵抱枕', 2])
  const store = server.db(stores).find(storeId())!
  store.status = 2
  expect((await create('林小满', draft)).message).toBe('当前店铺暂停营业')
  store.status = 1
  goods('云朵抱枕').residue = 1
  expect((await create('林小满', draft)).message).toBe('「云朵抱枕」库存不足')
  goods('云朵抱枕').residue = 3
  goods('云朵抱枕').price = 1
  expect((await create('林小满', draft)).message).toBe('商品价格已变动，请返回后重新提交')
  expect(orderOf(draft)).toBeUndefined()
})

const sample = (buyer: string, status: number, store = clouds) =>
  server
    .db(storeOrders)
    .filter((row) => row.storeId === storeId(store) && row.status === status)
    .find(({ userId }) => userId === personNamed(server.db, buyer).id)!

test('each side may do its own things, and somebody for the goods nothing that moves money or parcels', async () => {
  const noRight = '无操作权限'
  const unpaid = sample('林小满', state.unpaid)
  const shipped = sample('林小满', state.shipped)
  const refused: [name: string, path: string, body?: unknown][] = [
    ['小明明', 'cancel', { id: unpaid.id }],
    ['小明明', 'confirmReceive', { id: shipped.id }],
    ['小明明', 'export', { storeId: storeId(), ids: [unpaid.id] }],
    ['小明明', 'continuePay', { id: unpaid.id, payType: 1 }],
    ['云朵贩卖机', 'confirmReceive', { id: shipped.id }],
    ['云朵贩卖机', 'changeReceiveAddress', { id: unpaid.id, addressId: 2 }],
    ['林小满', 'updatePostage', { id: unpaid.id, postageAmount: 0 }],
    ['林小满', 'updateMark', { id: unpaid.id, markContent: '[]' }],
    ['七七同学', `select/${unpaid.id}`],
  ]
  for (const [name, path, body] of refused) {
    expect((await as(name, `personalStoreOrder/${path}`, body)).message, `${name} ${path}`).toBe(noRight)
  }
  expect((await as('小明明', 'personalStoreOrder/remindConfirm', shipped.id)).message).toBe('提醒成功')
  expect((await as('小明明', 'personalStoreOrder/remindPay', { id: shipped.id })).message).toBe(
    '订单待收货，不能提醒支付',
  )

  const marked = sample('林小满', state.toShip)
  const marksFor = async (name: string) => JSON.parse((await read(name, marked.id)).markContent!).length
  expect([await marksFor('林小满'), await marksFor('小明明')]).toEqual([1, 2])
})

test('a freight set by hand changes what is due, and stays until the province changes', async () => {
  const { id } = sample('林小满', state.unpaid)
  const sumOf = async () => (await read('林小满', id)).orderPays[0]!.totalAmount
  await as('云朵贩卖机', 'personalStoreOrder/updatePostage', { id, postageAmount: 3 })
  expect(await sumOf()).toBe(53)
  const move = (addressId: number) => as('林小满', 'personalStoreOrder/changeReceiveAddress', { id, addressId })
  await move(1)
  expect(await sumOf()).toBe(53)
  await move(2)
  expect(await sumOf()).toBe(62.3)
  expect((await move(3)).message).toBe('该地区暂不配送')

  // The sum that was asked for before is too little by now, then too much.
  const { data } = await as('林小满', 'personalStoreOrder/continuePay', { id, payType: 1 })
  await as('云朵贩卖机', 'personalStoreOrder/updatePostage', { id, postageAmount: 20 })
  const told = server.db(systemMessageRecords).all().length
  await pay(data.orderNo)
  const news = server.db(systemMessageRecords).all().slice(told)
  expect(news.map(({ content }) => content!.replace(/订单\d+/, ''))).toEqual([
    // Its owner, and both who may send it.
    ...Array.from({ length: 3 }, () => `「${clouds}」有新的付款订单`),
    `「${clouds}」有新的尾款待支付`,
  ])
  expect(await read('林小满', id)).toMatchObject({
    status: state.restDue,
    orderPays: [{ status: 2, payAmount: 62.3 }, { totalAmount: 7.7 }],
  })
  await as('云朵贩卖机', 'personalStoreOrder/updatePostage', { id, postageAmount: 5 })
  expect(await read('林小满', id)).toMatchObject({ status: state.toShip, orderPays: [{ payAmount: 55 }] })
})

test('what came by code before the freight was raised is not asked for again', async () => {
  const { id } = sample('林小满', state.unpaid)
  const order = server.db(storeOrders).find(id)!
  Object.assign(order, { paymentType: collection.ownCodes, postage: 0, vouchers: ['/proof.webp'] })
  const set = (body: object) => as('云朵贩卖机', 'personalStoreOrder/updatePostage', { id, ...body })
  // The proof has come since the seller's page was read.
  expect((await set({ postageAmount: 10 })).message).toBe('买家已上传付款凭证，如未到账，请重新选择订单状态')
  const told = server.db(systemMessageRecords).all().length
  // A lost answer is followed by another try.
  for (const receivedAmount of [0, 0, 50, 50]) await set({ postageAmount: 10, receivedAmount })
  const orderPays = [{ status: 2, payAmount: 50 }, { totalAmount: 10 }]
  expect(await read('林小满', id)).toMatchObject({ status: state.restDue, orderPays })
  // A proof of the rest has come, but no money.
  order.isChecked = false
  expect((await set({ postageAmount: 12 })).message).toBe('买家已上传付款凭证，如未到账，请重新选择订单状态')
  const say = (status: number) =>
    as('云朵贩卖机', 'personalStoreOrder/batchUpdateOrderStatus', { storeId: order.storeId, ids: [id], status })
  // The second time it was called paid by mistake.
  for (const status of [state.unpaid, state.paid, state.unpaid]) await say(status)
  expect(await read('林小满', id)).toMatchObject({ status: state.unpaid, orderPays })
  await set({ postageAmount: 0 })
  expect((await read('林小满', id)).status).toBe(state.paid)
  const news = server.db(systemMessageRecords).all().slice(told)
  expect(news.map(({ content }) => content)).toEqual([
    expect.stringMatching(/还没有付款，请及时支付$/),
    expect.stringMatching(/有新的尾款待支付$/),
    ...[0, 1].flatMap(() => [expect.stringMatching(/还没有付款，请及时支付$/), expect.stringMatching(/已确认收款$/)]),
  ])
})

test('a parcel goes once, to the address on its label, and its money comes with the receipt', async () => {
  const order = sample('林小满', state.toShip)
  const parcel = { id: order.id, addressId: 1, deliveryType: 0, logisticsNo: 'BG1', logisticsCompany: 'BG' }
  const send = async (change: object) =>
    (await as('小鹿', 'personalStoreOrder/delivery', { ...parcel, ...change })).message
  expect(await send({ addressId: 2 })).toBe('收货地址已变更，请重新确认')
  expect(await send({ logisticsCompany: '??' })).toBe('请选择快递公司')
  expect([await send({}), await send({}), await send({ logisticsNo: 'BG2' })]).toEqual([
    '发货成功',
    '发货成功',
    '订单待收货，不能发货',
  ])
  const income = () => server.db(walletFlows).filter(({ originId, type }) => originId === order.id && type === 1)
  expect(income()).toEqual([])
  for (let taps = 2; taps; taps--) await as('林小满', 'personalStoreOrder/confirmReceive', { id: order.id })
  expect(income()).toMatchObject([{ amount: totalOf(order), userId: personNamed(server.db, '云朵贩卖机').id }])
})

test('where the owner collects by own codes, the store says what has been paid: for all chosen orders or none', async () => {
  const bears = '小熊仓库'
  const [unpaid, paid] = [sample('林小满', state.unpaid, bears), sample('林小满', state.paid, bears)]
  const set = (ids: number[], status: number) =>
    as('小熊掌柜', 'personalStoreOrder/batchUpdateOrderStatus', { storeId: storeId(bears), ids, status })
  await as('小熊掌柜', 'personalStoreOrder/delivery', { id: paid.id, addressId: 1, deliveryType: 1 })
  expect((await set([unpaid.id, paid.id], 2)).message).toBe('当前状态无法操作')
  expect(unpaid.status).toBe(state.unpaid)
  await set([unpaid.id], 2)
  expect(await read('林小满', unpaid.id)).toMatchObject({ status: 2, orderPays: [{ status: 2, payAmount: 52 }] })
  await set([unpaid.id], 0)
  expect(await read('林小满', unpaid.id)).toMatchObject({ status: 0, orderPays: [{ status: 1, totalAmount: 52 }] })
  const codes = (name: string) => as(name, `personalStore/selectPayTypePic/${storeId(bears)}`)
  expect((await codes('林小满')).data.payTypeOne).toBeTruthy()
  expect((await codes('小鹿')).message).toBe('无操作权限')
})

test('where the owner collects by own codes, nobody but its buyer gives an order away', async () => {
  const { id } = sample('林小满', state.paid, '小熊仓库')
  const start = (name: string) => as<unknown>(name, `personalStoreOrder/startTransferOrder/${id}`)
  expect((await start('小熊掌柜')).message).toBe('只有买家可以转单')
  const { data: record } = await start('林小满')
  expect([await read('林小满', id), await read('小熊掌柜', id)].map((order) => order.tranferRecordId)).toEqual([record, undefined]) // prettier-ignore
  // Who decides on it could else have a friend take it before the buyer's.
  const reviewed = await as('小熊掌柜', 'personalStoreTransferRecord/select', {
    storeId: storeId('小熊仓库'),
    status: 0,
  })
  expect(JSON.stringify(reviewed.data)).toContain(`"id":${id}`)
  expect(JSON.stringify(reviewed.data)).not.toContain(`${record}`)
  expect((await as('小熊掌柜', `personalStoreTransferRecord/audit/${id}/1`)).message).toBe('操作成功')
})

test('marks are added once, to all orders or none', async () => {
  const [first, second] = [sample('林小满', state.toShip), sample('林小满', state.paid)]
  const full = sample('雾里看画', state.toShip)
  const mark = async (orders: StoreOrderRow[], ...words: string[]) => {
    const markContent = JSON.stringify(words.map((content) => ({ type: 0, content })))
    const ids = orders.map(({ id }) => id)
    return (await as('云朵贩卖机', 'personalStoreOrder/batchUpdateMark', { storeId: storeId(), ids, markContent }))
      .message
  }
  expect(await mark([second, full], '急')).toBe(`订单${full.orderNo}的标记不超过5个`)
  expect(second.marks).toEqual([])
  await mark([first, second], '优先')
  await mark([first], '优先', '急')
  expect(first.marks.map(({ content }) => content)).toEqual(['优先', '催过两次', '急'])
  expect(second.marks.map(({ content }) => content)).toEqual(['优先'])
})

test('an order that is handed over goes to whoever pays for it, and nothing of its former buyer with it', async () => {
  const transfer = server.db(storeTransfers).filter(({ status }) => status === 1)[0]!
  const order = server.db(storeOrders).find(transfer.orderId)!
  Object.assign(order, { vouchers: ['/secret.png'], logisticsNo: 'SF1002003', logisticsCompany: 'SF' })
  const receive = (name: string) =>
    as<{ orderNo: string }>(name, `personalStoreTransferRecord/receiveTransferOrder/${transfer.id}/1`)
  const { data: card } = await as('七七同学', `personalStoreTransferRecord/select/${transfer.id}`)
  expect(card).toMatchObject({ status: 1, transferOrder: { totalAmount: 58.1, orderNo: order.orderNo } })
  expect(JSON.stringify(card)).not.toMatch(/13800138000|漕溪北路|secret|SF/)

  expect((await receive('青柠汽水')).message).toBe('请先添加收货地址')
  expect((await receive('林小满')).message).toBe('不能接收自己的订单')
  const { data } = await receive('七七同学')
  expect((await receive('小鹿')).success).toBe(false)
  await pay(data.orderNo)
  expect(await read('七七同学', order.id)).toMatchObject({
    receivePerson: '七七',
    payCertificatePic: '[]',
    status: state.toShip,
    orderPays: [{ payAmount: 58.1 }],
  })
  expect((await as('林小满', `personalStoreOrder/select/${order.id}`)).message).toBe('该订单已转给他人')
  const told = server.db(systemMessageRecords).filter(({ content }) => !!content?.startsWith('您的转单已被接收'))
  expect(told.map(({ content }) => content)).toEqual(['您的转单已被接收，¥58.10 将原路退回'])
  expect(told).toMatchObject([{ userId: 1, extraData: { id: undefined } }])
  expect((await receive('小鹿')).message).toBe('转单已被接收')
  expect(await receive('七七同学')).toMatchObject({ success: true, data: { orderNo: null } })
  const withdrawal = await as('林小满', `personalStoreTransferRecord/cancelTransferOrder/${transfer.id}`)
  expect(withdrawal.message).toBe('转单已被接收')
})

test('an order that is handed over goes to no address that its new buyer didn’t choose', async () => {
  const transfer = server.db(storeTransfers).filter(({ status }) => status === 1)[0]!
  const receive = async () =>
    (await as('七七同学', `personalStoreTransferRecord/receiveTransferOrder/${transfer.id}/1`)).message
  const tibet = {
    person: '七七',
    phone: '13800138015',
    addressDetail: '二号',
    isDefault: 1,
    provinceCode: '540000',
    cityCode: '540100',
    districtCode: '540102',
  }
  await as('七七同学', 'receiveAddress/add', tibet)
  expect(await receive()).toBe('默认收货地址不在配送范围，请先修改')
  await as('七七同学', 'receiveAddress/add', { ...tibet, isDefault: 0 })
  expect(await receive()).toBe('请先设置默认收货地址')
})

test('a payment that was given up lets the next one accept, and an order that was shipped meanwhile goes to nobody', async () => {
  await as('小鹿', 'receiveAddress/add', {
    person: '小鹿',
    phone: '13800138001',
    addressDetail: '一号',
    isDefault: 1,
    provinceCode: '310000',
    cityCode: '310000',
    districtCode: '310000',
  })
  const transfer = server.db(storeTransfers).filter(({ status }) => status === 1)[0]!
  const receive = (name: string) =>
    as<{ orderNo: string }>(name, `personalStoreTransferRecord/receiveTransferOrder/${transfer.id}/1`)
  const first = await receive('七七同学')
  expect((await receive('小鹿')).message).toBe('有人正在接收该转单，请稍后再试')
  for (const report of ['grouponOrderPay/handlerPayError', 'personalStoreOrderPay/payFail'])
    await as('七七同学', report, { tradeNo: first.data.orderNo })
  const second = await receive('小鹿')
  expect(second.success).toBe(true)

  const parcel = { id: transfer.orderId, addressId: 1, deliveryType: 1 }
  await as('云朵贩卖机', 'personalStoreOrder/delivery', parcel)
  expect((await pay(second.data.orderNo)).data).toMatchObject({ status: 'returned' })
  expect(server.db(storeOrders).find(transfer.orderId)).toMatchObject({ userId: 1, status: state.shipped })
})

test('a store with open orders stays', async () => {
  const remove = () => as('云朵贩卖机', `personalStore/delete/${storeId()}`)
  expect((await remove()).message).toBe('还有未完成的订单，不能删除店铺')
  for (const order of server.db(storeOrders).all()) if (order.status < state.done) order.status = state.cancelled
  expect((await remove()).message).toBe('删除成功')
  const { data } = await as<PersonalStoreOrder[]>('林小满', 'personalStoreOrder/select', { page: 1, size: 30 })
  expect(data.map(({ storeName }) => storeName)).toContain('已删除的店铺')
})
