/*
 * Takes carts through the till: the freight, the coupon, the payment, and the offer of an order to
 * somebody else. Carts are filled by calls to the server, while choosing an address, confirming
 * and paying are done by tapping on the page. Between those taps the tests change rows, hold
 * answers or move the server's clock, so that the page acts on something outdated. The outcome is
 * read from the page, and in several tests from the order rows too. Amounts are shown in yuan and
 * stored in cents.
 */
import type { Page } from '@playwright/test'
import type { RunningServer } from '../server'
import { coupons } from '../server/commerce/coupons'
import { storeGoods } from '../server/store/goods'
import { storeOrders } from '../server/store/orders'
import { storeNamed, templateOf } from '../server/store/stores'
import { storeTransfers } from '../server/store/transfers'
import { call } from '../server/testing'
import { button, leapErrors, me, says, topButton } from './support/steps'
import { expect, test } from './support/test'

/**
 * The phone number signs the person in, and the id names the same person in direct calls and rows.
 * The two have to match.
 */
const lemon = { as: '13800138001', id: 2 }
const seven = { as: '13800138015', id: 16 }

/**
 * Gives the row itself, so setting its `status` closes or opens the shop for the running server.
 */
const clouds = ({ db }: RunningServer) => storeNamed(db, '云朵杂货铺')
/**
 * Orders of the last 55 seconds by the server's clock, not the machine's. After a leap of that
 * clock an order made before it is no longer found.
 */
const newOrders = ({ db, clock }: RunningServer) => db(storeOrders).filter(({ time }) => time > clock.now() - 55_000)

/** From a cart with one piece of each goods to the page where it is confirmed. */
async function tillWith(page: Page, server: RunningServer, userId: number, ...names: string[]) {
  // The page must already be signed in as `userId`, since the cart is filled for that person by
  // the server. Goods are looked up by name within this shop, so the same name in another shop
  // does no harm.
  const shop = clouds(server)
  const lines = names.map((wanted) => ({
    goodsId: server.db(storeGoods).filter(({ name, shopId }) => name === wanted && shopId === shop.id)[0]!.id,
    quantity: 1,
  }))
  for (const line of lines) await call(server, `shoppingCart/add/${shop.id}/4`, [line], userId)
  await page.goto(`/#/pages/StoreOrderdetails/index?shopId=${shop.id}`)
  await button(page, '提交购买').click()
  await expect(page).toHaveURL(/StoreSettlement/)
}
const address = (page: Page) => page.locator('.address-picker')
const footer = (page: Page) => page.locator('.page-footer').last()
/**
 * Returns after the tap, not after the new freight has come. Callers wait for the sum or the
 * message themselves.
 */
async function sendTo(page: Page, place: string) {
  await page.getByRole('button', { name: '更改' }).click()
  await page.getByText(place).click()
}

test('the freight is that of the address, and a place where nobody delivers is not taken', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: me, address: '/pages/home/index' })
  await tillWith(page, server, 1, '云朵贴纸', '雨滴贴纸')
  await expect(address(page)).toContainText('上海')
  await expect(footer(page)).toContainText('应付: ¥8.40')

  await page.getByRole('button', { name: '更改' }).click()
  await button(page, '编辑').first().click()
  await page.getByPlaceholder('请填写详情地址与门牌号').fill('漕溪北路 90 号')
  await button(page, '保存地址').click()
  await says(page, '更新成功')
  await page.goBack()
  await expect(address(page)).toContainText('漕溪北路 90 号')

  await sendTo(page, '体育西路')
  await expect(footer(page)).toContainText('应付: ¥12.60')
  // On a slow line the second thought comes before the first answer.
  const answer = async () => void (await (await page.waitForResponse(/resetPostageAmount/)).finished())
  const goOn = server.faults.hold({ path: 'personalStoreOrder/resetPostageAmount' })
  // The first request is held, so the next answer to arrive belongs to the second choice, 体育西路.
  // The held one for 漕溪北路 comes after it and must not replace the newer address and sum.
  const second = answer()
  await sendTo(page, '漕溪北路')
  await sendTo(page, '体育西路')
  await second
  const first = answer()
  goOn()
  await first

  await sendTo(page, '北京中路')
  await says(page, '该地区暂不配送')
  // A refused place leaves the address and the sum as they were before the tap.
  await expect(address(page)).toContainText('体育西路')
  await expect(footer(page)).toContainText('应付: ¥12.60')

  await button(page, '确认购买').dblclick()
  await button(page, '支付成功').click()
  await says(page, '支付成功')
  await expect(page).toHaveURL(/StoreAllOrder/)
  // One order despite the double click. Of the 1260 cents paid, 1230 are freight, which leaves 30
  // for the two stickers.
  expect(newOrders(server)).toMatchObject([{ status: 3, postage: 1230, payments: [{ amount: 1260 }] }])
  await page.goBack()
  await expect(page.locator('.cart-bar')).toContainText('已选0个')
})

