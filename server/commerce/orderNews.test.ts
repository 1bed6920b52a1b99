import { afterEach, beforeEach, expect, test } from 'vitest'
import type { StockedOrder } from '../../src/api/grouponPendingDelivery'
import type { CartCard } from '../../src/api/shoppingCart'
import {
  collection,
  couponKind,
  dispatchState,
  groupOrderState,
  paymentKind,
  paymentState,
  shopKind,
  stallKind,
  stallOrderState,
  stallState,
  storeOrderState,
} from '../../src/utils/codes'
import { systemMessageRecords } from '../chat/chats'
import { coupons } from '../commerce/coupons'
import type { Table } from '../core/table'
import { groupGoods } from '../groupBuy/goods'
import { dispatches } from '../groupBuy/dispatches'
import { groupBuyNamed } from '../groupBuy/groupBuys'
import { linesIn } from '../groupBuy/parcelGoods'
import { groupOrderNodes, groupOrders, isLive, nodesOf } from '../groupBuy/orders'
import { groupTransfers, transferState } from '../groupBuy/transfers'
import { startServer, type RunningServer } from '../index'
import { storeGoods } from '../store/goods'
import { storeOrders } from '../store/orders'
import { storeNamed } from '../store/stores'
import { stallGoods } from '../stall/goods'
import { busyStall } from '../stall/sampleLine'
import { ordersOf, stallOrders } from '../stall/orders'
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
  const [unproven] = db(dispatches).filter(isHers(dispatchState.unpaid))
  const [sent] = db(storeOrders).filter(isHers(storeOrderState.toShip))
  const [first, second, third] = ordersOf(db, stallNamed(db, busyStall).id).filter(
    ({ status }) => status === stallOrderState.toVerify,
  )
  for (const order of [byCodes!, unproven!, second!, third!]) order.paymentType = collection.ownCodes
  // The money is on the stall's code; nobody there has looked yet.
  Object.assign(third!, { status: stallOrderState.unpaid, paidAt: undefined, vouchers: ['/proof.webp'] })

  const endings: [seller: string, path: string, told?: string, body?: object][] = [
    ['团长阿柚', `grouponOrder/cancel/${online!.id}`, '的订单已取消，¥139.60 将原路退回'],
    ['团长阿柚', `grouponOrder/cancel/${online!.id}`],
    ['团长阿柚', `grouponOrder/cancel/${byCodes!.id}`, '的订单已取消，退款请联系团长'],
    ['团长阿柚', `grouponOrder/cancel/${unpaid!.id}`, '的订单已取消'],
    ['团长阿柚', `grouponDeliveryOrder/cancel/${parcel!.id}`, '已取消，¥8.40 将原路退回'],
    ['团长阿柚', `grouponDeliveryOrder/cancel/${unproven!.id}`, '已取消，如已付款，请联系团长'],
    ['云朵贩卖机', 'personalStoreOrder/cancel', '已取消，¥36.10 将原路退回', { id: sent!.id }],
    ['小熊掌柜', `boothOrder/passQueue/${first!.id}`, '已过号，¥40.00 将原路退回'],
    ['小熊掌柜', `boothQueue/passQueue/${ticketOf(db, second!.id)!.id}`, '已过号，退款请联系摊主'],
    ['小熊掌柜', `boothOrder/cancel/${third!.id}`, '已被摊主取消，退款请联系摊主'],
  ]
  for (const [seller, path, told, body] of endings) {
    expect(await news(seller, path, body), path).toEqual(told ? [expect.stringMatching(`${told}$`)] : [])
  }
})

test('who cancels what they have sent a proof for reminds its seller to pay back', async () => {
  const { db } = server
  const mine = <Row extends { id: number; userId: number }>(rows: readonly Row[], changes: object) =>
    Object.assign(
      rows.find(({ userId }) => userId === 1)!,
      {
        paymentType: collection.ownCodes,
        vouchers: ['/proof.webp'],
        ...changes,
      },
    )
  const parcel = { status: dispatchState.toShip, paidAt: undefined, vouchers: [] }
  const endings: [path: string, order: { id: number }][] = [
    ['grouponOrder/cancel', mine(db(groupOrders).all(), { status: groupOrderState.unpaid })],
    ['boothOrder/cancel', mine(db(stallOrders).all(), { status: stallOrderState.unpaid })],
    ['personalStoreOrder/cancel', mine(db(storeOrders).all(), { status: storeOrderState.unpaid })],
    // Nobody here sees whether its freight has come.
    ['grouponDeliveryOrder/cancel', mine(db(dispatches).all(), parcel)],
  ]
  for (const [path, { id }] of endings) {
    const told = await news('林小满', path.startsWith('personal') ? path : `${path}/${id}`, { id })
    expect(told[0], path).toMatch(/取消，买家已付的款项请您自行退还$/)
  }

  // At their own stall they know themselves.
  const own = ordersOf(db, stallNamed(db, '林小满的抽屉').id)[0]!
  Object.assign(own, { userId: 1, status: stallOrderState.unpaid, paymentType: collection.ownCodes })
  expect(await news('林小满', `boothOrder/cancel/${own.id}`)).toEqual([expect.stringMatching(/^阿澈: /)])
})

