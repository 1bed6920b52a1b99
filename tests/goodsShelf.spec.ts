import { takeStock } from '../server/commerce/stock'
import { groupGoods, groupSpecifications } from '../server/groupBuy/goods'
import type { RunningServer } from '../server'
import { stallGoods, stallSpecifications } from '../server/stall/goods'
import { storeGoods } from '../server/store/goods'
import { addPicture, button, goodsCards, me, pause, says, topButton } from './support/steps'
import { expect, test } from './support/test'

const leader = '13800138003'
const address = '/pages/GroupCommodity/index?groupId=1'
const goodsNamed = (server: RunningServer, name: string) => server.db(groupGoods).filter((row) => row.name === name)[0]!

test('names and prices typed on a slow line arrive as they read, and sales stay sold', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: leader, address })
  const card = page.locator('.goods-card').first()
  const row = goodsNamed(server, '银河徽章')
  server.faults.add({ path: 'grouponGoodsMaster/update', delay: 700, times: 2 })
  await card.getByLabel('商品名').fill('银河徽章（珠光）')
  await card.getByLabel('价格').fill('20')
  await card.getByLabel('库存').focus()
  takeStock(row, 30)
  await expect.poll(() => row).toMatchObject({ name: '银河徽章（珠光）', price: 2000, residue: 10, sold: 30 })
  await expect(card.getByLabel('价格')).toHaveValue('20.00')

  // What failed is marked, and goes along with the next change.
  server.faults.add({ path: 'grouponGoodsMaster/update', code: 400, message: '服务繁忙' })
  await card.getByLabel('价格').fill('21')
  await card.getByLabel('价格').blur()
  await expect(card.getByRole('button', { name: '未保存，点击重试' })).toBeVisible()
  // Ten stand on the card, and two have been sold since: forty more make forty-eight.
  takeStock(row, 2)
  await card.getByLabel('库存').fill('50')
  await card.getByLabel('库存').blur()
  await expect.poll(() => row).toMatchObject({ price: 2100, residue: 48, sold: 32 })
  await says(page, '库存有变动，现为48')
  await expect(card.getByLabel('库存')).toHaveValue('48')
})

test('a goods goes on sale once its seller has named a price, and be it nothing', async ({ openPhone, server }) => {
  const page = await openPhone({ as: leader, address })
  await topButton(page, '去添加商品').click()
  await page.locator('.panel:not([inert]) .categories').getByRole('tab', { name: '立牌' }).click()
  await pause(page)
  await topButton(page, '添加商品').click()
  const card = goodsCards(page).last()
  await expect(card.getByLabel('商品名')).toBeFocused()
  await card.getByLabel('商品名').fill('见面礼')
  await card.getByLabel('库存').fill('5')
  await addPicture(page, '商品图片')
  await expect(card.locator('img')).toBeVisible()
  await card.getByLabel('价格').click()
  await card.getByRole('button', { name: '上架' }).click()
  await says(page, '请填写价格')
  await card.getByLabel('价格').fill('0')
  await card.getByRole('button', { name: '上架' }).click()
  await topButton(page, '确定').click()
  await expect.poll(() => goodsNamed(server, '见面礼')).toMatchObject({ status: 1, price: 0 })

  const buyer = await openPhone({ as: me, address: '/pages/GroupOrderdetails/index?groupId=1' })
  await buyer.getByRole('tab', { name: '立牌' }).click()
  const goods = buyer.locator('.goods > .good-item', { hasText: '见面礼' })
  await goods.getByRole('button', { name: '加购' }).click()
  await buyer.locator('.goods-sheet').getByRole('button', { name: '加购' }).click()
  await button(buyer, '提交购买').click()
  await button(buyer, '确认购买').click()
  await expect.poll(() => goodsNamed(server, '见面礼')).toMatchObject({ residue: 4, sold: 1 })
})

