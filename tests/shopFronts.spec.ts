import { readFileSync } from 'node:fs'
import type { Page } from '@playwright/test'
import type { RunningServer } from '../server'
import { cartLines } from '../server/commerce/cart'
import { groupBuys } from '../server/groupBuy/groupBuys'
import { storeSpecifications } from '../server/store/goods'
import { stores } from '../server/store/stores'
import { stallGoods } from '../server/stall/goods'
import { stallNamed } from '../server/stall/stalls'
import { groupBuyState, stallState, storeState } from '../src/utils/codes'
import { button, leapErrors, listen, me, says, topButton } from './support/steps'
import { expect, test } from './support/test'

const lime = '13800138001'

const stallPage = ({ db }: RunningServer, title = '林小满的抽屉') =>
  `/pages/StallOrderdetails/index?stallId=${stallNamed(db, title).id}`
const storeNamed = ({ db }: RunningServer, name: string) => db(stores).filter((store) => store.name === name)[0]!
const storePage = (server: RunningServer, name = '云朵杂货铺') =>
  `/pages/StoreOrderdetails/index?shopId=${storeNamed(server, name).id}`
const groupBuyPage = '/pages/GroupOrderdetails/index?groupId=1'

const goodsIn = (page: Page, name: string) => page.locator('.goods > .good-item', { hasText: name })
const sheet = (page: Page) => page.locator('.goods-sheet')
const take = (page: Page, name: string) => goodsIn(page, name).getByRole('button', { name: '加购' }).click()
const quantity = (page: Page) => sheet(page).getByRole('textbox', { name: '数量' })
const more = (page: Page) => sheet(page).getByRole('button', { name: '增加' })

async function confirm(page: Page) {
  await sheet(page).getByRole('button', { name: '加购' }).click()
  await expect(sheet(page)).toBeHidden()
}
const bar = (page: Page) => page.locator('.cart-bar').last()
const openChosen = (page: Page) => bar(page).locator('.tool', { hasText: '已选' }).click()
const chosen = (page: Page, name: string) => page.locator('.chosen-goods', { hasText: name })

test('what shows of a stall’s cart is what comes to the till, also when goods sell out meanwhile', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: lime, address: stallPage(server) })
  await take(page, '星空徽章')
  await confirm(page)
  await take(page, '限定色纸')
  await expect(quantity(page)).toHaveValue('2')
  await confirm(page)
  await expect(bar(page)).toContainText('¥48.00')

  await openChosen(page)
  const badge = chosen(page, '星空徽章')
  await badge.getByRole('button', { name: '增加' }).click()
  await badge.getByRole('button', { name: '增加' }).click()
  // The bar stays in reach, above the open sheet.
  await button(page, '提交购买').dblclick()
  await expect(page).toHaveURL(/StallConfirmOrder/)
  await expect(page.getByText('¥84').last()).toBeVisible()
  expect(server.requests.of('boothOrder/confirm')).toHaveLength(1)

  server.db(stallGoods).filter(({ name }) => name === '限定色纸')[0]!.residue = 0
  await page.goBack()
  await expect(chosen(page, '限定色纸')).toContainText('已售罄')
  await button(page, '提交购买').click()
  await expect(page.getByRole('status')).toContainText('限定色纸')
  await expect(page).toHaveURL(/StallOrderdetails/)
  await expect(bar(page)).toContainText('已选5个')
  // Nobody is offered again what the till has just refused.
  await expect(goodsIn(page, '限定色纸').locator('button', { hasText: '加购' })).toBeDisabled()
})

test('a stall’s goods stay in the cart at 0, its frozen ones never get there, and a closed one sells nothing', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: lime, address: stallPage(server) })
  await expect(goodsIn(page, '手帐内页').getByRole('button', { name: '加购' })).toBeDisabled()
  await expect(goodsIn(page, '樱花胶带').getByRole('button', { name: '加购' })).toBeDisabled()
  await take(page, '限定色纸')
  for (let count = 2; count < 5; count++) await more(page).click()
  await confirm(page)
  await take(page, '限定色纸')
  await expect(quantity(page)).toHaveValue('0')
  await sheet(page).getByRole('button', { name: '加购' }).click()
  await says(page, '购买数量不能小于等于0')
  await page.goBack()

  await take(page, '星空徽章')
  await confirm(page)
  await openChosen(page)
  const badge = chosen(page, '星空徽章')
  await badge.getByRole('button', { name: '减少' }).click()
  await says(page, '起购数量不足,已修改为最低起购数量')
  await expect(badge.getByRole('textbox')).toHaveValue('1')

  await button(page, '去购物车').click()
  await expect(page).toHaveURL(/ShoppingCart/)
  stallNamed(server.db, '林小满的抽屉').status = stallState.closed
  await page.goBack()
  await expect(page.getByText('已收摊')).toBeVisible()
  await expect(button(page, '提交购买')).toBeDisabled()
})

