import type { Page } from '@playwright/test'
import type { RunningServer } from '../server'
import { takeStock } from '../server/commerce/stock'
import { storeCategories, storeGoods, storeSpecifications } from '../server/store/goods'
import { storeNamed } from '../server/store/stores'
import { addPicture, button, goodsCards, pause, says, scrollUntil, topButton } from './support/steps'
import { expect, test } from './support/test'

const seller = '13800138000'

const storeId = (server: RunningServer) => storeNamed(server.db, '小满的谷子铺').id
const goodsNamed = (server: RunningServer, name: string) => server.db(storeGoods).filter((row) => row.name === name)[0]!
const shelfOf = (server: RunningServer) => `/pages/StoreProducts/index?shopId=${storeId(server)}`
const editorOf = (server: RunningServer, name: string) =>
  `/pages/StoreProducts/EditProduct?id=${goodsNamed(server, name).id}&shopId=${storeId(server)}`

/** What belongs to the category in view. */
const side = (page: Page) => page.locator('.panel:not([inert])')
const category = (page: Page, name: string) => side(page).getByRole('tab', { name, exact: true }).first()
const names = (page: Page) =>
  goodsCards(page)
    .getByLabel('商品名')
    .evaluateAll((fields) => fields.map((field) => (field as HTMLInputElement).value))

test('looking changes nothing, and what is on the shelf is locked', async ({ openPhone, server }) => {
  const page = await openPhone({ as: seller, address: shelfOf(server) })
  const badge = goodsCards(page).first()
  await expect(badge.getByLabel('商品名')).toBeDisabled()
  await expect(badge.locator('input:enabled')).toHaveCount(0)
  const goods = goodsNamed(server, '海盐徽章')
  takeStock(goods, 4)
  await badge.getByRole('button', { name: '编辑' }).click()
  await page.getByText('多规格').click()
  await expect(page.getByText('添加规格后')).toBeVisible()
  await page.goBack()
  await button(page, '保存').click()
  await says(page, '保存成功')
  await expect(badge).toContainText(`已售 ${goods.sold}`)
  await expect(badge).toContainText('余量 6')
  expect(server.requests.of('personalStoreGoodsMaster/update')).toEqual([])
  expect(server.requests.of('personalStoreGoodsSpec/update')).toEqual([])
})

test('the category stays the same one when others are sorted, and takes the new goods', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: seller, address: shelfOf(server) })
  await page.getByRole('tab', { name: '待上架' }).click()
  await category(page, '立牌').click()
  await expect(goodsCards(page)).toHaveCount(6)
  await side(page).getByRole('button', { name: '编辑分类' }).click()
  const row = page.locator('.categories li', { hasText: '立牌' })
  await expect(row).toBeVisible()
  const [from, to] = [(await row.getByRole('button', { name: '拖动立牌' }).boundingBox())!, (await page.locator('.categories li').first().boundingBox())!] // prettier-ignore
  await page.mouse.move(from.x + 20, from.y + 20)
  await page.mouse.down()
  await expect(row).toHaveClass('dragged')
  await page.mouse.move(from.x + 20, to.y + 10, { steps: 5 })
  // On a slow line another one is renamed before this one has arrived.
  const goOn = server.faults.hold({ path: 'personalStoreGoodsType/updateIndex' })
  await page.mouse.up()
  await page.getByRole('button', { name: '编辑徽章' }).click()
  await page.getByPlaceholder('请输入分类名称').fill('吧唧')
  await button(page, '确定').click()
  goOn()
  await says(page, '分类排序成功')
  await says(page, '分类编辑成功')
  await page.goBack()

  await expect(category(page, '立牌')).toHaveAttribute('aria-selected', 'true')
  await expect(side(page).locator('.categories').getByRole('tab').first()).toHaveText('立牌')
  await pause(page)
  await topButton(page, '添加商品').dblclick()
  await expect(goodsCards(page)).toHaveCount(7)
  const added = server.db(storeGoods).all().at(-1)!
  expect(server.db(storeCategories).find(added.categoryId)!.name).toBe('立牌')

  // It joins a list that has never been opened, once.
  await page.getByRole('tab', { name: '已上架' }).click()
  await category(page, '吧唧').click()
  await scrollUntil(goodsCards(page), 25)
  await goodsCards(page).first().getByRole('button', { name: '下架' }).click()
  await button(page, '确定').click()
  await scrollUntil(goodsCards(page), 24)
  await page.getByRole('tab', { name: '待上架' }).click()
  await category(page, '吧唧').click()
  await expect(goodsCards(page)).toHaveCount(1)
  expect(await names(page)).toEqual(['海鸥徽章'])
  await goodsCards(page).getByRole('button', { name: '上架' }).click()
  await button(page, '确定').click()
  await expect(goodsCards(page)).toHaveCount(0)
  await page.getByRole('tab', { name: '已上架' }).click()
  await scrollUntil(goodsCards(page), 25)
})

