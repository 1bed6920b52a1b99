import type { BrowserContext, Page } from '@playwright/test'
import type { RunningServer } from '../server'
import { addresses } from '../server/account/addresses'
import { coupons } from '../server/commerce/coupons'
import { templateInForce } from '../server/commerce/freight'
import { groupGoods } from '../server/groupBuy/goods'
import { dispatches } from '../server/groupBuy/dispatches'
import { dueNodesOf, groupOrders, linesOf, nodesOf, type GroupOrderRow } from '../server/groupBuy/orders'
import { findGroupBuy } from '../server/groupBuy/staff'
import { call, payTrade } from '../server/testing'
import { ownCode } from '../server/world/listings'
import { couponKind, dispatchPayment, dispatchState, groupOrderState, paymentKind } from '../src/utils/codes'
import { button, fileOnDisk, leapErrors, me, pause, says, scrollUntil, settled, topButton } from './support/steps'
import { expect, test } from './support/test'

const [user, lime, leader] = [1, 2, 4]
const minute = 60_000
const cards = (page: Page) => page.locator('.order-card')
const tab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true }).last()
const footer = (page: Page) => page.locator('.page-footer').last()

const orderWith = ({ db }: RunningServer, goods: string, status: keyof typeof groupOrderState) =>
  db(groupOrders)
    .filter((order) => order.userId === user && order.status === groupOrderState[status])
    .find((order) => linesOf(db, order.id).some(({ name }) => name === goods))!

/** Its leader asks for some yuan more. */
async function charge(server: RunningServer, { id, grouponId }: GroupOrderRow, amount: number) {
  const { ownerId } = findGroupBuy(server.db, grouponId)
  const answer = await call(server, 'groupon/additionallyCharge', { addType: 0, amount, orderIds: [id] }, ownerId)
  expect(answer.success, answer.message).toBe(true)
}

test('an order is paid once, less the coupon, and no way back shows it as unpaid', async ({ openPhone, server }) => {
  const page = await openPhone({ as: me, address: '/pages/MyGroupPage/index' })
  await button(page, '全部订单').click()
  await tab(page, '待支付').click()
  const order = cards(page).filter({ hasText: '浪花立牌' })
  server.faults.add({ path: 'discountCoupon/select', message: '请稍后再试' })
  await order.click()
  await expect(page.getByText(/剩余 1[78]:/)).toBeVisible()
  await page.getByRole('button', { name: /^优惠/ }).click()
  await page.getByRole('dialog').getByRole('radio', { name: /^¥20/ }).click()
  await button(page, '确定').click()
  await expect(footer(page)).toContainText('39.80')

  await page
    .getByRole('button', { name: /^继续支付/ })
    .last()
    .dblclick()
  await button(page, '支付成功').click()
  await says(page, '支付成功')
  await expect(page).toHaveURL(/GroupAllOrders/)
  await expect(order).toHaveCount(0)
  expect(server.requests.of('grouponOrderPay/pay')).toHaveLength(1)
  await page.goBack()
  await expect(page).toHaveURL(/MyGroupPage/)
})