test('a price that is emptied and left is the old one, in every shop', async ({ openPhone, server }) => {
  const id = (goods: typeof groupGoods, name: string) => server.db(goods).filter((row) => row.name === name)[0]!.id
  const specified = (rows: typeof groupSpecifications) => server.db(rows).all()[0]!.goodsId
  const badge = id(stallGoods, '星空徽章')
  const places: [as: string, address: string][] = [
    [leader, address],
    [leader, `/pages/GroupCommodity/EditProduct?grouponId=1&id=${id(groupGoods, '银河徽章')}`],
    [leader, `/pages/GroupCommodity/Specification?masterId=${specified(groupSpecifications)}`],
    [me, `/pages/Products/index?stallId=${server.db(stallGoods).find(badge)!.shopId}`],
    [me, `/pages/Products/EditProduct?id=${badge}`],
    [me, `/pages/Products/Specification?masterId=${specified(stallSpecifications)}`],
    [me, `/pages/StoreProducts/EditProduct?id=${id(storeGoods, '海盐徽章')}`],
  ]
  for (const [as, where] of places) {
    const page = await openPhone({ as, address: where })
    const price = page.getByLabel('价格', { exact: true }).first()
    await expect(price, where).toHaveValue(/./)
    const before = await price.inputValue()
    await price.fill('')
    await price.blur()
    await expect(price, where).toHaveValue(before)
    await page.close()
  }

  // Not every phone leaves the field when a button is tapped.
  const page = await openPhone({ as: me, address: places.at(-1)![1] })
  await page.getByLabel('价格', { exact: true }).fill('')
  await button(page, '保存').dispatchEvent('click')
  await says(page, '保存成功')
  expect(server.requests.filter(({ path }) => path.endsWith('/update'))).toEqual([])
})

test("the price of a stall's specification stays as it was typed", async ({ openPhone, server }) => {
  const { id, goodsId } = server.db(stallSpecifications).all()[0]!
  const page = await openPhone({ as: me, address: `/pages/Products/Specification?masterId=${goodsId}` })
  const price = page.getByLabel('价格', { exact: true }).first()
  for (const [typed, fen] of [
    ['0.5', 50],
    ['0', 0],
  ] as const) {
    await price.fill(typed)
    await price.blur()
    await expect.poll(() => server.db(stallSpecifications).find(id)!.price).toBe(fen)
    await expect(price).toHaveValue(typed)
  }
})

test('a new goods comes into view behind sixty others, most of them not drawn yet', async ({ openPhone, server }) => {
  const { id: _id, ...row } = goodsNamed(server, '银河徽章')
  for (let at = 0; at < 60; at++) server.db(groupGoods).add({ ...row, status: 2, name: `徽章${at}` })
  const page = await openPhone({ as: leader, address })
  await topButton(page, '去添加商品').click()
  await expect(goodsCards(page).first()).toBeVisible()
  await pause(page)
  expect(await goodsCards(page).count()).toBeLessThan(60)
  await topButton(page, '添加商品').click()
  await expect(goodsCards(page).last().getByLabel('商品名')).toBeFocused()
  await expect(goodsCards(page).last()).toBeInViewport({ ratio: 0.9 })
  await page.keyboard.type('新徽章')
  await page.keyboard.press('Tab')
  await expect.poll(() => server.db(groupGoods).filter(({ name }) => name === '新徽章')).toHaveLength(1)
})