test('the orders behind the till know of a payment whose news comes late, also when more is due by then', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: me, address: '/pages/home/index' })
  await tillWith(page, server, 1, '云朵贴纸')
  // The page hears at once that the payment went through, while the server learns of it two
  // seconds later. Until then the order reads as unpaid, so the page must keep asking.
  await page.route(/dev\/pay/, async (route) => {
    const news = route.request().postDataJSON()
    await route.fulfill({ json: {} })
    setTimeout(() => call(server, 'dev/pay', news), 2000)
  })
  await button(page, '确认购买').click()
  await expect(button(page, '支付成功')).toBeVisible()
  // The order exists as soon as the payment window is open, before any money has come.
  const [order] = newOrders(server)
  // Nobody promises that an order keeps the number of its draft.
  order!.orderNo = '20260101'
  // The owner raises the freight from 8.10 to 28 while 8.20 is being paid. The order then costs
  // 28.10, and 28.10 − 8.20 leaves the 19.90 expected below.
  await call(server, 'personalStoreOrder/updatePostage', { id: order!.id, postageAmount: 28 }, clouds(server).ownerId)
  // Nor that the newest order is the first of the list.
  await page.route(/personalStoreOrder\/select$/, async (route) => {
    const answer = await (await route.fetch()).json()
    await route.fulfill({ json: { ...answer, data: answer.data.reverse() } })
  })
  await button(page, '支付成功').click()
  await says(page, '支付成功')
  await expect(page).toHaveURL(/StoreAllOrder/)
  await expect(page.locator('.order-card', { hasText: '待付 ¥19.90' })).toBeVisible()
})

test.describe('half an hour later', () => {
  // Applies to this group alone, and is in force before a page opens.
  test.use({ expectedErrors: [leapErrors] })

  test('money for an order that has closed while its buyer paid comes back, and they read so', async ({
    openPhone,
    server,
  }) => {
    const page = await openPhone({ as: me, address: '/pages/home/index' })
    await tillWith(page, server, 1, '云朵贴纸')
    await button(page, '确认购买').click()
    await expect(button(page, '支付成功')).toBeVisible()
    // The payment window is already open when 31 minutes pass, so the buyer began in time and pays
    // for an order that has closed.
    server.clock.move(31 * 60_000)
    await button(page, '支付成功').click()
    await says(page, '订单已关闭，款项将原路退回')
    await expect(page.locator('.order-card').first()).toContainText('已关闭')
  })
})