test.describe('in Tokyo', () => {
  test.use({ timezoneId: 'Asia/Tokyo', expectedErrors: [leapErrors] })

  test('half an hour is half an hour, and then the goods are for sale again', async ({ openPhone, server }) => {
    const order = orderWith(server, '浪花立牌', 'unpaid')
    const [line] = linesOf(server.db, order.id)
    const stock = () => server.db(groupGoods).find(line!.goodsId)!.residue
    const before = stock()
    const page = await openPhone({
      as: me,
      address: `/pages/OrderDetails/index?id=${order.id}`,
      prepare: (context) => context.clock.install(),
    })
    await expect(page.getByText(/剩余 1[78]:/)).toBeVisible()
    // What is said and offered only as long as something may still come of the order.
    const hint = page.getByText('等待团长确认所有尾款已收齐')
    const coupons = page.getByRole('button', { name: /^优惠/ })
    await expect(hint).toBeVisible()
    await expect(coupons).toHaveCount(1)
    server.clock.move(18 * minute)
    await page.clock.fastForward(18 * minute)
    await expect(button(page, '删除订单')).toBeVisible()
    await expect(hint.or(coupons)).toHaveCount(0)
    await expect(page.getByRole('heading', { name: '交易关闭' })).toBeVisible()
    await call(server, `grouponOrder/getOne/${order.id}`, {}, user)
    expect(stock()).toBeGreaterThanOrEqual(before + 2)
  })

  test('money that comes after the order has closed is not called a bought goods', async ({ openPhone, server }) => {
    const order = orderWith(server, '浪花立牌', 'unpaid')
    const page = await openPhone({ as: me, address: `/pages/OrderDetails/index?id=${order.id}` })
    await page
      .getByRole('button', { name: /^继续支付/ })
      .last()
      .click()
    await expect(button(page, '支付成功')).toBeVisible()
    server.clock.move(19 * minute)
    await call(server, `grouponOrder/getOne/${order.id}`, {}, user)
    await button(page, '支付成功').click()
    await says(page, '订单已关闭，款项将原路退回')
    expect(nodesOf(server.db, order.id).some(({ type }) => type === paymentKind.refund)).toBe(true)
  })
})

test('a tab that was never opened shows all of its orders, also the one that has just come', async ({ openPhone }) => {
  const page = await openPhone({ as: me, address: '/pages/GroupAllOrders/index' })
  const byCodes = cards(page).filter({ hasText: '深海徽章' }).first()
  await byCodes.getByRole('button', { name: '取消订单' }).click()
  await expect(page.getByText('取消后无法恢复，是否确认取消')).toBeVisible()
  await button(page, '确定').click()
  await says(page, '取消成功')
  await expect(byCodes).toContainText('已取消')
  await tab(page, '已取消').click()
  await scrollUntil(cards(page), 12)
  const numbers = await page.locator('.order-card .number').allTextContents()
  expect(new Set(numbers).size).toBe(12)
})

test('a paid order whose amount is missing says 0, and its “更多” opens nothing', async ({ openPhone }) => {
  const leaveOut = (context: BrowserContext) =>
    context.route(/grouponOrder\/selectByUser/, async (route) => {
      const answer = await (await route.fetch()).text()
      await route.fulfill({ body: answer.replace(/"payAmount":[\d.]+/g, '"payAmount":null') })
    })
  const page = await openPhone({ as: me, address: '/pages/GroupAllOrders/index', prepare: leaveOut })
  const paid = cards(page).filter({ hasText: '已付' }).first()
  await expect(paid.locator('.sums')).toContainText(/已付\S+ ¥0$/)
  await paid.getByText('更多', { exact: true }).click()
  await pause(page)
  await expect(page).toHaveURL(/GroupAllOrders/)
})

test('who has paid by code is led to the proofs, and sees the picture while it is being saved', async ({
  openPhone,
  server,
}) => {
  const order = orderWith(server, '深海徽章', 'unpaid')
  const page = await openPhone({ as: me, address: `/pages/OrderDetails/index?id=${order.id}` })
  await page.setViewportSize({ width: 360, height: 640 })
  await button(page, '继续支付').click()
  await expect(button(page, '已付款，去上传凭证截图')).toBeInViewport({ ratio: 1 })
  // It has closed since.
  await expect(page.getByRole('dialog')).not.toContainText('进行中')
  server.faults.add({ path: 'grouponOrder/getOne', drop: true })
  await button(page, '已付款，去上传凭证截图').click()
  await expect(button(page, '添加图片')).toBeInViewport()

  server.faults.add({ path: 'grouponOrder/uploadPaymentCertificatePic', delay: 1500 })
  const chooser = page.waitForEvent('filechooser')
  await button(page, '添加图片').click()
  await (await chooser).setFiles(['1.png', '2.png'].map((name) => fileOnDisk(name, Buffer.from(name))))
  await expect(button(page, '查看第2张图片')).toBeVisible()
  expect(order.vouchers).toEqual([])
  await expect.poll(() => order.vouchers.length).toBe(2)
  await expect(button(page, '查看第2张图片')).toBeVisible()

  // Nobody has it any more once it is gone.
  const [, second] = order.vouchers
  await button(page, '删除第1张图片').click()
  await button(page, '取消').click()
  await expect(button(page, '查看第2张图片')).toBeVisible()
  await button(page, '删除第1张图片').click()
  await button(page, '确定').click()
  await expect.poll(() => order.vouchers).toEqual([second])

  await button(page, '继续支付').click()
  await expect(page.getByText('已上传付款凭证，请等待团长核对，仍要付款吗？')).toBeVisible()
  // Its leader finds the money meanwhile.
  await call(server, 'grouponOrder/updateOrderStatus', { ids: [order.id], status: groupOrderState.paid }, leader)
  await expect(page.locator('.status-head')).toContainText('已支付')
  await button(page, '确定').click()
  await says(page, '订单已支付')
})