test('a store’s cart holds a goods once, between its bounds, and the till waits for the last tap', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: me, address: storePage(server) })
  await take(page, '明信片')
  await expect(quantity(page)).toHaveValue('3')
  server.faults.add({ path: 'shoppingCart/select', delay: 1000 })
  await confirm(page)
  await take(page, '明信片')
  await expect(quantity(page)).toHaveValue('1')
  await more(page).click()
  await expect(more(page)).toBeDisabled()
  await sheet(page).getByRole('button', { name: '减少' }).click()
  await confirm(page)

  await openChosen(page)
  await expect(page.locator('.chosen-goods')).toHaveCount(1)
  await expect(bar(page)).toBeHidden()
  await chosen(page, '明信片').getByRole('button', { name: '减少' }).click()
  await button(page, '去购物车').click()
  await expect(page.locator('.cart-product-item', { hasText: '明信片' }).getByRole('textbox')).toHaveValue('3')
  await page.goBack()

  const goOn = server.faults.hold({ path: 'shoppingCart/update', message: '请稍后再试' })
  await chosen(page, '明信片').getByRole('button', { name: '增加' }).click()
  await page.goBack()
  await button(page, '提交购买').click()
  goOn()
  await says(page, '请稍后再试')
  await openChosen(page)
  await expect(chosen(page, '明信片').getByRole('textbox')).toHaveValue('3')

  server.faults.add({ path: 'shoppingCart/update', delay: 2000 })
  await chosen(page, '明信片').getByRole('button', { name: '增加' }).click()
  await chosen(page, '明信片').getByRole('button', { name: '增加' }).click()
  await page.goBack()
  await button(page, '提交购买').click()
  await expect(page).toHaveURL(/StoreSettlement/)
  await expect(page.getByText(/70\.60/).last()).toBeVisible()
})

test('everything chosen in a shop is put back with one tap, and only the cart of group-buys asks before it deletes', async ({
  openPhone,
  server,
}) => {
  const shops = [
    { tab: '摊位', name: '星空徽章', address: stallPage(server) },
    { tab: '店铺', name: '云朵贴纸', address: storePage(server) },
    { tab: '拼团', name: '流星徽章', address: groupBuyPage },
  ]
  for (const { tab, name, address } of shops) {
    const page = await openPhone({ as: lime, address })
    await take(page, name)
    await confirm(page)
    await openChosen(page)
    await button(page, '清空').click()
    await button(page, '确定').click()
    await says(page, '清空成功')
    await expect(page.getByText('还没有选择商品')).toBeVisible()
    await page.goBack()

    await take(page, name)
    await confirm(page)
    await openChosen(page)
    await button(page, '去购物车').click()
    await page.getByRole('tab', { name: tab }).click()
    await page.getByRole('checkbox', { name: `选择${name}` }).click()
    await topButton(page, '删除').click()
    if (tab === '拼团') {
      await expect(page.getByText('删除后无法恢复，是否确认删除')).toBeVisible()
      await topButton(page, '确定').click()
    }
    await says(page, '删除成功')
  }
})

test('goods that a tap on their category leads to stay in place while pictures come, and a sheet', async ({
  openPhone,
  server,
}) => {
  const picture = '/app/pictures/post-01.webp'
  server.db(groupBuys).find(1)!.detail = `<p>实拍</p><img src="${picture}">`
  const show = server.faults.hold({ path: picture })
  const page = await openPhone({ as: lime, address: groupBuyPage })
  await page.getByRole('tab', { name: '立牌' }).click()
  const first = goodsIn(page, '立牌').first()
  const place = () => first.evaluate((goods) => goods.getBoundingClientRect().top)
  await expect.poll(place).toBeLessThan(200)
  const top = await place()
  show()
  const height = () => page.locator('.rich-text img').evaluate((image) => image.clientHeight)
  await expect.poll(height).toBeGreaterThan(200)
  expect(await place()).toBeCloseTo(top, -1)
  await first.getByRole('button', { name: '加购' }).click()
  await expect(bar(page)).toBeHidden()
  expect(await place()).toBeCloseTo(top, -1)
})

