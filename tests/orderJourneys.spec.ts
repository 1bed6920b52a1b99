import type { Page } from '@playwright/test'
import { groupBuyNamed } from '../server/groupBuy/groupBuys'
import { groupOrders } from '../server/groupBuy/orders'
import { storeOrders } from '../server/store/orders'
import { storeNamed } from '../server/store/stores'
import { stallOrders } from '../server/stall/orders'
import { sampleOrderId } from '../server/stall/sampleOrders'
import { groupOrderState, storeOrderState } from '../src/utils/codes'
import { button, me, says, topButton } from './support/steps'
import { expect, test } from './support/test'

// From payment to receipt by the one button of an order's page that most come for, on both phones.

const mainButton = (page: Page) => page.locator('.page-host:not([inert]) .order-bar [data-look="main"]')
async function press(page: Page, name: string) {
  await expect(mainButton(page)).toContainText(name)
  await mainButton(page).click()
}
const footer = (page: Page) => page.locator('.order-bar').last()

test('in a store a raised freight is paid later, without what was paid before', async ({ openPhone, server }) => {
  const { id: storeId } = storeNamed(server.db, '云朵杂货铺')
  const order = server
    .db(storeOrders)
    .filter((one) => one.userId === 1 && one.storeId === storeId && one.status === storeOrderState.unpaid)[0]!
  const buyer = await openPhone({ as: me, address: '/pages/StoreAllOrder/index' })
  const seller = await openPhone({
    as: '13800138012',
    address: `/pages/StoreOrders/index?id=${order.id}&userRole=0`,
  })
  const card = buyer.locator('.order-card', { hasText: order.orderNo })

  await card.click()
  // ¥50.00 and a freight of ¥8.10.
  await expect(footer(buyer)).toContainText('58.10')
  await press(buyer, '继续支付')
  await expect(button(buyer, '支付成功')).toBeVisible()
  await button(seller, '修改运费').click()
  await seller.getByLabel('运费').fill('20')
  await topButton(seller, '确定').click()
  await says(seller, '运费修改成功')
  await button(buyer, '支付成功').click()
  await says(buyer, '支付成功')

  await card.click()
  await expect(footer(buyer)).toContainText('已付 ¥58.10 需付: ¥11.90')
  await press(buyer, '支付尾款')
  await button(buyer, '支付成功').click()
  await expect(card).toContainText('待发货')

  await seller.reload()
  await press(seller, '去发货')
  await seller.getByRole('radio', { name: '无需物流发货' }).click()
  await topButton(seller, '确认').click()
  await says(seller, '发货成功')
  await press(seller, '提醒收货')
  await says(seller, '提醒成功')

  await card.click()
  await press(buyer, '确认收货')
  await button(buyer, '确定').click()
  await says(buyer, '确认收货成功')
  await expect(buyer.getByRole('heading', { name: '已完成' })).toBeVisible()
  await expect(mainButton(buyer)).toHaveCount(0)
})

test('at a stall', async ({ openPhone, server }) => {
  const order = server.db(stallOrders).find(sampleOrderId('林小满的抽屉', 20))!
  const address = `/pages/StallOrderDetail/index?id=${order.id}`
  const buyer = await openPhone({ as: '13800138006', address })
  await press(buyer, '继续支付')
  await button(buyer, '支付成功').click()
  await says(buyer, '支付成功')
  await press(buyer, '核销码')
  await expect(buyer.locator('.qr-code')).toBeVisible()

  const seller = await openPhone({ as: me, address: '/pages/StallCenter/index' })
  await button(seller, '切换管理').click()
  await seller.goto(`/#${address}&userRole=0`)
  await press(seller, '核销')
  await button(seller, '输入内容').click()
  await seller
    .getByPlaceholder('二维码或条形码里的文字')
    .fill(JSON.stringify({ orderType: 'StallOrder', id: order.id, code: order.code }))
  await topButton(seller, '确定').click()
  await topButton(seller, '确定').click()
  await says(seller, '20号核销成功')
  await press(seller, '提醒收货')
  await says(seller, '提醒成功')

  await button(buyer, '关闭').click()
  await press(buyer, '确认收货')
  await button(buyer, '确定').click()
  await says(buyer, '确认成功')
  await expect(buyer.getByRole('heading', { name: '已完成' })).toBeVisible()
})

test('at a group-buy a deposit is followed by the rest, and only then by the parcel', async ({ openPhone, server }) => {
  const { id: grouponId } = groupBuyNamed(server.db, '月海画集预订')
  const mine = (status: number) => server.db(groupOrders).filter((one) => one.userId === 1 && one.status === status)
  const order = mine(groupOrderState.unpaid).find((one) => one.grouponId === grouponId)!
  const buyer = await openPhone({ as: me, address: '/pages/GroupAllOrders/index' })
  const leader = await openPhone({ as: '13800138003', address: '/pages/MyGroupPage/index' })
  await button(leader, '切换管理').click()
  const card = buyer.locator('.order-card', { hasText: order.orderNo })

  await card.click()
  await press(buyer, '继续支付')
  await button(buyer, '支付成功').click()
  await says(buyer, '支付成功')
  await leader.goto(`/#/pages/OrderDetails/index?id=${order.id}&userRole=0`)
  await press(leader, '确认不再加收尾款')
  await button(leader, '确定').click()
  await says(leader, '操作成功')

  await card.click()
  await expect(footer(buyer)).toContainText('需付: ¥69.99')
  await press(buyer, '支付尾款')
  await button(buyer, '支付成功').click()
  await expect(card).toContainText('待排发')
  await card.click()
  // What is said until the parcel has been asked for.
  const hint = buyer.getByText('团员选择排发时填写地址').and(buyer.locator(':not([inert] *)'))
  await expect(hint).toBeVisible()
  await press(buyer, '去排发')
  await expect(buyer).toHaveURL(/MyHoarding/)

  const [parcel] = mine(groupOrderState.shipped)
  const [handedOver] = mine(groupOrderState.received)
  await leader.goto(`/#/pages/OrderDetails/index?id=${parcel!.id}&userRole=0`)
  await press(leader, '提醒收货')
  await says(leader, '提醒成功')
  for (const { id } of [parcel!, handedOver!]) {
    await buyer.goto(`/#/pages/OrderDetails/index?id=${id}`)
    await press(buyer, '确认收货')
    await expect(hint).toHaveCount(0)
    await button(buyer, '确定').click()
    await says(buyer, '确认收货成功')
    await expect(buyer.getByRole('heading', { name: '已完成' })).toBeVisible()
  }
})