test('a refund that was lost is asked for once', async ({ openPhone, server }) => {
  const { id } = orderWith(server, '签绘色纸', 'toDispatch')
  const page = await openPhone({ as: me, address: `/pages/OrderDetails/index?id=${id}` })
  await button(page, '申请退款').dblclick()
  await says(page, '申请成功，退款将在1~3个工作日内原路返回')
  await expect(button(page, '申请退款')).toHaveCount(0)
  expect(server.requests.of('grouponOrderPay/refundAgain')).toHaveLength(1)

  const parcel = server.db(dispatches).filter(({ payStatus }) => payStatus === dispatchPayment.refundAgain)[0]!
  await page.goto(`/#/pages/MyHoarding/StockpileDetails?id=${parcel.id}`)
  await topButton(page, '申请退款').click()
  await expect(topButton(page, '申请退款')).toHaveCount(0)
  expect(server.requests.of('grouponDeliveryOrder/refundAgain')).toHaveLength(1)
})

test('the second half of a double tap answers no question', async ({ openPhone, server }) => {
  const page = await openPhone({
    as: me,
    address: '/pages/GroupAllOrders/index',
    prepare: (context) => context.clock.install(),
  })
  const cancel = button(page, '取消订单').first()
  await expect(cancel).toBeVisible()
  await page.clock.pauseAt(Date.now() + 2000)
  await cancel.click()
  await button(page, '确定').click({ force: true })
  await expect(page.getByText('取消后无法恢复，是否确认取消')).toBeVisible()
  await page.clock.runFor(500)
  await button(page, '确定').click()
  await expect.poll(() => server.requests.of('grouponOrder/cancel').length).toBe(1)
})

test('from stock to the doorstep: each address has its freight, and the sums add up', async ({ openPhone, server }) => {
  const page = await openPhone({ as: me, address: '/pages/MyHoarding/index' })
  await button(page, '排发').first().click()
  await says(page, '请选择要排发的订单')
  const stands = page.locator('.stock-card', { hasText: '月海立牌拼团' })
  const rows = page.locator('.dispatch-row')
  await stands
    .getByRole('checkbox', { name: /^选择订单/ })
    .first()
    .click()
  // The line is down for a moment: nobody may be told that they have no coupon.
  server.faults.add({ path: 'discountCoupon/select', message: '请稍后再试' })
  await stands.getByRole('button', { name: '排发' }).click()
  await expect(page.locator('.dispatch-sums')).toContainText(/运费：8.1.*囤货费：12/)

  await page.getByRole('button', { name: '更改' }).click()
  await page.getByText('广州市').first().click()
  await expect(page.locator('.dispatch-sums')).toContainText('运费：12.3')
  const takeCoupon = async () => {
    await page.getByRole('button', { name: /^优惠/ }).click()
    await page.getByRole('dialog').getByRole('radio', { name: /^¥5/ }).click()
    await button(page, '确定').click()
  }
  await takeCoupon()
  await expect(page.locator('.dispatch-sums')).toContainText('需付：19.3')

  // Spent on another phone: the next try does without it.
  const coupon = server.db(coupons).filter(({ userId, type }) => userId === user && type === couponKind.freight)[0]!
  coupon.orderId = 1
  const refuse = async (message: string) => {
    // Nobody promises in which words.
    server.faults.add({ path: 'grouponDeliveryOrder/add', message })
    await button(page, '去支付').click()
    await says(page, message)
  }
  await refuse('该券已使用')
  await expect(page.locator('.dispatch-sums')).toContainText('需付：24.3')
  coupon.orderId = undefined
  await takeCoupon()

  // Its leader charges more since the page came.
  const { charges } = templateInForce(server.db, leader)!
  for (const charge of charges) charge.postage += 270
  await refuse('金额有误')
  await expect(page.locator('.dispatch-sums')).toContainText('需付：22')
  await expect(page.locator('.address-picker')).toContainText('广州市')
  await button(page, '去支付').dblclick()
  await button(page, '支付成功').click()
  await says(page, '支付成功')
  const [dispatch, ...others] = server.db(dispatches).filter((row) => row.userId === user && row.freight === 1500)
  expect([others, dispatch]).toMatchObject([[], { discount: 500, storageFee: 1200 }])
  await expect(stands.getByText('浪花立牌')).toHaveCount(0)
  await tab(page, '待发货').click()
  await expect(rows.filter({ hasText: '浪花立牌' }).filter({ hasText: '提醒发货' })).toHaveCount(1)

  const parcel = { ...dispatch!, logisticsNo: 'BG773', logisticsCompany: 'BG' }
  await call(server, 'grouponDeliveryOrder/updateLogisticsInfo', parcel, leader)
  await page.reload()
  await tab(page, '待收货').click()
  await expect(rows).toHaveCount(3)
  await rows.filter({ hasText: '浪花立牌' }).getByRole('button', { name: '确认收货' }).click()
  await expect(page.getByText('【警惕“提前”等提前签收行为，以免钱财损失。】')).toBeVisible()
  await button(page, '确认收货').last().click()
  await expect(rows).toHaveCount(2)
})

