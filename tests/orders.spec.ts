import type { Page } from '@playwright/test'
import type { RunningServer } from '../server'
import { groupGoods } from '../server/groupBuy/catalogue'
import { dispatches } from '../server/groupBuy/dispatches'
import { groupOrders, transfers, type GroupOrderRow } from '../server/groupBuy/orders'
import { call } from '../server/testing'
import { groupOrderState } from '../src/utils/codes'
import { button, connected, me, says, topButton } from './support/steps'
import { expect, test } from './support/test'

const leader = 4
const myOrders = (server: RunningServer, wanted: (order: GroupOrderRow) => boolean) =>
  server.db(groupOrders).filter((order) => order.userId === 1 && wanted(order))
const cards = (page: Page) => page.locator('.order-card')
const tab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true }).last()

test('an order is paid once, less the coupon, and no way back shows it as unpaid', async ({ openPhone, server }) => {
  const page = await openPhone({ as: me, address: '/pages/MyGroupPage/index' })
  await button(page, '全部订单').click()
  await tab(page, '待支付').click()
  await cards(page).filter({ hasText: '浪花立牌' }).click()
  await expect(page.getByText(/剩余.*1[78]:/)).toBeVisible()
  await page.getByText('优惠', { exact: false }).last().click()
  await page.getByRole('dialog').getByText('¥5').first().click()
  await button(page, '确定').click()
  await expect(page.locator('.page-footer').last()).toContainText('54.80')

  await topButton(page, '继续支付').dblclick()
  await button(page, '支付成功').click()
  await says(page, '支付成功')
  await expect(page).toHaveURL(/GroupAllOrders/)
  await expect(cards(page).filter({ hasText: '浪花立牌*2' })).toHaveCount(0)
  expect(server.requests.of('grouponOrderPay/pay')).toHaveLength(1)
})
