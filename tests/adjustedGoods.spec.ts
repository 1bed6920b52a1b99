import type { Page } from '@playwright/test'
import type { RunningServer } from '../server'
import { takeStock } from '../server/commerce/stock'
import { groupCategories, groupGoods } from '../server/groupBuy/goods'
import { groupBuyNamed } from '../server/groupBuy/groupBuys'
import { button, goodsCards, me, says, topButton } from './support/steps'
import { expect, test } from './support/test'

/** 蓝莓松饼, with the boxes of her "整箱闪卡分盒". */
const leader = '13800138009'
const boxes = (server: RunningServer) => groupBuyNamed(server.db, '整箱闪卡分盒').id
const address = (server: RunningServer) => `/pages/gPriceAdjustedGoods/index?groupId=${boxes(server)}`
const goods = (server: RunningServer, name: string) =>
  server.db(groupGoods).filter((row) => row.name === name && row.shopId === boxes(server))[0]!
const card = (page: Page, { id }: { id: number }) => page.locator(`[data-goods="${id}"]`)

/** Turns to what waits to go on sale; a tap while the side still moves would hold it up. */
async function turnToWaiting(page: Page, row: { id: number }) {
  await page.getByRole('tab', { name: '待上架' }).click()
  await expect(card(page, row)).toBeInViewport({ ratio: 1 })
}
const adjustment = (page: Page, row: { id: number }) => card(page, row).getByLabel('调价', { exact: true })

test('a quick thumb on a slow line ends at the price that buyers pay', async ({ openPhone, server }) => {
  const page = await openPhone({ as: leader, address: address(server) })
  const stand = goods(server, '立牌')
  const plus = card(page, stand).getByRole('button', { name: '增加调价' })
  const saves = () => server.requests.of('grouponGoodsMaster/update').length

  const [first, second] = [1, 2].map(() => server.faults.hold({ path: 'grouponGoodsMaster/update' }))
  await plus.click()
  await expect.poll(saves).toBe(1)
  await plus.click()
  await plus.click()
  takeStock(stand, 2)
  first!()
  await expect.poll(() => stand.price).toBe(10600)
  await expect(adjustment(page, stand)).toHaveValue('+8')
  second!()
  await expect.poll(() => stand).toMatchObject({ price: 10800, residue: 1 })
  expect(saves()).toBe(2)

  // A price that didn't arrive is marked, and goes along with the next tap.
  server.faults.add({ path: 'grouponGoodsMaster/update', message: '服务繁忙' })
  await plus.click()
  await expect(card(page, stand).getByRole('button', { name: '未保存，点击重试' })).toBeVisible()
  await plus.click()
  await expect.poll(() => stand.price).toBe(11000)

  const buyer = await openPhone({ as: me, address: `/pages/GroupOrderdetails/index?groupId=${boxes(server)}` })
  await expect(buyer.locator('.good-item', { hasText: '立牌' }).first()).toContainText('110')
})

test('an adjustment is typed with its sign, and no goods costs less than nothing', async ({ openPhone, server }) => {
  const page = await openPhone({ as: leader, address: address(server) })
  const badge = goods(server, '徽章')
  const field = adjustment(page, badge)
  const before = server.requests.of('grouponGoodsMaster/update').length
  await expect(field).toHaveValue('-12')
  await field.click()
  await field.pressSequentially('-3.578')
  await expect(field).toHaveValue('-3.57')
  await expect.poll(() => badge.price).toBe(9643)
  expect(server.requests.of('grouponGoodsMaster/update')).toHaveLength(before + 1)

  await field.fill('-120')
  await says(page, '调价不能低于均价')
  await expect(field).toHaveValue('-100')
  // Who empties the field to type another number, and is called away, has set none.
  for (const nothing of ['-', '']) {
    await field.fill(nothing)
    await field.blur()
    await expect(field).toHaveValue('-12')
  }
  // Not every phone leaves the field when a button is tapped.
  for (const typed of ['-1', '']) await field.fill(typed)
  await card(page, badge).getByRole('button', { name: '减少调价' }).dispatchEvent('click')
  await expect(field).toHaveValue('-13')
  await card(page, badge).getByRole('button', { name: '增加调价' }).click()
  await expect.poll(() => badge.price).toBe(8800)

  // Another phone has raised the average since: what is added counts from there.
  server.db(groupCategories).find(badge.categoryId)!.averagePrice = 20000
  badge.price = 18800
  await card(page, badge).getByRole('button', { name: '增加调价' }).click()
  await expect.poll(() => badge.price).toBe(18900)
  await expect(card(page, badge)).toContainText('单价189')
})

test('a goods taken off sale joins a side that was never opened, and a new average moves both', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: leader, address: address(server) })
  const [badge, paper] = [goods(server, '徽章'), goods(server, '色纸')]
  await card(page, badge).getByRole('button', { name: '下架' }).click()
  await button(page, '确定').click()
  await says(page, '下架成功')
  await turnToWaiting(page, paper)
  const cards = goodsCards(page)
  await expect(cards.getByLabel('商品名')).toHaveCount(2)

  await button(page, '修改本盒').last().click()
  const average = page.locator('.split-box-editor').getByPlaceholder('0')
  await average.fill('79')
  await button(page, '保存').click()
  await says(page, '均价无法低于调价')
  await average.fill('')
  await button(page, '保存').click()
  await says(page, '请输入本盒均价')

  // What a broken line has left at its old price follows with the next save.
  await average.fill('110')
  server.faults.add({ path: 'grouponGoodsMaster/update', message: '服务繁忙', times: 2 })
  await button(page, '保存').click()
  await says(page, '服务繁忙')
  await button(page, '取消').click()
  await says(page, '部分商品价格可能还未更新，请再次保存')
  await button(page, '修改本盒').last().click()
  await average.fill('120')
  await button(page, '保存').click()
  await says(page, '修改成功')
  await expect(card(page, paper)).toContainText('单价40')
  await expect(card(page, badge)).toContainText('单价108')
  expect([badge, paper, goods(server, '立牌')].map(({ price }) => price)).toEqual([10800, 4000, 12500])
})

test('the editor saves what was changed over what was sold, and the shelf shows it though it may not go on sale', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: leader, address: address(server) })
  const paper = goods(server, '色纸')
  await turnToWaiting(page, paper)
  const edit = () => card(page, paper).getByRole('button', { name: '编辑' }).click()
  await edit()
  // Whoever only looks at its weight has nothing to lose.
  await page.getByRole('button', { name: /^克重/ }).click()
  await button(page, '确定').click()
  await page.goBack()
  await edit()
  await page.getByLabel('商品名称').fill(' 色纸 烫金 ')
  await topButton(page, '减少调价').click()
  await page.getByRole('button', { name: /^克重/ }).click()
  await page.getByLabel('克重', { exact: true }).fill('2000.55')
  await button(page, '确定').click()
  takeStock(paper, 4)

  server.faults.add({ path: 'grouponGoodsMaster/addUp', message: '服务繁忙' })
  await topButton(page, '立即上架').click()
  await says(page, '服务繁忙')
  expect(paper).toMatchObject({ name: '色纸 烫金', price: 1900, residue: 6, weight: 20005, status: 2 })
  await page.goBack()
  await expect(card(page, paper).getByLabel('商品名')).toHaveValue('色纸 烫金')
  await expect(adjustment(page, paper)).toHaveValue('-81')
})
