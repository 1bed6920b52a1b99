import { groupGoods, groupSpecifications } from '../server/groupBuy/goods'
import { takeStock } from '../server/commerce/stock'
import type { RunningServer } from '../server'
import { button, says, topButton } from './support/steps'
import { expect, test } from './support/test'

/** 团长阿柚, with the goods of her "星海第三弹徽章拼团". */
const leader = '13800138003'
const pages = '/pages/GroupCommodity'

const goods = (server: RunningServer, name: string) =>
  server
    .db(groupGoods)
    .all()
    .find((row) => row.name === name)!

test('a goods keeps what was sold and where it stood, and moves when it is told to', async ({ openPhone, server }) => {
  const page = await openPhone({ as: leader, address: `${pages}/index?groupId=1` })
  const card = page.locator('[data-goods]', { hasText: '商品8' }).first()
  await card.getByRole('button', { name: '编辑' }).click()
  const name = page.getByRole('textbox', { name: '商品名称' }).last()
  await name.fill('彗星徽章 闪粉')

  await page.getByRole('button', { name: /^分类/ }).click()
  await topButton(page, '确定').click()
  takeStock(goods(server, '彗星徽章'), 7)
  server.faults.add({ path: 'grouponGoodsMaster/update', delay: 600 })
  await topButton(page, '保存').dblclick()
  await says(page, '保存成功')
  expect(server.requests.of('grouponGoodsMaster/update')).toHaveLength(1)
  expect(goods(server, '彗星徽章 闪粉')).toMatchObject({ categoryId: 1, residue: 13, sold: 7 })

  // One page back, on the same card.
  await expect(page).toHaveURL(/GroupCommodity\/index/)
  await expect(card.getByLabel('商品名')).toHaveValue('彗星徽章 闪粉')
  await expect(card).toBeInViewport()

  await card.getByRole('button', { name: '编辑' }).click()
  await page.getByRole('button', { name: /^分类/ }).click()
  await page.getByRole('radio', { name: '立牌' }).click()
  await topButton(page, '确定').click()
  await topButton(page, '保存').click()
  await expect.poll(() => goods(server, '彗星徽章 闪粉').categoryId).toBe(2)
})

test('a stock whose answer got lost is not sent again over what was sold since', async ({
  openPhone,
  server,
  expectedErrors,
}) => {
  expectedErrors.push(/ERR_EMPTY_RESPONSE/)
  const page = await openPhone({ as: leader, address: `${pages}/EditProduct?id=7&grouponId=1` })
  await page.getByLabel('库存').fill('50')
  server.faults.add({ path: 'grouponGoodsMaster/update', drop: 'answer', times: Infinity })
  await button(page, '保存').click()
  await says(page, '网络中断')
  takeStock(goods(server, '徽章'), 6)
  server.faults.clear()
  await button(page, '保存').click()
  await says(page, '保存成功')
  expect(goods(server, '徽章')).toMatchObject({ residue: 44, sold: 6 })
})

test('the editor shows no form without its goods, and says what is missing', async ({ openPhone, server }) => {
  server.faults.add({ path: 'grouponGoodsMaster/getOne', message: '网络繁忙' })
  const page = await openPhone({ as: leader, address: `${pages}/EditProduct?id=18&grouponId=1` })
  await expect(button(page, '保存')).toBeHidden()
  await button(page, '重新加载').click()

  await page.getByLabel('起购').fill('5')
  await button(page, '保存').click()
  await says(page, '起购限购必须同时存在')
  await page.getByLabel('限购').fill('3')
  await page.getByLabel('限购').blur()
  await says(page, '限购数量不能小于起购数量')
  await expect(page.getByLabel('限购')).toHaveValue('5')

  // Saved, although it may not go on sale: the page stays, and the list that opened it knows.
  server.faults.add({ path: 'grouponGoodsMaster/addUp', message: '违规商品不能上架' })
  await button(page, '立即上架').click()
  await says(page, '违规商品不能上架')
  await expect(button(page, '立即上架')).toBeVisible()
  expect(server.db(groupGoods).find(18)).toMatchObject({ initialQuantity: 5, limitQuantity: 5 })
})

test('two goods are sold together until they are released', async ({ openPhone, server }) => {
  const page = await openPhone({ as: leader, address: `${pages}/EditProduct?id=7&grouponId=1` })
  // Chosen, but not saved: its bundle is still one of the old category.
  await page.getByRole('button', { name: /^分类/ }).click()
  await page.getByRole('radio', { name: '立牌' }).click()
  await topButton(page, '确定').click()
  await page.getByRole('button', { name: /^捆物关联/ }).click()
  await button(page, '确定').click()
  await says(page, '请选择要关联的商品')
  await button(page, '选择商品').click()
  await page.getByRole('checkbox', { name: /挂件/ }).click()
  await topButton(page, '确定').click()
  server.faults.add({ path: 'grouponGoodsBundling/add', drop: 'answer' })
  await button(page, '确定').first().click()
  await says(page, '绑定成功')
  expect(goods(server, '挂件').boundTo).toBe(7)

  await page.getByRole('button', { name: /^捆物关联/ }).click()
  await button(page, '解绑').click()
  await says(page, '解绑成功')
  expect(goods(server, '挂件').boundTo).toBeUndefined()
})

