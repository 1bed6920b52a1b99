import type { Page } from '@playwright/test'
import type { RunningServer } from '../server'
import { groupCategories, groupGoods } from '../server/groupBuy/goods'
import { groupBuyNamed } from '../server/groupBuy/groupBuys'
import { boxedGroupBuy } from '../server/groupBuy/sampleBoxes'
import { button, says, scrollUntil, topButton } from './support/steps'
import { expect, test } from './support/test'

const leader = '13800138009'

const boxesOf = ({ db }: RunningServer, title: string) =>
  db(groupCategories).filter(({ shopId }) => shopId === groupBuyNamed(db, title).id)
const editor = (page: Page) => page.getByRole('dialog')

test('a draft without boxes becomes a group-buy on sale, whatever is tapped twice or refused', async ({
  openPhone,
  server,
}) => {
  const title = '整箱盲盒，还没分盒'
  const draft = groupBuyNamed(server.db, title)
  const page = await openPhone({ as: leader, address: `/pages/gPriceAdjustedGoods/index?groupId=${draft.id}` })
  server.faults.add({ path: 'grouponGoodsType/add', message: '稍后再试' })
  await expect(editor(page)).toContainText('添加新盒')
  await editor(page).getByLabel('整盒名称').fill('首盒')
  await editor(page).getByLabel('本盒均价').fill('10.5')
  await button(page, '保存').click()
  await says(page, '稍后再试')
  await expect(editor(page).getByLabel('整盒名称')).toHaveValue('首盒')
  await expect(editor(page).getByLabel('本盒均价')).toHaveValue('10.5')
  await button(page, '保存').dblclick()
  await says(page, '添加成功')
  expect(boxesOf(server, title)).toMatchObject([{ name: '首盒', isDefault: 1, averagePrice: 1050 }])

  // Nothing can be published before its record is there.
  server.faults.add({ path: 'groupon/getOne', delay: 1500 })
  await topButton(page, '下一步').click()
  await expect(page).toHaveURL(/GroupSettings/)
  await expect(button(page, '发布拼团')).toHaveCount(0)
  await expect(page.locator('.cell-row', { hasText: '下单后取消订单' })).toContainText('禁止')
  await button(page, '发布拼团').click()
  await says(page, '请选择收款方式')

  await page.getByText('收款方式', { exact: true }).click()
  await page.getByRole('radio', { name: '平台收款' }).click()
  await button(page, '确定').click()
  await page.getByText('排表位次').click()
  await page.getByRole('radio', { name: '团员调整' }).click()
  await page.getByLabel('助力次数').fill('250')
  await button(page, '确认').click()
  await expect(page.locator('.cell-row', { hasText: '排表位次' })).toContainText('按分享助力调整')

  server.faults.add({ path: 'groupon/publish', message: '稍后再试' })
  await button(page, '发布拼团').click()
  await says(page, '稍后再试')
  expect(draft.published).toBe(false)
  await button(page, '发布拼团').dblclick()
  await expect(page).toHaveURL(/GroupOrderdetails\/index\?groupId=/)
  expect(draft).toMatchObject({
    published: true,
    paymentType: 1,
    adjustType: 1,
    adjustStandard: 100,
    preemptionType: 1,
  })
})

test('who has no line may still leave a group-buy without boxes', async ({ openPhone, server }) => {
  const { id } = groupBuyNamed(server.db, '整箱盲盒，还没分盒')
  const page = await openPhone({ as: leader, address: `/pages/gPriceAdjustedGoods/index?groupId=${id}` })
  server.faults.add({ path: 'grouponGoodsType/add', message: '稍后再试' })
  await expect(editor(page)).toContainText('添加新盒')
  await page.goBack()
  await says(page, '稍后再试')
  await expect(page).toHaveURL(/home\/index/)
})

test('a draft is saved once, with what other pages wrote into it meanwhile', async ({ openPhone, server }) => {
  const draft = groupBuyNamed(server.db, '整箱盲盒，还没分盒')
  const page = await openPhone({ as: leader, address: `/pages/gPriceAdjustedGoods/GroupSettings?groupId=${draft.id}` })
  await page.getByText('下单后取消订单').click()
  await page.getByRole('radio', { name: '允许' }).click()
  draft.notice = '箱单到了'
  await button(page, '存草稿').dblclick()
  await says(page, '保存成功')
  await expect(page).toHaveURL(/home\/index/)
  expect(server.requests.of('groupon/draft')).toHaveLength(1)
  expect(draft).toMatchObject({ notice: '箱单到了', grouponMemberConfig: 0, type: 1, published: false })
})