test('whoever waits on the page of a shop sees it open', async ({ openPhone, server, expectedErrors }) => {
  expectedErrors.push(leapErrors)
  const stall = stallNamed(server.db, '林小满的抽屉')
  const store = storeNamed(server, '云朵杂货铺')
  const groupBuy = server.db(groupBuys).find(1)!
  stall.status = stallState.closed
  store.status = storeState.takenDown
  groupBuy.status = groupBuyState.takenDown
  const wait = async (address: string, closed: string) => {
    const page = await openPhone({ as: lime, address, prepare: (context) => context.clock.install() })
    await expect(page.getByText(closed)).toBeVisible()
    return page
  }
  const pages = [
    await wait(stallPage(server), '已收摊'),
    await wait(storePage(server), '当前店铺暂停营业'),
    await wait(groupBuyPage, '已下架'),
  ]
  stall.status = stallState.open
  store.status = storeState.open
  groupBuy.status = groupBuyState.open
  for (const page of pages) await page.clock.fastForward(15_000)
  await expect(button(pages[0]!, '提交购买')).toBeEnabled()
  await expect(button(pages[1]!, '提交购买')).toBeVisible()
  await expect(pages[2]!.getByText('进行中')).toBeVisible()
})

test('goods that were added a moment ago are ordered too, however slow the line', async ({ openPhone, server }) => {
  server.faults.add({ path: 'shoppingCart/select', message: '请稍后再试' })
  const page = await openPhone({ as: lime, address: storePage(server) })
  await openChosen(page)
  await button(page, '重新加载').click()
  await expect(page.getByText('还没有选择商品')).toBeVisible()
  await page.goBack()

  await take(page, '云朵贴纸')
  server.faults.add({ path: 'shoppingCart/select', delay: 1500 })
  await confirm(page)
  await button(page, '提交购买').click()
  await expect(page).toHaveURL(/StoreSettlement/)
})

test('pieces that are added while a quantity is on its way are added to it, wherever it was changed', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: lime, address: storePage(server) })
  const addOne = async () => {
    await take(page, '云朵贴纸')
    await confirm(page)
  }
  await addOne()
  await expect(bar(page)).toContainText('已选1个')
  server.faults.add({ path: 'shoppingCart/update', delay: 2000, times: 2 })
  await openChosen(page)
  await chosen(page, '云朵贴纸').getByRole('button', { name: '增加' }).click()
  await page.goBack()
  await addOne()
  await expect(bar(page)).toContainText('已选3个')

  await openChosen(page)
  await button(page, '去购物车').click()
  await page.locator('.cart-product-item', { hasText: '云朵贴纸' }).getByRole('button', { name: '增加' }).click()
  await page.goBack()
  await page.goBack()
  await addOne()
  await button(page, '提交购买').click()
  await expect(page).toHaveURL(/StoreSettlement/)
  expect(server.db(cartLines).filter(({ userId }) => userId === 2)).toMatchObject([{ quantity: 5 }])
})

test('a kind that has just been deleted is chosen anew, and never the goods itself in its place', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: lime, address: storePage(server) })
  const add = sheet(page).getByRole('button', { name: '加购' })
  const kinds = page.getByRole('radio')
  const remove = (name: string) => {
    const rows = server.db(storeSpecifications)
    rows.remove(rows.filter((row) => row.name === name)[0]!.id)
  }
  await take(page, '盲袋')
  await more(page).click()
  remove('晴')
  await add.click()
  await says(page, '所选规格已下架，请重新选择')
  await expect(kinds).toHaveCount(2)
  await expect(add).toBeDisabled()
  await expect(quantity(page)).toHaveValue('2')
  await page.getByRole('radio', { name: '雨' }).click()
  remove('雨')
  remove('雪')
  await add.click()
  await says(page, '所选规格已下架，请重新选择')
  await expect(kinds).toHaveCount(0)
  expect(server.db(cartLines).filter(({ userId }) => userId === 2)).toEqual([])
})

