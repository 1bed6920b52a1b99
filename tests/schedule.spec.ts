import type { Page } from '@playwright/test'
import type { SortChartColumn } from '../src/api/grouponSortChart'
import type { SortChartOperateRecord } from '../src/api/grouponSortChartOperateRecord'
import type { CartCard } from '../src/api/shoppingCart'
import type { RunningServer } from '../server'
import { groupCatalogue } from '../server/groupBuy/catalogue'
import { groupGoods } from '../server/groupBuy/goods'
import { groupBuyNamed } from '../server/groupBuy/groupBuys'
import { groupOrders } from '../server/groupBuy/orders'
import { boxedGroupBuy, cardGroupBuy } from '../server/groupBuy/sampleBoxes'
import { call } from '../server/testing'
import { people, personNamed } from '../server/world/people'
import { collection, groupOrderState } from '../src/utils/codes'
import { button, me, says, topButton } from './support/steps'
import { expect, test } from './support/test'

const leader = '13800138009'
const address = (server: RunningServer, title = boxedGroupBuy) =>
  `/pages/GroupSchedule/index?groupId=${groupBuyNamed(server.db, title).id}`

const as = <Data = unknown>(server: RunningServer, name: string, path: string, body?: unknown) =>
  call<Data>(server, path, body, personNamed(server.db, name).id)

async function chartOf(server: RunningServer, boxName = '闪卡盒') {
  const { id: shop } = groupBuyNamed(server.db, boxedGroupBuy)
  const box = server.db(groupCatalogue.categories).filter((row) => row.shopId === shop && row.name === boxName)[0]!
  return (await as<SortChartColumn[]>(server, '蓝莓松饼', `grouponSortChart/select/${shop}/${box.id}`)).data
}
const holdersOf = async (server: RunningServer, boxName?: string) =>
  (await chartOf(server, boxName)).map(({ chartDtos }) => chartDtos.map((slot) => slot?.userName ?? '').join(' '))

async function order(server: RunningServer, buyer: string, goodsName: string) {
  const { id: originId } = groupBuyNamed(server.db, boxedGroupBuy)
  const goods = server.db(groupGoods).filter((row) => row.shopId === originId && row.name === goodsName)[0]!
  await as(server, buyer, `shoppingCart/add/${originId}/0`, [{ goodsId: goods.id, quantity: 1 }])
  const { data } = await as<CartCard[]>(server, buyer, 'shoppingCart/select', { originType: 0, originId })
  const ids = data.flatMap((card) => card.groupListDto.flatMap((batch) => batch.shoppingCartDto.map(({ id }) => id)))
  const { data: orders } = await as<object[]>(server, buyer, 'grouponOrder/confirm', { originType: 0, ids })
  await as(server, buyer, 'grouponOrder/create', orders)
}

const sets = (page: Page) => page.locator('.set-cell')
const openBox = (page: Page, name: string) => page.getByRole('tab', { name, exact: true }).click()
async function take(page: Page, tool: string) {
  await button(page, '管理').click()
  await page.locator('.app-popup').getByRole('button', { name: tool, exact: true }).click()
}
async function save(page: Page) {
  await button(page, '确定修改').click()
  await topButton(page, '确定').click()
}

/** A finger on the handle of the set in this row of the first goods. `hold` leaves it where it has gone. */
async function drag(page: Page, from: number, way: number, hold?: () => Promise<unknown>) {
  const phone = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    phone.send('Input.dispatchTouchEvent', { type, touchPoints })
  // The sheet that goes still takes every touch.
  await expect(page.locator('.app-popup-mask')).toBeHidden()
  const rank = page.locator('.ranks b', { hasText: new RegExp(`^${from}$`) })
  await rank.scrollIntoViewIfNeeded()
  const [row, table] = [(await rank.boundingBox())!, (await page.locator('.schedule-table').boundingBox())!]
  const [x, y] = [table.x + table.width * 0.3, row.y + row.height / 2]
  await touch('touchStart', { x, y })
  for (let step = 1; step <= 10; step++) {
    await touch('touchMove', { x, y: y + (way * row.height * step) / 10 })
    await page.waitForTimeout(16)
  }
  await hold?.()
  await touch('touchEnd')
}