test('a new average reaches the goods page and every price, and boxes go where they are dragged', async ({
  openPhone,
  server,
}) => {
  const { id } = groupBuyNamed(server.db, boxedGroupBuy)
  const page = await openPhone({ as: leader, address: `/pages/gPriceAdjustedGoods/index?groupId=${id}` })
  await page.getByLabel('编辑分盒').first().click()
  await page.getByLabel('编辑闪卡盒').click()
  await editor(page).getByLabel('本盒均价').fill('79')
  await button(page, '保存').click()
  await says(page, '均价无法低于调价')
  await editor(page).getByLabel('本盒均价').fill('120')
  server.faults.add({ path: 'grouponGoodsType/update', drop: 'answer' })
  await button(page, '保存').click()
  await says(page, '修改失败，请稍后重试')
  await button(page, '保存').click()
  await says(page, '修改成功')
  await expect(page.locator('.app-popup-mask')).toBeHidden()

  const first = (await page.getByLabel('拖动闪卡盒').boundingBox())!
  const second = (await page.getByLabel('拖动超配盒').boundingBox())!
  await page.mouse.move(first.x + 20, first.y + 20)
  await page.mouse.down()
  await expect(page.locator('li.dragged')).toHaveCount(1)
  await page.mouse.move(first.x + 20, second.y + 20, { steps: 5 })
  await page.mouse.up()
  await says(page, '排序成功')
  await expect(page.locator('li').first()).toContainText('超配盒')

  await page.goBack()
  // A tap would hit whatever takes its place.
  await expect(page.getByRole('tab', { name: /盒$/ }).first()).toHaveText('超配盒')
  await page.getByRole('tab', { name: '闪卡盒' }).first().click()
  const box = page.locator('.panel:not([inert]) .panel:not([inert])')
  await expect(box.locator('.box-head')).toContainText('120.00')
  await expect(box.locator('.goods-card').first()).toContainText('单价108')
})

test('a batch takes every goods of a box, also after a page that failed', async ({ openPhone, server }) => {
  const box = boxesOf(server, boxedGroupBuy).find(({ name }) => name === '默认盒')!
  const goods = () => server.db(groupGoods).filter(({ categoryId }) => categoryId === box.id)
  const before = goods().map(({ price, residue }) => [price, residue])
  const query = `grouponId=${box.shopId}&status=1&typeId=${box.id}`
  // The first page comes, the second one doesn't.
  server.faults.add({ path: 'grouponGoodsMaster/selectAll', delay: 1 })
  server.faults.add({ path: 'grouponGoodsMaster/selectAll', message: '稍后再试' })
  const page = await openPhone({ as: leader, address: `/pages/gPriceAdjustedGoods/BatchPage?${query}` })
  const cards = page.getByRole('checkbox', { name: /闪卡/ })
  await cards.last().scrollIntoViewIfNeeded()
  await page.getByRole('button', { name: '点击重试' }).click()
  await scrollUntil(cards, 25)

  await page.getByText('全选').click()
  await button(page, '加商品名').click()
  await button(page, '确定').click()
  await says(page, '请输入需要添加的商品名')
  await button(page, '取消').last().click()
  await button(page, '冻结设置').click()
  await page.getByRole('radio', { name: '冻结', exact: true }).click()
  await button(page, '确定').click()

  // One of them is deleted on another phone: all are refused, and the next try goes without it.
  server.db(groupGoods).remove(goods().pop()!.id)
  await button(page, '确认').click()
  await button(page, '确定').last().click()
  await says(page, '商品不存在')
  await expect(cards).toHaveCount(24)
  await button(page, '确认').click()
  await button(page, '确定').last().click()
  await says(page, '修改成功')
  const call = server.requests.of('grouponGoodsMaster/batchUpdate').at(-1)
  expect(call!.body).toEqual({ grouponId: String(box.shopId), ids: goods().map(({ id }) => id), freeze: 1 })
  expect(goods().map(({ price, residue }) => [price, residue])).toEqual(before.slice(0, -1))
})