test('a stall or store that ends asks nobody for money any more, and keeps what may be paid', async () => {
  const { db } = server
  const [stall, store] = [stallNamed(db, '林小满的抽屉'), storeNamed(db, '小熊仓库')]
  const stallRows = ordersOf(db, stall.id)
  const storeRows = db(storeOrders).filter(({ storeId }) => storeId === store.id)
  const shops = [
    {
      rows: stallRows,
      owner: '林小满',
      path: 'booth/update',
      body: { id: stall.id, status: stallState.ended },
      ask: '摊主',
    },
    { rows: storeRows, owner: '小熊掌柜', path: `personalStore/finish/${store.id}`, body: {}, ask: '店长' },
  ]
  for (const { rows, owner, path, body, ask } of shops) {
    const [open, proven, ...others] = rows
    for (const order of others) order.status = stallOrderState.cancelled
    const fields = { status: 0, paymentType: collection.ownCodes, time: Date.now() }
    Object.assign(open!, fields, { vouchers: [] })
    Object.assign(proven!, fields, { vouchers: ['/proof.webp'] })
    expect(await news(owner, path, body)).toEqual([expect.stringMatching(`结束已取消，如已付款，请联系${ask}$`)])
    expect([open!.status > 0, proven!.status]).toEqual([true, 0])
    expect(await news(owner, path, body)).toEqual([])
  }
})

test('all buyers of a group-buy that is called off hear of it, once', async () => {
  const title = '三人立牌，凑齐就发'
  const { id } = groupBuyNamed(server.db, title)
  const abort = `groupon/abortiveGroupon/${id}`
  const [offered] = server.db(groupOrders).filter((order) => order.grouponId === id && order.userId === 1)
  await as('林小满', `grouponOrder/startTransferOrder/${offered!.id}`)
  const told = await news('七七同学', abort)
  expect(told).toHaveLength(4)
  expect(told).toContain(`林小满: 「${title}」已流团，¥42.00 将原路退回`)
  expect(await news('七七同学', abort)).toEqual([])
  // Whom an order was offered to finds it gone.
  expect(server.db(groupTransfers).all().at(-1)).toMatchObject({
    orderId: offered!.id,
    status: transferState.withdrawn,
  })
})

test('a group-buy is called off with its unpaid parcels, or not at all once anything was sent', async () => {
  const { db } = server
  const parcel = db(dispatches).filter((row) => row.userId === 1 && row.status === dispatchState.unpaid)[0]!
  const { grouponId } = db(groupOrders).find(linesIn(db, parcel)[0]!.orderId)!
  const abort = `groupon/abortiveGroupon/${grouponId}`
  const ofState = (least: number) =>
    db(groupOrders).filter((order) => order.grouponId === grouponId && isLive(order) && order.status >= least)
  const refused = { success: false, message: '已有订单在发货或已完成，不能流团' }
  expect(await as('团长阿柚', abort)).toMatchObject(refused)
  for (const order of ofState(groupOrderState.toShip).filter(({ status }) => status !== groupOrderState.done))
    order.status = groupOrderState.cancelled
  expect(await as('团长阿柚', abort)).toMatchObject(refused)
  for (const order of ofState(groupOrderState.toShip)) order.status = groupOrderState.cancelled

  // Some goods of an order that is still in stock are on their way.
  parcel.status = dispatchState.toShip
  expect(await as('团长阿柚', abort)).toMatchObject(refused)
  parcel.status = dispatchState.unpaid

  const told = await news('团长阿柚', abort)
  expect(told).toContain(`林小满: 排发订单${parcel.deliveryNo}已取消`)
  expect(parcel.status).toBe(dispatchState.cancelled)
})