test('nobody takes a frozen kind, nor more than a lone limit allows, nor what a group-buy sold that is over', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: lime, address: storePage(server) })
  await expect(goodsIn(page, '雷雨徽章').getByRole('button', { name: '加购' })).toBeDisabled()
  await take(page, '盲袋')
  await page.getByRole('radio', { name: /雪/ }).click()
  await says(page, '该规格已冻结，无法选择')
  await confirm(page)
  await expect(bar(page)).toContainText('¥15.00')

  await page.goto(`/#${storePage(server, '小满的谷子铺')}`)
  await goodsIn(page, '限定立牌').getByRole('button', { name: '加购' }).click()
  await sheet(page).last().getByRole('button', { name: '增加' }).click()
  await expect(sheet(page).last().getByRole('button', { name: '增加' })).toBeDisabled()
  await expect(sheet(page).last()).toContainText('限购2')

  const groupBuy = server.db(groupBuys).find(1)!
  groupBuy.status = groupBuyState.closed
  await page.goto(`/#${groupBuyPage}`)
  await take(page, '流星徽章')
  await says(page, `「${groupBuy.title}」已截团，不能下单`)
})

test('a shop’s categories are asked for beside the shop itself, and come back with it, as does the cart', async ({
  openPhone,
  server,
}) => {
  for (const path of ['personalStore/select', 'personalStoreGoodsType/selectForStore', 'shoppingCart/select'])
    server.faults.add({ path, message: '忙不过来了' })
  const page = await openPhone({ as: me, address: storePage(server, '晴天文具铺') })
  await expect(button(page, '重新加载')).toBeVisible()
  const goOn = server.faults.hold({ path: 'personalStore/select' })
  await button(page, '重新加载').click()
  await expect.poll(() => server.requests.of('personalStoreGoodsType/selectForStore')).toHaveLength(2)
  goOn()
  await expect(page.locator('.good-item').first()).toBeVisible()
  await expect(bar(page)).toContainText('已选2个')
})

test('a store that is taken down while somebody looks on keeps their cart', async ({ openPhone, server }) => {
  const page = await openPhone({ as: lime, address: storePage(server) })
  await take(page, '云朵贴纸')
  await confirm(page)
  const store = storeNamed(server, '云朵杂货铺')
  store.status = 2
  await button(page, '提交购买').click()
  await says(page, '当前店铺暂停营业')
  await expect(button(page, '提交购买')).toBeEnabled()
  expect(server.db(cartLines).filter(({ userId, shopId }) => userId === 2 && shopId === store.id)).toHaveLength(1)
  await page.reload()
  await expect(page.getByText('当前店铺暂停营业')).toBeVisible()
  await expect(page.locator('.cart-bar')).toHaveCount(0)
  await topButton(page, '返回').click()
  await expect(page).toHaveURL(/pages\/group\/index/)
})

async function savedPoster(page: Page) {
  const download = page.waitForEvent('download')
  await button(page, '下载图片').click()
  const path = await (await download).path()
  await says(page, '保存成功')
  return readFileSync(path)
}

test('the poster of a store carries both codes, also when it is saved at once', async ({ openPhone, server }) => {
  const page = await openPhone({ as: me, address: storePage(server) })
  server.faults.add({ path: 'wxMiniProgram/generateUrlLink', delay: 2000 })
  await button(page, '分享').dblclick()
  await expect(page.locator('.poster')).toContainText('云朵杂货铺')
  const atOnce = await savedPoster(page)
  await expect(page.locator('.poster .qr-code')).toHaveCount(2)
  expect(atOnce.equals(await savedPoster(page))).toBe(true)
  expect(server.requests.of('wxMiniProgram/generateUrlLink')).toMatchObject([
    { body: { path: '/pages/StoreOrderdetails/index', query: `shopId=${storeNamed(server, '云朵杂货铺').id}` } },
  ])

  // Who goes back before it is there is left in peace.
  await page.reload()
  const goOn = server.faults.hold({ path: 'wxMiniProgram/generateUrlLink' })
  await button(page, '分享').click()
  const said = await listen(page)
  await button(page, '下载图片').click()
  await expect(page.getByText('保存中')).toBeVisible()
  await page.goBack()
  await expect(page.getByText('保存中')).toBeHidden()
  expect(await said()).toEqual([])
  goOn()

  await page.reload()
  server.faults.add({ path: 'wxMiniProgram/generateUrlLink', message: '请稍后再试' })
  await button(page, '分享').click()
  await says(page, '请稍后再试')
  expect(atOnce.equals(await savedPoster(page))).toBe(false)
  await page.goBack()
  await button(page, '分享').click()
  expect(atOnce.equals(await savedPoster(page))).toBe(true)
})