test('whoever orders, or sorts another goods, while a leader drags keeps the place', async ({ openPhone, server }) => {
  const page = await openPhone({ as: leader, address: address(server) })
  await take(page, '修改排序')
  await drag(page, 5, -4)
  await expect(sets(page).first()).toContainText('云朵')
  await expect(button(page, '刷新排表')).toBeDisabled()

  await order(server, '青柠汽水', '徽章')
  const [, stands] = await chartOf(server)
  const slots = stands!.chartDtos.flatMap((slot) => slot ?? []).map((slot, at) => ({ ...slot, index: at + 1 }))
  const { id: grouponId } = groupBuyNamed(server.db, boxedGroupBuy)
  await as(server, '小明明', `grouponSortChart/reorder/${grouponId}`, [{ ...stands, chartDtos: slots }])

  server.faults.add({ path: 'grouponSortChartOperateRecord/batchInsert', message: '记录失败', times: 1 })
  await save(page)
  await says(page, '排序修改成功')
  expect(await holdersOf(server)).toEqual(['云朵贩卖机 林小满 小鹿 阿圆 木木不困 青柠汽水', '林小满 小鹿'])
  const records = await as<SortChartOperateRecord[]>(server, '小鹿', 'grouponSortChartOperateRecord/select', {
    grouponId,
    page: 1,
    size: 1,
  })
  expect(records.data).toMatchObject([{ operateType: 5, originLocation: 5, currLocation: 1 }])
})

test('where another leader has sorted the same goods, the result is shown before it is saved', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: leader, address: address(server) })
  await take(page, '修改排序')
  await drag(page, 5, -4)
  const [badges] = await chartOf(server)
  const slots = badges!.chartDtos.map((slot, at) => ({ ...slot!, index: 5 - at }))
  const { id: grouponId } = groupBuyNamed(server.db, boxedGroupBuy)
  await as(server, '小明明', `grouponSortChart/reorder/${grouponId}`, [{ ...badges, chartDtos: slots }])
  await save(page)
  await says(page, '排表刚有变动，请核对后再次保存')
  expect((await holdersOf(server))[0]).toBe('云朵贩卖机 木木不困 阿圆 小鹿 林小满')
  await page.locator('.page-footer').getByRole('button', { name: '取消' }).click()
  await expect(sets(page).nth(1)).toContainText('木木不困')
})

test('of two leaders who save at the same moment neither undoes the other', async ({ openPhone, server }) => {
  const page = await openPhone({ as: leader, address: address(server) })
  const { id: grouponId } = groupBuyNamed(server.db, boxedGroupBuy)
  /** The helper turns a column round while the leader's call is on its way. */
  async function saveWhileTurned(column: number) {
    const before = server.requests.of('grouponSortChart/reorder').length
    const goOn = server.faults.hold({ path: 'grouponSortChart/reorder' })
    await save(page)
    await expect.poll(() => server.requests.of('grouponSortChart/reorder').length).toBe(before + 1)
    const goods = (await chartOf(server))[column]!
    const slots = goods.chartDtos.flatMap((slot, at) => (slot ? [{ ...slot, index: goods.chartDtos.length - at }] : []))
    await as(server, '小明明', `grouponSortChart/reorder/${grouponId}`, [{ ...goods, chartDtos: slots }])
    goOn()
  }
  await take(page, '修改排序')
  await drag(page, 5, -4)
  server.faults.add({ path: 'grouponSortChartOperateRecord/batchInsert', drop: 'answer' })
  server.faults.add({ path: 'grouponSortChartOperateRecord/select', drop: true })
  await saveWhileTurned(1)
  await says(page, '排序修改成功')
  expect(server.requests.of('grouponSortChartOperateRecord/batchInsert')).toHaveLength(1)
  expect(await holdersOf(server)).toEqual(['云朵贩卖机 林小满 小鹿 阿圆 木木不困', '小鹿  林小满'])

  await take(page, '修改排序')
  await drag(page, 1, 1)
  await saveWhileTurned(0)
  await says(page, '排表刚有变动，请核对后再次保存')
  await save(page)
  await says(page, '排序修改成功')
  expect((await holdersOf(server))[0]).toBe('木木不困 云朵贩卖机 阿圆 小鹿 林小满')
})

