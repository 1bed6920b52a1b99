import type { Page } from '@playwright/test'
import type { RunningServer } from '../server'
import { storeOrders } from '../server/store/orders'
import { call } from '../server/testing'
import { storeOrderState } from '../src/utils/codes'
import { addPicture, button, connected, leapErrors, me, says, scrollUntil, topButton } from './support/steps'
import { expect, test } from './support/test'

const user = 1
const minute = 60_000
const [clouds, bears] = [
  { owner: 13, as: '13800138012' },
  { owner: 25, as: '13800138024' },
]
const cards = (page: Page) => page.locator('.order-card')
const tab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true }).last()
const footer = (page: Page) => page.locator('.page-footer').last()
const payButton = (page: Page) => page.getByRole('button', { name: /^继续支付/ }).last()
const details = (id: number, query = '') => `/pages/StoreOrders/index?id=${id}${query}`

const unpaidOrder = ({ db }: RunningServer, paymentType: number) =>
  db(storeOrders).filter(
    (order) =>
      order.userId === user && order.status === storeOrderState.unpaid && Number(order.paymentType) === paymentType,
  )[0]!

test('an order is paid once, and the list below does not call it unpaid', async ({ openPhone, server }) => {
  const page = await openPhone({ as: me, address: '/pages/StoreAllOrder/index' })
  await tab(page, '待支付').click()
  const order = cards(page).filter({ hasText: '明信片' })
  await order.getByRole('button', { name: '继续支付' }).click()
  await expect(footer(page)).toContainText('58.10')
  await payButton(page).dblclick()
  await button(page, '支付成功').click()
  await says(page, '支付成功')
  await expect(page).toHaveURL(/StoreAllOrder/)
  await expect(order).toHaveCount(0)
  expect(server.requests.of('personalStoreOrder/continuePay')).toHaveLength(1)
})

test('on a slow line the ring turns in the button that was tapped, which stays as wide', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: me, address: details(unpaidOrder(server, 1).id) })
  const cancel = button(page, '取消订单')
  const goOn = server.faults.hold({ path: 'personalStoreOrder/cancel' })
  await expect(cancel).toBeVisible()
  const width = async () => (await cancel.boundingBox())!.width
  const before = await width()
  await cancel.click()
  await button(page, '确定').click()
  await expect(cancel).toHaveAttribute('aria-busy', 'true')
  await expect(payButton(page)).toHaveAttribute('aria-busy', 'false')
  expect(await width()).toBeCloseTo(before, 0)
  await cancel.click()
  await expect(cancel).toHaveAttribute('aria-busy', 'true')
  await payButton(page).click()
  await expect(payButton(page)).toHaveAttribute('aria-busy', 'true')

  const read = server.faults.hold({ path: 'personalStoreOrder/select' })
  goOn()
  await expect(button(page, '删除订单')).toHaveAttribute('aria-busy', 'false')
  read()
  // Nobody pays for what they are cancelling.
  await says(page, '订单已取消')
  expect(server.requests.of('personalStoreOrder/continuePay')).toHaveLength(0)
})

test('who cancels an order while its payment is still being prepared is not asked for the money', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: me, address: details(unpaidOrder(server, 1).id) })
  await page.route(/continuePay/, async (route) => {
    const response = await route.fetch()
    await says(page, '取消成功')
    await route.fulfill({ response })
  })
  await payButton(page).click()
  await expect.poll(() => server.requests.of('personalStoreOrder/continuePay').length).toBe(1)
  await button(page, '取消订单').click()
  await button(page, '确定').click()
  await says(page, '已取消支付')
})

test('another freight is shown before it is paid', async ({ openPhone, server }) => {
  const { id } = unpaidOrder(server, 1)
  const page = await openPhone({ as: me, address: details(id) })
  await expect(footer(page)).toContainText('58.10')
  await call(server, 'personalStoreOrder/updatePostage', { id, postageAmount: 9999 }, clouds.owner)
  await payButton(page).click()
  await says(page, '订单金额已变动，请确认后支付')
  await expect(footer(page)).toContainText('10049.00')
  expect(server.requests.of('personalStoreOrder/continuePay')).toHaveLength(0)
})

test('the address on the page is the one on the parcel, also when the answer was lost', async ({
  openPhone,
  server,
}) => {
  const { id } = unpaidOrder(server, 1)
  const page = await openPhone({ as: me, address: details(id) })
  const sendTo = async (place: RegExp) => {
    await page.getByRole('button', { name: '更改' }).click()
    await page.getByRole('button', { name: place }).click()
  }
  const shown = page.locator('.address-picker')

  server.faults.add({ path: 'personalStoreOrder/changeReceiveAddress', message: '地址不可用', times: 1 })
  await sendTo(/广东/)
  await says(page, '地址不可用')
  await expect(shown).toContainText('上海')
  await expect(footer(page)).toContainText('58.10')

  await sendTo(/广东/)
  await expect(shown).toContainText('广东')
  await expect(footer(page)).toContainText('62.30')

  // On a slow line the second thought comes before the first answer.
  server.faults.add({ path: 'personalStoreOrder/changeReceiveAddress', delay: 2000, times: 1 })
  await sendTo(/漕溪北路/)
  await sendTo(/广东/)
  await expect.poll(() => server.requests.of('personalStoreOrder/changeReceiveAddress').length).toBe(4)
  await expect(shown).toContainText('广东')
})