test('where a seller collects by own codes, each side hears what the other has done', async () => {
  const { db } = server
  const [buyer, groupBuy, store] = ['林小满', groupBuyNamed(db, '夏日祭浴衣立牌'), storeNamed(db, '小熊仓库')]
  const stall = stallNamed(db, '云朵贩卖机｜原创贴纸')
  stall.type = stallKind.open
  const shops = [
    {
      family: 'grouponOrder',
      seller: '团长阿柚',
      shopId: groupBuy.id,
      originType: shopKind.groupBuy,
      goods: groupGoods,
      orders: groupOrders,
      name: groupBuy.title,
      order: '的订单',
      confirm: 'confirm',
      create: 'create',
      setPaid: 'updateOrderStatus',
      unpaid: groupOrderState.unpaid,
      paid: groupOrderState.paid,
      remind: (id: number) => `remindUserPay/${id}/0`,
    },
    {
      family: 'boothOrder',
      seller: '云朵贩卖机',
      shopId: stall.id,
      originType: shopKind.stall,
      goods: stallGoods,
      orders: stallOrders,
      name: stall.title,
      order: '1号订单',
      confirm: `confirm/${stall.id}`,
      create: 'buy',
      setPaid: 'updateOrderStatus',
      unpaid: stallOrderState.unpaid,
      paid: stallOrderState.toVerify,
      remind: (id: number) => `reminderPay/${id}`,
    },
    {
      family: 'personalStoreOrder',
      seller: '小熊掌柜',
      shopId: store.id,
      originType: shopKind.store,
      goods: storeGoods,
      orders: storeOrders,
      name: store.name,
      order: /订单\d+/.source,
      confirm: 'confirm',
      create: 'createOrder',
      setPaid: 'batchUpdateOrderStatus',
      unpaid: storeOrderState.unpaid,
      paid: storeOrderState.paid,
      remind: () => 'remindPay',
    },
  ]
  for (const { family, seller, shopId, originType, ...shop } of shops) {
    const { id: goodsId } = db(shop.goods).filter((row) => row.shopId === shopId)[0]!
    await as(buyer, `shoppingCart/add/${shopId}/${originType}`, [{ goodsId, quantity: 1 }])
    const { data: cart } = await as<CartCard[]>(buyer, 'shoppingCart/select', { originType, originId: shopId })
    const ids = cart[0]!.groupListDto.flatMap((batch) => batch.shoppingCartDto.map(({ id }) => id))
    const wanted = family === 'boothOrder' ? ids : { originId: shopId, ids }
    const { data: draft } = await as(buyer, `${family}/${shop.confirm}`, wanted)

    const create = () => news(buyer, `${family}/${shop.create}`, draft)
    const about = `: 「${shop.name}」`
    expect(await create()).toContain(`${seller}${about}有新的订单，等待付款`)
    expect(await create()).toEqual([])

    const orders = db(shop.orders as Table<{ id: number }>).all()
    const { id } = orders[orders.length - 1]!
    const prove = (...pictures: string[]) =>
      news(buyer, `${family}/uploadPaymentCertificatePic`, { id, payCertificatePic: JSON.stringify(pictures) })
    const ofOrder = (words: string) => expect.stringMatching(`${about}${shop.order}${words}$`)
    expect(await prove('/app/files/1.webp')).toContainEqual(ofOrder('已上传付款凭证，请核对'))
    expect(await prove('/app/files/1.webp', '/app/files/2.webp')).toEqual([])

    const remind = [seller, `${family}/${shop.remind(id)}`, { id }] as const
    const set = (status: number) => news(seller, `${family}/${shop.setPaid}`, { storeId: shopId, ids: [id], status })
    expect((await as(...remind)).message).toBe('买家已上传付款凭证，如未到账，请重新选择订单状态')
    // Its seller has looked, and nothing has come.
    expect(await set(shop.unpaid)).toEqual([])
    expect(await news(...remind)).toEqual([ofOrder('还没有付款，请及时支付')])

    const confirm = () => set(shop.paid)
    expect(await confirm()).toEqual([ofOrder('已确认收款')])
    expect(await confirm()).toEqual([])
  }
})