test('the table runs along with a finger at its edge, and everything comes back', async ({ openPhone, server }) => {
  const page = await openPhone({ as: leader, address: address(server) })
  await openBox(page, '年末大箱')
  await take(page, '修改排序')
  const table = page.locator('.schedule-table')
  const top = () => table.evaluate(({ scrollTop }) => scrollTop)
  const start = await top()
  await drag(page, 10, 4, () => expect.poll(top).toBeGreaterThan(start + 300))
  const stopped = await top()
  await page.waitForTimeout(200)
  expect(await top()).toBe(stopped)
  await expect(page.getByText('年末卡01')).toBeInViewport()
  expect(await sets(page).count()).toBeLessThan(150)
  const footer = page.locator('.page-footer')
  await page.goBack()
  await expect(page.getByText('排序还没有保存，确定放弃吗？')).toBeVisible()
  await button(page, '取消').last().click()
  await footer.getByRole('button', { name: '取消' }).click()
  await expect(footer).toHaveCount(0)
  await button(page, '刷新排表').click()
  await says(page, '排表已刷新')
  expect(server.requests.of('grouponSortChart/reorder')).toEqual([])
})

test('sets whose answer got lost show in the schedule before anybody adds them again', async ({
  openPhone,
  server,
  expectedErrors,
}) => {
  expectedErrors.push(/ERR_CONNECTION_RESET/)
  const page = await openPhone({ as: leader, address: address(server) })
  await take(page, '批量加配')
  const field = page.getByLabel('加配数量')
  await field.fill('0')
  await expect(field).toHaveValue('')
  await button(page, '确定').click()
  await says(page, '请输入正整数加配数量')
  await field.fill('003')
  await expect(field).toHaveValue('3')
  await page.route(/batchUpdateStockByTypeId/, async (route) => {
    await route.fetch()
    await route.abort('connectionreset')
  })
  await button(page, '确定').dblclick()
  await says(page, '网络异常，请先确认是否已加配')
  await expect(field).toBeHidden()
  expect((await chartOf(server)).map(({ total }) => total)).toEqual([13, 8])
})

test('orders are only cancelled by who may, and as the server has the line by then', async ({ openPhone, server }) => {
  const helper = server.db(people).filter(({ name }) => name === '七七同学')[0]!
  groupBuyNamed(server.db, boxedGroupBuy).paymentType = collection.ownCodes
  const page = await openPhone({ as: helper.phone, address: address(server) })
  await openBox(page, '超配盒')
  await take(page, '删除超配')
  await expect(page.getByText('确认删除【超配盒】拆出超配的所有商品')).toBeVisible()
  await expect(page.getByText('买家已付的款项请您自行退还')).toBeVisible()
  await button(page, '确定').click()
  await says(page, '无操作权限')
  expect((await holdersOf(server, '超配盒'))[0]!.split(' ')).toHaveLength(6)

  const question = page.locator('.deed-popup')
  await expect(question.getByRole('button', { name: '确定' })).toBeEnabled()
  const { id: grouponId } = groupBuyNamed(server.db, boxedGroupBuy)
  const typeId = server.db(groupCatalogue.categories).filter(({ name }) => name === '超配盒')[0]!.id
  await as(server, '蓝莓松饼', 'grouponSortChart/chartSplit', { grouponId, typeId, serialNo: 4 })
  await button(page, '确定').click()
  await expect(question).toBeHidden()
  await take(page, '删除超配')
  await expect(page.getByText('无法删除超配，请先拆出超配')).toBeVisible()
})