test('who pays by code sees the codes although the first answer was lost, and reads what the seller has set', async ({
  openPhone,
  server,
}) => {
  server.faults.add({ path: 'personalStore/selectPayTypePic', message: '网络繁忙', times: 1 })
  const order = unpaidOrder(server, 0)
  const { id } = order
  // Its seller has looked at a proof, and nothing had come.
  order.isChecked = true
  const page = await openPhone({ as: me })
  await page.goto(`/#${details(id)}`)
  await says(page, '网络繁忙')
  await payButton(page).click()
  await expect(page.getByRole('button', { name: /^查看第.张收款码/ })).toHaveCount(2)
  await connected(server, user)
  await call(server, 'personalStoreOrder/updatePostage', { id, postageAmount: 99 }, bears.owner)
  await call(server, 'personalStoreOrder/remindPay', { id }, bears.owner)
  await says(page, '金额已变动，请核对')
  await expect(page.getByRole('dialog').filter({ hasText: '收款码' })).toContainText('需付 ¥139.00')
  await button(page, '已付款，去上传凭证截图').click()
  await addPicture(page, '添加图片')
  await expect.poll(() => server.requests.of('personalStoreOrder/uploadPaymentCertificatePic').length).toBe(1)

  const seller = await openPhone({ as: bears.as, address: details(id, '&userRole=0&auths=true') })
  await expect(seller.locator('.payment-voucher-upload img')).toHaveCount(2)
  await button(seller, '修改运费').click()
  await expect(seller.getByText('买家已上传凭证，已收到¥139.00吗？')).toBeVisible()
  await button(seller, '已收到').click()
  await seller.getByLabel('运费').fill('101')
  await topButton(seller, '确定').click()
  const sums = seller.locator('.order-bar').filter({ hasText: '已付 ¥139.00 需付: ¥2.00' })
  await expect(sums).toBeVisible()
  // The rest hasn't come: that takes back nothing else.
  await button(seller, '修改订单状态').click()
  await seller.getByRole('option', { name: '待支付' }).click()
  await expect(seller.getByRole('heading', { name: '待支付' })).toBeVisible()
  await expect(sums).toBeVisible()
  await button(seller, '修改订单状态').click()
  await seller.getByRole('option', { name: '已支付' }).click()
  await says(seller, '修改成功')
  await expect(seller.getByRole('heading', { name: '已支付' })).toBeVisible()
  await button(seller, '修改订单状态').click()
  await seller.getByRole('option', { name: '待支付' }).click()
  await expect(seller.getByText('买家已付过款，确定改为“待支付”吗？')).toBeVisible()
  await button(seller, '取消').last().click()

  await expect(page.getByRole('heading', { name: '已支付' })).toBeVisible()

  // Nobody looks at the proofs of a cancelled order any more.
  const tip = seller.getByText('审核付款凭证无误后，请及时修改订单状态')
  await expect(tip).toBeVisible()
  await button(seller, '取消订单').click()
  await button(seller, '确定').click()
  await says(seller, '取消成功')
  await expect(tip).toHaveCount(0)
})

test('a list does not ask for money that its order, just looked at, has got', async ({ openPhone, server }) => {
  const order = unpaidOrder(server, 0)
  const page = await openPhone({ as: me, address: '/pages/StoreAllOrder/index' })
  const card = cards(page).filter({ hasText: order.orderNo })
  await expect(card).toContainText('待支付')
  const paid = { storeId: order.storeId, ids: [order.id], status: storeOrderState.paid }
  await call(server, 'personalStoreOrder/batchUpdateOrderStatus', paid, bears.owner)
  await card.click()
  await expect(page.getByRole('heading', { name: '已支付' })).toBeVisible()
  await page.goBack()
  await expect(card).toContainText('已支付')
})

test('an order that is deleted leaves the list, however soon one goes back to it', async ({ openPhone, server }) => {
  const page = await openPhone({ as: me, address: '/pages/StoreAllOrder/index' })
  await tab(page, '已关闭').click()
  await cards(page).click()
  server.faults.add({ path: 'personalStoreOrder/delete', delay: 800, times: 1 })
  await footer(page).getByRole('button', { name: '删除订单' }).click()
  await button(page, '确定').click()
  await page.goBack()
  await expect(cards(page)).toHaveCount(1)
  await says(page, '删除成功')
  await expect(cards(page)).toHaveCount(0)
})

test('a cancelled order moves to its tab, where each shows once', async ({ openPhone }) => {
  const page = await openPhone({ as: me, address: '/pages/StoreAllOrder/index' })
  await tab(page, '待支付').click()
  const order = cards(page).filter({ hasText: '明信片' })
  await order.getByRole('button', { name: '取消订单' }).click()
  await button(page, '确定').click()
  await says(page, '取消成功')
  await expect(order).toHaveCount(0)
  await tab(page, '已取消').click()
  await expect(order).toContainText('已取消')
  await scrollUntil(cards(page), 12)
  const numbers = (await cards(page).allTextContents()).map((text) => /订单编号: (\d+)/.exec(text)?.[1])
  expect(new Set(numbers).size).toBe(12)
})

test.describe('half an hour later', () => {
  test.use({ expectedErrors: [leapErrors] })

  test('an order that nobody paid for closes on the page and in the list below', async ({ openPhone, server }) => {
    const page = await openPhone({
      as: me,
      address: '/pages/StoreAllOrder/index',
      prepare: (context) => context.clock.install(),
    })
    const order = cards(page).filter({ hasText: '58.10' }).first()
    await order.click()
    await expect(page.getByText(/剩余 1[78]:/)).toBeVisible()
    server.clock.move(18 * minute)
    await page.clock.fastForward(18 * minute)
    await expect(page.getByRole('heading', { name: '交易关闭' })).toBeVisible()
    await expect(button(page, '删除订单').last()).toBeVisible()
    await page.goBack()
    await expect(order).toContainText('已关闭')
  })
})
