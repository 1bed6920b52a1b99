import type { Page } from '@playwright/test'
import type { RunningServer } from '../server'
import { stallCatalogue } from '../server/stall/catalogue'
import { stallOrders } from '../server/stall/orders'
import { stallNamed } from '../server/stall/stalls'
import { call } from '../server/testing'
import { button, says, topButton } from './support/steps'
import { expect, test } from './support/test'

const lemon = { as: '13800138001', id: 2 }
const deer = { as: '13800138006', id: 7 }

const drawer = ({ db }: RunningServer) => stallNamed(db, '林小满的抽屉')
const badge = (server: RunningServer) =>
  server.db(stallCatalogue.goods).filter(({ name, shopId }) => name === '星空徽章' && shopId === drawer(server).id)[0]!
/** Those of the test itself; the sample ones are older. */
const newOrders = ({ db, clock }: RunningServer) => db(stallOrders).filter(({ time }) => time > clock.now() - 55_000)

const fillCart = (server: RunningServer, userId: number, quantity: number) =>
  call(server, `shoppingCart/add/${drawer(server).id}/1`, [{ goodsId: badge(server).id, quantity }], userId)

async function toTheTill(page: Page) {
  await button(page, '提交购买').click()
  await expect(page).toHaveURL(/StallConfirmOrder/)
}

test('gifts count as pieces, a coupon lowers the sum to the fen, and what was not paid waits', async ({
  openPhone,
  server,
  expectedErrors,
}) => {
  expectedErrors.push(/requestPayment:fail cancel/)
  await fillCart(server, deer.id, 3)
  const page = await openPhone({ as: deer.as, address: `/pages/StallOrderdetails/index?stallId=${drawer(server).id}` })
  await toTheTill(page)
  const footer = page.locator('.page-footer').last()
  await expect(footer).toContainText('共4件商品')
  await expect(footer).toContainText('需付: ¥54')
  await page.getByRole('button', { name: '赠品' }).click()
  await expect(page.getByText('小熊贴纸', { exact: true })).toBeVisible()
  await topButton(page, '确定').click()

  await button(page, '确认购买').dblclick()
  await button(page, '取消支付').click()
  await says(page, '已取消支付')
  await expect(page).toHaveURL(/StallAllOrders/)
  expect(newOrders(server)).toMatchObject([{ status: 0, userId: deer.id }])
  expect(server.requests.of('boothOrder/buy')).toHaveLength(1)
  expect(server.requests.of('boothOrder/handlerPayError')).toHaveLength(1)
  await page.goBack()
  await expect(page.locator('.cart-bar')).toContainText('已选0个')
})

test('the last pieces go to one of two, and the other is told which are missing', async ({ openPhone, server }) => {
  badge(server).residue = 3
  const phones = []
  for (const { as, id } of [lemon, deer]) {
    await fillCart(server, id, 2)
    const page = await openPhone({ as, address: `/pages/StallOrderdetails/index?stallId=${drawer(server).id}` })
    await toTheTill(page)
    phones.push(page)
  }
  const [first, second] = phones as [Page, Page]
  await button(first, '确认购买').click()
  await button(first, '支付成功').click()
  await expect(first).toHaveURL(/StallAllOrders/)
  await button(second, '确认购买').click()
  await expect(second.getByRole('status')).toContainText('星空徽章')
  expect(newOrders(server)).toHaveLength(1)
  expect(badge(server).residue).toBe(1)

  // Somebody gives theirs back: the next try from the same page succeeds.
  badge(server).residue = 2
  await button(second, '确认购买').click()
  await button(second, '支付成功').click()
  await expect(second).toHaveURL(/StallAllOrders/)
  expect(badge(server).residue).toBe(0)
})

test('without an answer nobody buys twice, and whom the seller collects from pays nothing here', async ({
  openPhone,
  server,
  expectedErrors,
}) => {
  expectedErrors.push(/ERR_EMPTY_RESPONSE|Failed to load/)
  drawer(server).paymentType = 0
  const before = badge(server).residue
  await fillCart(server, lemon.id, 1)
  const page = await openPhone({ as: lemon.as, address: `/pages/StallOrderdetails/index?stallId=${drawer(server).id}` })
  await toTheTill(page)
  await expect(page.getByText('支付方式')).toHaveCount(0)
  await expect(page.getByText('优惠')).toHaveCount(0)
  server.faults.add({ path: 'boothOrder/buy', drop: 'answer', times: 9 })
  await button(page, '确认购买').click()
  await expect(page).toHaveURL(/StallAllOrders/)
  expect(newOrders(server)).toMatchObject([{ status: 0, paymentType: 0 }])
  expect(badge(server).residue).toBe(before - 1)
  expect(server.requests.of('boothOrder/buy')[0]!.body).toMatchObject({ payType: null })
})