test('a parcel is found where it has gone: called off by its member, or shipped before they could', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: me, address: '/pages/MyHoarding/index' })
  const rows = page.locator('.dispatch-row')
  await tab(page, '已取消').click()
  await expect(rows).toHaveCount(2)
  await tab(page, '待发货').click()
  await expect(rows).toHaveCount(3)
  const open = (state: string) => rows.filter({ hasText: state }).getByText('团长阿柚').first().click()

  await open('待支付')
  await button(page, '取消排发').click()
  await button(page, '确定').click()
  await says(page, '取消排发成功')
  await expect(rows).toHaveCount(2)
  await tab(page, '已取消').click()
  await expect(rows).toHaveCount(3)

  await tab(page, '待发货').click()
  await open('提醒发货')
  await expect(button(page, '取消排发')).toBeVisible()
  const parcel = server.db(dispatches).filter((row) => row.userId === user && row.status === dispatchState.toShip)[0]!
  const sent = { ...parcel, logisticsNo: 'BG774', logisticsCompany: 'BG' }
  await call(server, 'grouponDeliveryOrder/updateLogisticsInfo', sent, leader)
  await button(page, '取消排发').click()
  await expect(page.getByText('确定要取消排发吗？', { exact: true })).toBeVisible()
  await button(page, '确定').click()
  await says(page, '已经发货，不能取消排发')
  await expect(topButton(page, '确认收货')).toBeVisible()
  await expect(button(page, '取消排发')).toHaveCount(0)
  await page.goBack()
  await expect(rows).toHaveCount(1)
})