test('a bundle leaves and returns as one, and the editor leads back to the same place', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: leader, address })
  const names = () => goodsCards(page).getByLabel('商品名')
  const set = page.locator('.goods-card', { has: page.locator('input[aria-label=商品名]') }).nth(3)
  await expect(set.getByLabel('商品名')).toHaveValue('星座套装')
  const goOn = server.faults.hold({ path: 'grouponGoodsMaster/canAddDown' })
  await set.getByRole('button', { name: '下架' }).click()
  await expect(set.locator('[aria-busy="true"]')).toHaveText('下架')
  goOn()
  await expect(page.getByText('该商品存在捆绑商品,下架后捆绑商品将一并下架')).toBeVisible()
  await button(page, '确定').click()
  await expect.poll(() => goodsNamed(server, '亚克力展架').status).toBe(2)
  await page.getByRole('tab', { name: '待上架' }).click()
  await expect(names()).toHaveCount(2)

  await page.getByRole('tab', { name: '已上架' }).click()
  const badge = page.locator('[data-goods="7"]')
  await badge.scrollIntoViewIfNeeded()
  const height = (await badge.boundingBox())!.y
  await badge.getByRole('button', { name: '编辑' }).click()
  await page.getByLabel('商品名称').fill('徽章（小）')
  await page.getByText('分类', { exact: true }).click()
  await button(page, '确定').last().click()
  await button(page, '保存').click()
  await expect(badge.getByLabel('商品名')).toHaveValue('徽章（小）')
  expect(goodsNamed(server, '徽章（小）')).toMatchObject({ categoryId: goodsNamed(server, '挂件').categoryId })
  expect(Math.abs((await badge.boundingBox())!.y - height)).toBeLessThan(2)
})

test('what the editor and the specifications have saved stands on the shelf, and nothing older', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: leader, address })
  const card = page.locator('[data-goods="3"]')
  server.faults.add({ path: 'grouponGoodsMaster/update', code: 400, message: '名称含有违规词' })
  await card.getByLabel('商品名').fill('违规徽章')
  await card.getByRole('button', { name: '编辑' }).click()
  await page.getByLabel('商品名称').fill('满月徽章')
  await topButton(page, '保存').click()
  await expect(card.getByLabel('商品名')).toHaveValue('满月徽章')
  await card.getByLabel('库存').fill('9')
  await card.getByLabel('库存').blur()
  await expect.poll(() => server.db(groupGoods).find(3)).toMatchObject({ name: '满月徽章', residue: 9 })

  // Left by going back, the last field is saved when the editor has long looked.
  await pause(page)
  await card.getByRole('button', { name: '编辑' }).click()
  await page.getByRole('button', { name: /^规格/ }).click()
  await button(page, '+添加规格').click()
  const specification = page.locator('.specification-item')
  await expect(specification.getByLabel('名称')).toBeFocused()
  server.faults.add({ path: 'grouponGoodsSpec/update', delay: 500 })
  await specification.getByLabel('价格').fill('45')
  await page.goBack()
  await expect(page.locator('.goods-head')).toContainText('45.00 ~ 45.00')
  await page.goBack()
  await expect(card.getByText('45.00 ~ 45.00')).toBeVisible()
})

test('a batch that arrives after its page was left shows on the shelf', async ({ openPhone, server }) => {
  const page = await openPhone({ as: leader, address })
  await button(page, '批量').click()
  await page.getByRole('checkbox', { name: '全选' }).click()
  await button(page, '冻结设置').click()
  await button(page, '确定').click()
  await button(page, '确认').click()
  server.faults.add({ path: 'grouponGoodsMaster/batchUpdate', delay: 600 })
  await topButton(page, '确定').click()
  await page.goBack()
  await expect(page.locator('[data-goods="1"]').getByText('已冻结')).toBeVisible()
})

test('a tab that was tapped stays, also where the phone stutters on the way', async ({ openPhone }) => {
  const page = await openPhone({ as: leader, address })
  await expect(goodsCards(page).first()).toBeVisible()
  await page.evaluate(() => {
    const scrollTo = Element.prototype.scrollTo as (options: ScrollToOptions) => void
    Element.prototype.scrollTo = function (this: HTMLElement, { left = 0, behavior }: ScrollToOptions) {
      if (behavior !== 'smooth') return scrollTo.call(this, { left })
      this.style.scrollSnapType = 'none'
      scrollTo.call(this, { left: left / 5 })
    } as typeof Element.prototype.scrollTo
  })
  await page.getByRole('tab', { name: '待上架' }).click()
  await expect(page.locator('.goods-shelf > .panels > .panel').nth(1)).toBeInViewport({ ratio: 0.9 })
  await expect(page.getByRole('tab', { name: '待上架' })).toHaveAttribute('aria-selected', 'true')
})