test('a line between sets that was drawn without an answer is noted once', async ({ openPhone, server }) => {
  const page = await openPhone({ as: leader, address: address(server) })
  await take(page, '拆出超配')
  await sets(page).nth(2).click()
  await button(page, '选好了').click()
  server.faults.add({ path: 'grouponSortChart/preSplit', drop: 'answer' })
  server.faults.add({ path: 'grouponSortChart/getSplitRecord', drop: true })
  await topButton(page, '确定').click()
  await says(page, '网络中断')
  await topButton(page, '确定').click()
  await says(page, '拆出超配成功')
  expect(server.requests.of('grouponSortChart/preSplit')).toHaveLength(1)
})

test('members find their own sets, and take off no others', async ({ openPhone, server }) => {
  const page = await openPhone({ as: me, address: address(server) })
  await expect(sets(page).first()).toHaveText('我')
  await button(page, '待支付').click()
  await expect(sets(page)).toHaveText(['木木不困'])
  await button(page, '待支付').click()
  await page.getByRole('tab', { name: '只看我的' }).click()
  await expect(sets(page)).toHaveText(['我', '我'])
  await openBox(page, '超配盒')
  await expect(page.getByText('这个盒里还没有您的商品')).toBeVisible()
  await page.getByRole('tab', { name: '按商品' }).click()
  await take(page, '转单')
  await says(page, '只能操作自己的排表')
  await expect(page.locator('.page-footer')).toHaveCount(0)
  await openBox(page, '空盒')
  await expect(page.getByText('这个盒里还没有商品')).toBeVisible()
  await openBox(page, '闪卡盒')
  await take(page, '撤排')
  await expect(button(page, '撤排')).toHaveCount(2)
  await button(page, '撤排').first().click()
  await expect(page.getByText('确认撤排【徽章】？撤排后无法恢复，请谨慎操作。', { exact: true })).toBeVisible()
  await button(page, '确认撤排').click()
  await says(page, '发起撤排成功')
  await expect(sets(page).first()).toHaveText('小鹿')
  await expect(page.getByText('余量6')).toBeVisible()

  // The stand that is left to them lies in stock by now.
  const [, stands] = await chartOf(server)
  server.db(groupOrders).find(stands!.chartDtos[0]!.orderId)!.status = groupOrderState.toDispatch
  await button(page, '刷新排表').click()
  await says(page, '排表已刷新')
  await take(page, '撤排')
  await says(page, '商品已在囤货中，请联系团长撤排')
  await expect(page.locator('.page-footer')).toHaveCount(0)
})

test('in a large box members are taken to their own sets', async ({ openPhone, server }) => {
  const page = await openPhone({ as: personNamed(server.db, '木木不困').phone, address: address(server) })
  await page.getByRole('tab', { name: '只看我的' }).click()
  await openBox(page, '年末大箱')
  await expect(sets(page).first()).toBeInViewport()
  await expect(page.getByText('年末卡01')).toBeInViewport()
  await page.getByRole('tab', { name: '按个人' }).click()
  await button(page, '我的').click()
  await expect(page.locator('.person b', { hasText: '10' }).first()).toBeInViewport()
})

test('a box may lose goods while somebody looks at its members', async ({ openPhone, server }) => {
  const page = await openPhone({ as: leader, address: address(server) })
  await page.getByRole('tab', { name: '按个人' }).click()
  const quantities = page.locator('.person').first().locator('b')
  await expect(quantities).toHaveText(['1', '1'])
  const [gone, other] = ['立牌', '拍立得'].map((name) => server.db(groupGoods).filter((row) => row.name === name)[0]!)
  gone!.categoryId = other!.categoryId
  await button(page, '刷新排表').click()
  await expect(quantities).toHaveText(['1'])
})