test('nobody orders without an address, and a closed shop is no dead end', async ({
  openPhone,
  server,
  expectedErrors,
}) => {
  expectedErrors.push(/requestPayment:fail cancel/)
  const page = await openPhone({ as: lemon.as, address: '/pages/home/index' })
  await tillWith(page, server, lemon.id, '云朵贴纸')
  await expect(address(page)).toContainText('请选择收货地址')
  await button(page, '确认购买').click()
  await says(page, '请选择收货地址')
  // The page itself stops here: no request to create an order has been sent.
  expect(server.requests.of('personalStoreOrder/createOrder')).toHaveLength(0)

  const home = { provinceCode: '310000', cityCode: '310000', districtCode: '310000', provinceName: '上海市' }
  const whole = { ...home, person: '青柠', phone: lemon.as, addressDetail: '五原路 1 号', isDefault: 0 }
  // Added while the till is already open, so the picker has to find an address that was not there
  // when the page loaded.
  await call(server, 'receiveAddress/add', { ...whole, cityName: '上海市', districtName: '上海市' }, lemon.id)
  await button(page, '请选择收货地址').click()
  await page.getByText('五原路').click()
  await expect(footer(page)).toContainText('应付: ¥8.20')

  // The refusal must leave the till usable: once the shop is open again, the same button goes
  // through.
  clouds(server).status = 2
  await button(page, '确认购买').click()
  await says(page, '当前店铺暂停营业')
  clouds(server).status = 1
  await button(page, '确认购买').click()
  await button(page, '取消支付').click()
  await expect(page).toHaveURL(/StoreAllOrder/)
  // Giving up the payment keeps the order, still unpaid, and the server is told of it once.
  expect(newOrders(server)).toMatchObject([{ status: 0, userId: lemon.id }])
  expect(server.requests.of('personalStoreOrderPay/payFail')).toHaveLength(1)
})

test('a coupon goes when the sum falls below what it asks for, or when it was spent elsewhere, whatever the server says', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: me, address: '/pages/home/index' })
  // The line is down for a moment: nobody may be told that they have none.
  server.faults.add({ path: 'discountCoupon/select', message: '请稍后再试' })
  await tillWith(page, server, 1, '云朵抱枕')
  await expect(footer(page)).toContainText('应付: ¥53.10')
  await sendTo(page, '体育西路')
  await expect(footer(page)).toContainText('应付: ¥57.30')
  // The coupon takes 10 off and asks for 55, freight included. With 57.30 due it applies and
  // leaves 47.30; at the nearer address 53.10 is too little, so it is dropped.
  const takeCoupon = async () => {
    await page.getByRole('button', { name: /需付/ }).click()
    await page.getByRole('radio', { name: /^¥10.*满55可用/ }).click()
    await topButton(page, '确定').click()
    await expect(footer(page)).toContainText('应付: ¥47.30')
  }
  await takeCoupon()
  await sendTo(page, '漕溪北路')
  await says(page, '未满¥55，已取消使用优惠券')
  await expect(footer(page)).toContainText('应付: ¥53.10')

  await sendTo(page, '体育西路')
  await expect(footer(page)).toContainText('应付: ¥57.30')
  await takeCoupon()
  // Spends the coupon behind the page's back, which goes on showing it as chosen.
  server.db(coupons).filter(({ userId, userType }) => userId === 1 && userType === 3)[0]!.orderId = 1
  // One yuan more on each charge of the shop's template. The final 58.30 is 57.30 plus 1.00, so it
  // shows that the coupon is gone and that the freight was asked for anew.
  for (const charge of templateOf(server.db, clouds(server))!.charges) charge.postage += 100
  // The first time nobody hears which coupons are left; then there are none, which some servers send as nothing.
  server.faults.add({ path: 'discountCoupon/select', message: '系统繁忙' })
  server.faults.add({ path: 'discountCoupon/select', body: { code: 200, success: true, message: '', data: null } })
  // Two wordings of the same refusal. The page must cope with either, so it cannot rely on one
  // exact text.
  for (const message of ['该券已使用', '请勿重复使用该券']) {
    server.faults.add({ path: 'personalStoreOrder/createOrder', message })
    await button(page, '确认购买').click()
    await says(page, message)
  }
  await expect(footer(page)).toContainText('应付: ¥58.30')
})

/**
 * Matches by the beginning, because the amount in the button changes with the order.
 */
const accept = (page: Page) => page.getByRole('button', { name: /^接受转单 ¥/ })