test('whose goods wait to be asked for by what their leader does hears of it, and no second time when reminded', async () => {
  const { db } = server
  const { id: grouponId } = groupBuyNamed(db, '月海立牌拼团')
  const inState = (status: number) =>
    db(groupOrders).filter((order) => order.grouponId === grouponId && order.status === status)[0]!
  const { paid, unpaid, toDispatch } = groupOrderState
  const [settled, waiting, stocked] = [inState(paid), inState(unpaid), inState(toDispatch)]
  const close = () =>
    news('团长阿柚', 'groupon/additionallyCharge', {
      addType: 3,
      orderIds: [settled, waiting, stocked].map(({ id }) => id),
    })
  const buyer = db(people).find(settled.userId)!.name
  expect(await close()).toEqual([`${buyer}: 「月海立牌拼团」的订单可以排发了`])
  expect(await close()).toEqual([])
  expect(await news('团长阿柚', `grouponOrder/remindUserDelivery/${settled.id}`)).toEqual([])
})

test('where a seller says by hand what has come, its buyer hears at once what is still to pay', async () => {
  const { db } = server
  const title = '月海挂件拼团'
  const [order, reserved] = db(groupOrders).filter(
    ({ grouponId, status, additional }) =>
      grouponId === groupBuyNamed(db, title).id && status === groupOrderState.paid && !additional,
  )
  const [first] = nodesOf(db, reserved!.id)
  Object.assign(first!, { type: paymentKind.deposit, status: paymentState.due })
  db(groupOrderNodes).add({ ...first!, id: undefined, type: paymentKind.rest, status: paymentState.later })
  Object.assign(reserved!, { status: groupOrderState.unpaid, vouchers: ['/app/files/deposit.webp'] })

  const set = (status: number, { id } = order!) => ['grouponOrder/updateOrderStatus', { ids: [id], status }] as const
  const charge = (addType: number, { id } = order!) =>
    ['groupon/additionallyCharge', { addType, amount: 5, orderIds: [id] }] as const
  const { unpaid, restDue, paid } = groupOrderState
  const [toPay, rest, confirmed, arrived] = [
    '的订单还没有付款，请及时支付',
    '有新的尾款待支付',
    '的订单已确认收款',
    '的订单可以排发了',
  ]
  const steps: [step: readonly [path: string, body?: object], ...told: string[]][] = [
    // Its proof came after its leader had confirmed the payment: it holds back no reminder of the next one.
    [charge(0), rest],
    [[`grouponOrder/remindUserPay/${order!.id}/0`], toPay],
    [set(unpaid), toPay],
    [set(unpaid)],
    [set(restDue), rest],
    [set(restDue)],
    [set(paid), confirmed],
    // Whoever has read that their money came must hear that it didn't, however soon.
    [set(unpaid), toPay],
    [[`grouponOrder/remindUserPay/${order!.id}/0`]],
    [charge(3)],
    [set(paid), confirmed, arrived],
    [[`grouponOrder/remindUserDelivery/${order!.id}`]],
    [charge(3, reserved)],
    [set(paid, reserved), confirmed, rest],
  ]
  for (const [at, [[path, body], ...told]] of steps.entries()) {
    const heard = (await news('团长阿柚', path, body)).map((one) => one.split('」')[1])
    expect(heard, `step ${at}`).toEqual(told)
  }

  // Both sides have seen the proof of the deposit; what comes now is for the rest.
  const prove = (family: string, { id, userId }: { id: number; userId: number }, ...pictures: string[]) =>
    news(db(people).find(userId)!.name, `${family}/uploadPaymentCertificatePic`, {
      id,
      payCertificatePic: JSON.stringify(pictures),
    })
  const toCheck = (...names: string[]) =>
    names.map((name) => expect.stringMatching(`^${name}: .*已上传付款凭证，请核对$`))
  const pictures = ['/app/files/deposit.webp', '/app/files/rest.webp']
  expect(await prove('grouponOrder', reserved!, ...pictures)).toEqual(toCheck('团长阿柚', '小明明', '阿圆'))
  expect(await prove('grouponOrder', reserved!, ...pictures, '/app/files/more.webp')).toEqual([])
  const { message } = await as('团长阿柚', `grouponOrder/remindUserPay/${reserved!.id}/1`)
  expect(message).toBe('买家已上传付款凭证，如未到账，请重新选择“待补款”')

  const [mine, own] = db(storeOrders).filter(({ storeId }) => storeId === storeNamed(db, '小熊仓库').id)
  const seller = '小熊掌柜'
  own!.userId = personNamed(db, seller).id
  for (const row of [mine!, own!])
    Object.assign(row, { status: storeOrderState.paid, paymentType: collection.ownCodes })
  const setStore = (status: number) =>
    news(seller, 'personalStoreOrder/batchUpdateOrderStatus', { ids: [mine!.id, own!.id], status })
  const about = `${db(people).find(mine!.userId)!.name}: 「小熊仓库」订单${mine!.orderNo}`
  for (let times = 0; times < 2; times++) {
    expect(await setStore(storeOrderState.unpaid)).toEqual([`${about}还没有付款，请及时支付`])
    expect(await setStore(storeOrderState.unpaid)).toEqual([])
    // The pause runs from what was said last.
    server.clock.move(6 * 60_000)
    expect(await news(seller, 'personalStoreOrder/remindPay', { id: mine!.id })).toEqual([])
    expect(await prove('personalStoreOrder', mine!, ...pictures.slice(0, times + 1))).toEqual(toCheck(seller))
    expect(await setStore(storeOrderState.paid)).toEqual([`${about}已确认收款`])
  }
})