test('nothing goes off sale with a goods that waits before its leader has agreed', async ({ openPhone, server }) => {
  const main = goods(server, '双子立牌')
  const page = await openPhone({ as: leader, address: `${pages}/EditProduct?id=${main.id}&grouponId=1` })
  await page.getByRole('button', { name: /^捆物关联/ }).click()
  await button(page, '选择商品').click()
  await page.getByRole('checkbox', { name: /银河立牌/ }).click()
  await topButton(page, '确定').click()
  const bind = async (answer: string) => {
    await button(page, '确定').first().click()
    await expect(page.getByText('本商品还未上架，关联后所选商品会一起下架，确定关联吗？')).toBeVisible()
    await topButton(page, answer).click()
  }
  await bind('取消')
  expect(goods(server, '银河立牌').status).toBe(1)
  await bind('确定')
  await says(page, '绑定成功')
  expect(goods(server, '银河立牌')).toMatchObject({ status: 2, boundTo: main.id })
})

test('what is sold only with another goods arrives by itself', async ({ openPhone, server }) => {
  const page = await openPhone({ as: leader, address: `${pages}/ArrivalStatus?grouponId=1` })
  const row = page.getByRole('checkbox', { name: /亚克力展架/ })
  await row.click()
  await page.getByRole('tab', { name: '默认分类' }).click()
  await button(page, '修改到货状态').click()
  await page.getByRole('radio', { name: '已到货' }).click()
  await topButton(page, '确定').click()
  await says(page, '修改成功')
  await expect(row).toContainText('已到货')
  expect([goods(server, '星座套装'), goods(server, '亚克力展架')]).toMatchObject([
    { goodsStatus: 0 },
    { goodsStatus: 3 },
  ])
})

test('many goods change at once, or none', async ({ openPhone, server }) => {
  const page = await openPhone({ as: leader, address: `${pages}/BatchPage?grouponId=1&status=1&typeId=2` })
  const change = async (how: '加' | '减', value: string) => {
    await page.getByRole('button', { name: /价格/ }).first().click()
    await page.getByRole('radio', { name: how, exact: true }).click()
    await page.getByRole('textbox', { name: `在原来的价格上${how}` }).fill(value)
    await button(page, '确定').click()
  }
  const prices = () => ['银河立牌', '流星立牌', '月相立牌'].map((name) => goods(server, name).price)

  await button(page, '全选')
    .or(page.getByRole('checkbox', { name: '全选' }))
    .click()
  await change('减', '20')
  await button(page, '确认').click()
  await topButton(page, '确定').click()
  await says(page, '「银河立牌」的价格不能低于0')
  expect(prices()).toEqual([1810, 2500, 3900])

  await change('加', '0.2')
  await button(page, '确认').click()
  await button(page, '再想想').click()
  await button(page, '确认').click()
  await topButton(page, '确定').click()
  await says(page, '修改成功')
  expect(prices()).toEqual([1830, 2520, 3920])
  expect(server.requests.of('grouponGoodsMaster/batchUpdate')).toHaveLength(2)
})

test('specifications are saved as they are typed, and changed many at once', async ({ openPhone, server }) => {
  const page = await openPhone({ as: leader, address: `${pages}/EditProduct?id=6&grouponId=1` })
  await page.getByRole('button', { name: /^规格/ }).click()
  const item = (index: number) => page.locator('.specification-item').nth(index)
  const stored = () =>
    server
      .db(groupSpecifications)
      .filter(({ goodsId }) => goodsId === 6)
      .sort((a, b) => a.place - b.place)

  await expect(item(0).locator('label small')).toHaveText(['名称', '克重', '价格', '库存'])
  // Typed faster than the line is, while pieces are sold.
  server.faults.add({ path: 'grouponGoodsSpec/update', delay: 700 })
  await item(0).getByLabel('名称').fill('红 闪粉')
  await item(0).getByLabel('价格').fill('16')
  takeStock(stored()[0]!, 2)
  await item(0).getByLabel('克重').fill('12.55')
  await item(0).getByLabel('克重').blur()
  await expect.poll(() => stored()[0]).toMatchObject({ name: '红 闪粉', price: 1600, weight: 125, residue: 3 })

  await button(page, '+添加规格').click()
  await says(page, '添加成功')
  await expect(item(3).getByLabel('名称')).toBeFocused()
  const unpriced = page.getByText('填写价格后买家才能看到')
  await expect(unpriced).toHaveCount(1)
  await item(3).getByLabel('价格').fill('')
  await page.keyboard.type('9')
  await item(3).getByRole('button', { name: '上移' }).click()
  await says(page, '上移成功')
  await expect(item(2).getByLabel('价格')).toHaveValue('9.00')
  await expect(unpriced).toHaveCount(0)

  await button(page, '批量操作').click()
  await page.getByRole('checkbox', { name: '选择规格1' }).click()
  await button(page, '修改库存').click()
  await page.getByRole('textbox', { name: '全部库存改为' }).fill('88')
  await button(page, '确定').click()
  await button(page, '确认').click()
  await topButton(page, '确定').click()
  await says(page, '修改成功')
  expect(stored().map(({ residue }) => residue)).toEqual([88, 3, 0, 0])

  // Nothing asks before it deletes, and the next one slides beneath the finger.
  await item(1).getByRole('button', { name: '删除' }).dblclick({ delay: 30 })
  await says(page, '删除成功')
  await page.goBack()
  await expect(page.getByText('9.00 ~ 25.00')).toBeVisible()
  expect(stored().map(({ residue }) => residue)).toEqual([88, 0, 0])
})