test('who pays a leader’s codes gets to them from a saved parcel, which goes where the page says', async ({
  openPhone,
  server,
}) => {
  const parcel = server.db(dispatches).filter((row) => row.userId === 7 && row.status === dispatchState.toShip)[0]!
  server.db(addresses).filter(({ cityName }) => cityName === '广州市')[0]!.userId = 7
  const page = await openPhone({ as: '13800138006', address: `/pages/MyHoarding/StockpileDetails?id=${parcel.id}` })
  await page.getByRole('button', { name: '更改' }).click()
  await page.getByText('广州市').click()
  await expect(page.locator('.dispatch-sums')).toContainText('运费：12.3')
  expect(parcel).toMatchObject({ freight: 1230, receiveAddressDetail: '体育西路 57 号 9 楼前台' })
  const paid = button(page, '已付款，去上传凭证截图')
  await button(page, '去支付').click()
  await expect(paid).toBeVisible()
  // Nothing has told this phone of it.
  parcel.status = dispatchState.cancelled
  await paid.click()
  await says(page, '排发已取消，如已付款，请联系团长')
  await expect(page.locator('.payment-voucher-upload')).toContainText('如已付款，请联系团长')

  parcel.status = dispatchState.toShip
  await page.reload()
  await expect(button(page, '去支付')).toBeVisible()
  // Nobody pays by a code before it is known whether the parcel still stands.
  server.faults.add({ path: `grouponDeliveryOrder/getForUser/${parcel.id}`, message: '稍后再试', times: 1 })
  await button(page, '去支付').click()
  await says(page, '稍后再试')
  await expect(paid).toHaveCount(0)
  Object.assign(parcel, { status: dispatchState.cancelled, vouchers: [ownCode.payTypeOne!] })
  await button(page, '去支付').click()
  await says(page, '排发已取消，退款请联系团长')
  await expect(paid).toHaveCount(0)
})

test('where several payments are due, the page asks for the one that its button pays, and another changes nothing in that', async ({
  openPhone,
  server,
}) => {
  const order = server
    .db(groupOrders)
    .filter((one) => one.userId === user && one.status === groupOrderState.restDue)[0]!
  const page = await openPhone({ as: me, address: '/pages/GroupAllOrders/index' })
  await tab(page, '待补价').click()
  const card = cards(page).filter({ hasText: order.orderNo })
  await expect(card).toContainText('¥69.99')
  await charge(server, order, 2)
  await card.click()
  await expect(footer(page)).toContainText('需付: ¥69.99')
  await page.goBack()
  await expect(card).toContainText('¥2.00')
  await card.click()
  await button(page, '支付尾款 ¥69.99').click()
  await expect(button(page, '支付成功')).toBeVisible()
  await charge(server, order, 80)
  await button(page, '支付成功').click()
  await says(page, '支付成功')
  await page.goto(`/#/pages/OrderDetails/index?id=${order.id}`)
  await expect(footer(page)).toContainText('需付: ¥5.00')
  await expect(button(page, '支付尾款 ¥5.00')).toBeVisible()
})

test('freight for a parcel that has just been called off comes back, and its payer reads so', async ({
  openPhone,
  server,
  expectedErrors,
}) => {
  expectedErrors.push(/requestPayment:fail cancel/)
  const { id, ownerId } = server.db(dispatches).filter((row) => row.userId === user && !row.status)[0]!
  const page = await openPhone({ as: me, address: `/pages/MyHoarding/StockpileDetails?id=${id}` })
  await button(page, '去支付').click()
  await button(page, '取消支付').click()
  await says(page, '已取消支付')
  await says(page, '支付失败')
  await page.goto(`/#/pages/MyHoarding/StockpileDetails?id=${id}`)
  await button(page, '去支付').click()
  await expect(button(page, '支付成功')).toBeVisible()
  await call(server, `grouponDeliveryOrder/cancel/${id}`, {}, ownerId)
  await button(page, '支付成功').click()
  await says(page, '排发已取消，款项将原路退回')
})

test('the address that was chosen stays, however late the former one arrives', async ({ openPhone, server }) => {
  const unpaid = server.db(dispatches).filter((row) => row.userId === user && !row.status)[0]!
  server.faults.add({ path: 'grouponDeliveryOrder/copyAddress', delay: 2000 })
  const page = await openPhone({ as: me, address: '/pages/MyHoarding/index' })
  const late = page.waitForRequest(/copyAddress/)
  await page.evaluate((id) => void (location.hash = `#/pages/MyHoarding/StockpileDetails?id=${id}`), unpaid.id)
  await page.getByRole('button', { name: '更改' }).click()
  await page.getByText('广州市').first().click()
  await expect(page.locator('.dispatch-sums')).toContainText('运费：12.3')
  await settled(late)
  await expect(page.locator('.address-picker')).toContainText('广州市')
})