test('a seller hears of what is paid or asked for without any money online', async () => {
  const { db } = server
  const buyer = '林小满'
  for (const coupon of db(coupons).all()) Object.assign(coupon, { amount: 100_000, limitAmount: 0 })
  const couponOf = (type: number, userType: number) =>
    db(coupons).filter((row) => row.orderId === undefined && row.type === type && row.userType === userType)[0]!.id
  const isUnpaid = (row: { userId: number; status: number }) => row.userId === 1 && !row.status

  const order = db(groupOrders).filter(isUnpaid)[0]!
  const payment = { ...nodesOf(db, order.id)[0]!, couponId: couponOf(couponKind.goods, 1) }
  expect(await news(buyer, 'grouponOrderPay/pay', payment)).toEqual([
    expect.stringMatching(/^团长阿柚: .*有新的付款订单$/),
  ])

  const { id } = db(dispatches).filter(isUnpaid)[0]!
  const { data: parcel } = await as(buyer, `grouponDeliveryOrder/getForUser/${id}`)
  const covered = { ...parcel, couponId: couponOf(couponKind.freight, 1) }
  expect(await news(buyer, 'grouponDeliveryOrder/pay', covered)).toEqual(['团长阿柚: 有新的排发订单，请及时发货'])

  const { data: kept } = await as<StockedOrder[]>(buyer, 'grouponPendingDelivery/selectByDelivery', { size: 99 })
  const byCodes = kept.filter(({ grouponName }) => grouponName === '星海第二弹（已截团）')
  const deliveryIds = byCodes.flatMap(({ pendingDeliveryDto }) => pendingDeliveryDto.map((item) => item.id))
  const { data: draft } = await as(buyer, 'grouponDeliveryOrder/confirm', { deliveryIds })
  const add = () => news(buyer, 'grouponDeliveryOrder/add', draft)
  expect([await add(), await add()]).toEqual([['团长阿柚: 有新的排发订单，请核对付款后发货'], []])

  const sent = db(dispatches).all().at(-1)! // prettier-ignore
  const proof = { id: sent.id, payCertificatePic: '["/app/files/1.webp"]' }
  const prove = () => news(buyer, 'grouponDeliveryOrder/uploadPaymentCertificatePic', proof)
  const about = `团长阿柚: 排发订单${sent.deliveryNo}`
  expect([await prove(), await prove()]).toEqual([[`${about}已上传付款凭证，请核对`], []])
  sent.status = dispatchState.shipped
  const receive = () => news(buyer, `grouponDeliveryOrder/confirmReceived/${sent.id}`)
  expect([await receive(), await receive()]).toEqual([[`${about}已确认收货`], []])

  const { id: originId } = storeNamed(db, '云朵杂货铺')
  const goods = db(storeGoods).filter(({ shopId, name }) => shopId === originId && name === '云朵抱枕')[0]!
  await as(buyer, `shoppingCart/add/${originId}/${shopKind.store}`, [{ goodsId: goods.id, quantity: 1 }])
  const { data: cart } = await as<CartCard[]>(buyer, 'shoppingCart/select', { originType: shopKind.store, originId })
  const ids = cart[0]!.groupListDto.flatMap((batch) => batch.shoppingCartDto.map((line) => line.id))
  const { data: proposal } = await as(buyer, 'personalStoreOrder/confirm', { originId, ids })
  const free = { ...proposal, couponId: couponOf(couponKind.goods, 3) }
  expect(await news(buyer, 'personalStoreOrder/createOrder', free)).toContain(
    '云朵贩卖机: 「云朵杂货铺」有新的付款订单，请及时发货',
  )
})