test('position cards lift a member by one row, and a try that never arrived costs none', async ({
  openPhone,
  server,
}) => {
  // As many cards as she has.
  groupBuyNamed(server.db, cardGroupBuy).adjustStandard = 3
  const page = await openPhone({ as: me, address: address(server, cardGroupBuy) })
  await take(page, '修改排序')
  await expect(button(page, '确定修改')).toHaveCount(0)
  await button(page, '提升一排').first().click()
  await expect(page.getByText(/^确认使用3张位次卡将.*从第3排移动至第2排？$/)).toBeVisible()
  server.faults.add({ path: 'grouponSortChart/riseIndex', drop: true })
  await button(page, '确定').click()
  await says(page, '网络中断')
  await button(page, '提升一排').first().click()
  await button(page, '确定').click()
  await says(page, '已提升一位')
  await take(page, '修改排序')
  await button(page, '提升一排').first().click()
  await says(page, '位次卡不足')

  const first = await openPhone({ as: personNamed(server.db, '阿圆').phone, address: address(server, cardGroupBuy) })
  await take(first, '修改排序')
  await says(first, '当前已经是第一排')
  await expect(first.locator('.page-footer')).toHaveCount(0)
})

test('a schedule goes out whole, whatever one picture does', async ({ openPhone, server, expectedErrors }) => {
  expectedErrors.push(/404/)
  personNamed(server.db, '小鹿').profilePictureUrl = '/static/images/gone.png'
  const page = await openPhone({ as: leader, address: address(server) })
  await page.getByRole('tab', { name: '按个人' }).click()
  await openBox(page, '年末大箱')
  await openBox(page, '闪卡盒')
  await button(page, '分享排表').click()
  const download = page.waitForEvent('download')
  await button(page, '保存图片').click()
  await download
  await says(page, '保存成功')
  await button(page, '保存图片').click()
  await says(page, '保存成功')
  await page.locator('.app-popup').getByRole('button', { name: '关闭' }).click()
  await page.getByRole('tab', { name: '按商品' }).click()
  await take(page, '修改排序')
  await button(page, '分享排表').click()
  await expect(page.locator('.schedule-poster')).toContainText('徽章')
})

test('each poster fetches the pictures of its own box', async ({ openPhone, server }) => {
  const page = await openPhone({ as: leader, address: address(server) })
  const poster = page.locator('.schedule-poster')
  await button(page, '分享排表').click()
  await expect(poster).toContainText('徽章')
  await page.locator('.app-popup').getByRole('button', { name: '关闭' }).click()
  await openBox(page, '超配盒')
  const { filePath } = server.db(groupGoods).filter(({ name }) => name === '拍立得')[0]!
  // A canvas takes no picture from elsewhere, only what has been fetched.
  const fetched = page.waitForRequest((one) => one.resourceType() === 'fetch' && one.url().endsWith(filePath!))
  await button(page, '分享排表').click()
  await fetched
  await expect(poster).toContainText('拍立得')
})

test('every record comes once, though new ones arrive at the top', async ({ openPhone, server }) => {
  const page = await openPhone({ as: leader, address: address(server) })
  await page.getByRole('tab', { name: '拼团记录' }).click()
  const lines = page.locator('.operation-record p')
  await expect(lines).toHaveCount(20)
  const { chartDtos } = (await chartOf(server))[0]!
  await as(server, '小明明', `grouponSortChart/undoSort/${chartDtos[4]!.id}`)
  await expect(async () => {
    await page.locator('.operation-record').evaluate((list) => list.scrollTo(0, list.scrollHeight))
    await expect(page.getByText('没有更多记录了')).toBeVisible({ timeout: 300 })
  }).toPass()
  const told = await lines.allInnerTexts()
  expect(told).toHaveLength(45)
  expect(new Set(told).size).toBe(45)
})