test('an order is handed over in a chat: one friend gets it, and nothing private travels', async ({
  openPhone,
  server,
}) => {
  const order = orderWith(server, '月海立牌', 'paid')
  // It was offered before, to somebody who didn't want it.
  await call(server, `grouponOrder/startTransferOrder/${order.id}`, {}, leader)
  const request = {
    type: 'groupon',
    source: 'Backstage',
    orderId: order.id,
    orderDetail: (await call(server, `grouponOrder/getOne/${order.id}`, {}, leader)).data,
  }
  const page = await openPhone({
    as: '13800138003',
    address: `/pages/OrderTransfer/index?data=${encodeURIComponent(JSON.stringify(request))}`,
  })
  await button(page, '确定').click()
  await says(page, '请先选择好友')
  for (const name of ['青柠汽水', '小明明']) await page.getByRole('checkbox', { name }).click()
  await button(page, '确定').click()
  await expect(page.getByText(`确认将【林小满】的订单${order.orderNo}的转单链接分享给好友吗?`)).toBeVisible()
  await button(page, '确定').last().click()
  await says(page, '已发送转单消息')

  const friend = await openPhone({ as: '13800138001', address: `/pages/message/chat?userID=${leader}` })
  await friend.locator('.message-row', { hasText: order.orderNo }).getByText('【转单通知】').click()
  await expect(friend).toHaveURL(/OrderTransferReceipt/)
  await expect(friend.locator('body')).not.toContainText('跑单')
  const receipt = friend.url()
  const accept = async () => {
    await friend.getByRole('button', { name: /^接受转单 ¥/ }).click()
    await button(friend, '确定').click()
    await expect(button(friend, '支付成功')).toBeVisible()
  }
  await accept()
  // What its holder pays now, the friend hasn't paid.
  await charge(server, order, 5)
  const { data: trade } = await call(server, 'grouponOrderPay/pay', dueNodesOf(server.db, order.id)[0], user)
  await payTrade(server, trade.orderNo)
  await button(friend, '支付成功').click()
  await says(friend, '转单已失效，款项将原路退回')
  await expect(friend).toHaveURL(/GroupAllOrders/)
  await friend.goto(receipt)
  await accept()
  await button(friend, '支付成功').click()
  await says(friend, '支付成功')
  expect(server.db(groupOrders).find(order.id)!.userId).toBe(lime)
})

test('an order that is offered says what it costs now, and what with its parcel', async ({ openPhone, server }) => {
  const order = orderWith(server, '月海立牌', 'toDispatch')
  const { data: id } = await call(server, `grouponOrder/startTransferOrder/${order.id}`, {}, leader)
  const page = await openPhone({ as: '13800138001', address: `/pages/OrderTransferReceipt/index?id=${id}` })
  await expect(page.locator('.page-frame').last()).toContainText('另有囤货费¥12.00，排发时支付')
  await expect(button(page, '接受转单 ¥139.60')).toBeVisible()
})

test('what sellers note for themselves stays with them, also when they shop', async ({ openPhone, server }) => {
  const order = orderWith(server, '月海立牌', 'paid')
  const page = await openPhone({ as: me, address: '/pages/MyGroupPage/index' })
  await button(page, '切换管理').click()
  await expect(button(page, '管理拼团').first()).toBeVisible()
  await page.evaluate((id) => void (location.hash = `#/pages/OrderDetails/index?id=${id}&userRole=0`), order.id)
  await expect(page.getByText('优先')).toBeVisible()
  await expect(page.getByText('跑单')).toHaveCount(0)
})

test('figures of the other hat come too late to be shown', async ({ openPhone, server }) => {
  const goOn = server.faults.hold({ path: 'groupon/getUserStatisticData/1' })
  const page = await openPhone({ as: me, address: '/pages/MyGroupPage/index' })
  const figures = page.locator('.center-head dd')
  await expect(figures.first()).toHaveText('4')
  const late = page.waitForRequest(/getUserStatisticData\/1/)
  await button(page, '切换管理').click()
  await button(page, '切换个人').click()
  await expect(page.getByRole('heading', { name: '我的拼团' })).toBeVisible()
  await expect(button(page, '我的囤货')).toBeVisible()
  goOn()
  await settled(late)
  await expect(figures).toHaveText(['4', '1', '1'])
})