test('a limit stands alone, a start does not, and specifications end both', async ({ openPhone, server }) => {
  const page = await openPhone({ as: seller, address: editorOf(server, '海盐徽章') })
  const limits = page.getByRole('button', { name: /^购买限制/ })
  const set = async (start: string, limit: string) => {
    await limits.click()
    await page.getByLabel('起购').fill(start)
    await page.getByLabel('限购').fill(limit)
    await topButton(page, '确定').click()
  }
  await set('5', '')
  await says(page, '起购数量不能大于限购数量')
  await page.getByLabel('起购').fill('')
  await page.getByLabel('限购').fill('5')
  await topButton(page, '确定').click()
  await expect(limits).toContainText('限购5')
  await page.getByText('多规格').click()
  await expect(page).toHaveURL(/EditProduct/)
  await button(page, '保存').dblclick()
  await says(page, '保存成功')
  expect(goodsNamed(server, '海盐徽章')).toMatchObject({ limitQuantity: 5, residue: 10 })
  expect(server.requests.of('personalStoreGoodsMaster/update')).toHaveLength(1)

  await page.goto(`/#${editorOf(server, '海盐徽章')}`)
  await set('0', '0')
  await expect(limits).toContainText('未设置')
  await page.getByText('多规格').click()
  await button(page, '+添加规格').click()
  const variant = page.locator('.specification-item')
  await variant.getByLabel('名称').fill('蓝')
  await variant.getByLabel('库存').fill('008')
  await variant.getByLabel('价格').fill('20')
  await page.goBack()
  await expect(page.getByRole('button', { name: /^多规格/ })).toContainText('已设置')
  await expect(page.locator('.goods-head')).toContainText('20.00')
  await expect.poll(() => server.db(storeSpecifications).all().at(-1)).toMatchObject({ name: '蓝', residue: 8, price: 2000 }) // prettier-ignore
  expect(goodsNamed(server, '海盐徽章').limitQuantity).toBeUndefined()
})

test('a goods from nothing to the shelf, although the first picture is refused', async ({ openPhone, server }) => {
  const page = await openPhone({ as: seller, address: shelfOf(server) })
  await topButton(page, '去添加商品').click()
  await category(page, '空格').click()
  await pause(page)
  await topButton(page, '添加商品').click()
  const card = goodsCards(page)
  await expect(card.getByLabel('商品名')).toBeFocused()
  await card.getByRole('button', { name: '上架' }).click()
  await says(page, '请输入商品名称')
  await card.getByLabel('商品名').fill('新月徽章')
  await card.getByLabel('价格').fill('18.5')
  await card.getByLabel('库存').fill('20')
  await card.getByRole('button', { name: '上架' }).click()
  await says(page, '请上传商品主图')
  server.faults.add({ path: 'file/upload', code: 400, message: '图片无法读取' })
  await addPicture(page, '商品图片')
  await says(page, '图片无法读取')
  await addPicture(page, '商品图片')
  await expect(card.locator('img')).toBeVisible()
  await card.getByRole('button', { name: '上架' }).click()
  await button(page, '确定').click()
  await expect(card).toHaveCount(0)
  expect(goodsNamed(server, '新月徽章')).toMatchObject({ status: 1, price: 1850, residue: 20 })
})