test('an order that is offered goes to whoever pays for it, and to their address', async ({ openPhone, server }) => {
  const offer = server.db(storeTransfers).filter(({ status, userId }) => status === 1 && userId === 1)[0]!
  const receipt = `/pages/StoreOrderTransfer/index?id=${offer.id}`
  const owner = await openPhone({ as: me, address: receipt })
  await expect(button(owner, '取消转单')).toBeVisible()
  // The person who made the offer can withdraw it, but is not shown the way to accept it.
  await expect(accept(owner)).toHaveCount(0)

  const homeless = await openPhone({ as: lemon.as, address: receipt })
  await accept(homeless).click()
  await button(homeless, '确定').click()
  await says(homeless, '请先添加收货地址')

  // Opened before the order changes hands, so this page is out of date when its button is tapped
  // later.
  const former = await openPhone({ as: me, address: `/pages/StoreOrders/index?id=${offer.orderId}` })
  await expect(button(former, '提醒发货')).toBeVisible()
  const page = await openPhone({ as: seven.as, address: receipt })
  const order = server.db(storeOrders).find(offer.orderId)!
  await expect(accept(page)).toBeVisible()
  // 300 cents more after the price has been shown. The first attempt is refused, and the button
  // then has to read the new sum, 61.10.
  order.postage += 300
  await accept(page).click()
  await button(page, '确定').click()
  await says(page, '转单金额已变动，请确认后支付')
  await button(page, '接受转单 ¥61.10').click()
  await button(page, '确定').click()
  await button(page, '支付成功').click()
  await says(page, '支付成功')
  await expect(page).toHaveURL(/StoreAllOrder/)
  // The order has moved to the one who paid, and the address on it is now theirs.
  expect(order).toMatchObject({ userId: seven.id, receiveAddressDetail: '文三路 199 号 6 幢 502' })
  await button(former, '提醒发货').click()
  await expect(former.locator('.page-frame').last()).toContainText('该订单已转给他人')
  await expect(button(former, '提醒发货')).toHaveCount(0)
  // This page still offers to withdraw what has already been taken. It has to say something, and
  // the order must stay with its new owner.
  await button(owner, '取消转单').click()
  await button(owner, '确定').click()
  await expect(owner.getByRole('status')).toBeVisible()
  expect(server.db(storeOrders).find(offer.orderId)!.userId).toBe(seven.id)
})

test('whoever pays for an offer that has just ended reads that the money comes back', async ({ openPhone, server }) => {
  const offer = server.db(storeTransfers).filter(({ status, userId }) => status === 1 && userId === 1)[0]!
  const page = await openPhone({ as: seven.as, address: `/pages/StoreOrderTransfer/index?id=${offer.id}` })
  await accept(page).click()
  await button(page, '确定').click()
  await expect(button(page, '支付成功')).toBeVisible()
  // The shop's owner cancels the order while the payment window is open, which ends the offer too.
  await call(server, 'personalStoreOrder/cancel', { id: offer.orderId }, clouds(server).ownerId)
  await button(page, '支付成功').click()
  await says(page, '转单已失效，款项将原路退回')
})

test('whoever pays for an offer that somebody else has got reads that the money comes back', async ({
  openPhone,
  server,
}) => {
  const offer = server.db(storeTransfers).filter(({ status, userId }) => status === 1 && userId === 1)[0]!
  const page = await openPhone({ as: seven.as, address: `/pages/StoreOrderTransfer/index?id=${offer.id}` })
  await accept(page).click()
  await button(page, '确定').click()
  await expect(button(page, '支付成功')).toBeVisible()
  // Writes straight into the rows what it looks like when another person has got the order, while
  // this buyer's payment window is still open.
  Object.assign(offer, { status: 3, heldBy: undefined })
  server.db(storeOrders).find(offer.orderId)!.userId = lemon.id
  await button(page, '支付成功').click()
  await says(page, '转单已失效，款项将原路退回')
})
