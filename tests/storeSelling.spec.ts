import type { Page } from '@playwright/test'
import type { RunningServer } from '../server'
import { storeOrders, type StoreOrderRow } from '../server/store/orders'
import { storeNamed } from '../server/store/stores'
import { ownCode } from '../server/world/listings'
import { personNamed } from '../server/world/people'
import { memberRole, storeOrderState } from '../src/utils/codes'
import { button, listen, me, pause, readAgain, says, scrollUntil, settled, topButton } from './support/steps'
import { expect, test } from './support/test'

const [clouds, bears] = ['云朵杂货铺', '小熊仓库']
const cards = (page: Page) => page.locator('.order-card')
const cardOf = (page: Page, { orderNo }: StoreOrderRow) => cards(page).filter({ hasText: orderNo })
const box = (page: Page, { orderNo }: StoreOrderRow) => page.getByRole('checkbox', { name: `选择订单${orderNo}` })
const tab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true })
const bar = (page: Page, name: string) => page.locator('.page-footer').getByRole('button', { name, exact: true })

const ordersIn = ({ db }: RunningServer, store: string, status: keyof typeof storeOrderState) =>
  db(storeOrders)
    .filter((order) => order.storeId === storeNamed(db, store).id && order.status === storeOrderState[status])
    .sort((a, b) => b.time - a.time)

const dashboardOf = ({ db }: RunningServer, store: string) =>
  `/pages/StoreManagement/index?id=${storeNamed(db, store).id}`
const [cloudsOwner, bearsOwner] = ['13800138012', '13800138024']

test('an order that is cancelled goes where cancelled orders are, once', async ({ openPhone, server }) => {
  const [order] = ordersIn(server, clouds, 'unpaid') as [StoreOrderRow]
  const before = ordersIn(server, clouds, 'cancelled').length
  const page = await openPhone({ as: cloudsOwner, address: dashboardOf(server, clouds) })
  await tab(page, '待支付').click()
  await cardOf(page, order).getByRole('button', { name: '取消订单' }).click()
  await expect(page.getByText('取消后无法恢复，是否确认取消')).toBeVisible()
  // A proof comes while the question stands there.
  order.vouchers = [ownCode.payTypeOne!]
  const isRead = readAgain(page, `personalStoreOrder/select/${order.id}`)
  await button(page, '确定').click()
  await says(page, '订单已变动，请核对后再试')
  await isRead
  await cardOf(page, order).getByRole('button', { name: '取消订单' }).click()
  await button(page, '确定').dblclick()
  await says(page, '取消成功')
  await expect(page.getByText('这里还什么都没有')).toBeVisible()
  await tab(page, '全部').click()
  await expect(cardOf(page, order)).toContainText('已取消')
  await tab(page, '已取消').click()
  await expect(cardOf(page, order)).toBeVisible()
  await scrollUntil(cards(page), before + 1)
  expect(server.requests.of('personalStoreOrder/cancel')).toHaveLength(1)
})

test('what was paid to own codes is set for many orders at once, and nobody loses their choice', async ({
  openPhone,
  server,
}) => {
  const [unpaid, paid] = [ordersIn(server, bears, 'unpaid')[0]!, ordersIn(server, bears, 'paid')[0]!]
  const page = await openPhone({ as: bearsOwner, address: dashboardOf(server, bears) })
  await button(page, '订单状态').click()
  await bar(page, '批量修改').click()
  await button(page, '确定').click()
  await says(page, '请选择要操作的订单')

  await page.getByRole('checkbox', { name: '全选' }).click()
  await expect(box(page, paid)).toBeChecked()
  // "待付款" is what the sheet begins with: one wrong tap would take back what has come.
  await bar(page, '批量修改').click()
  await button(page, '确定').click()
  await expect(page.getByText(/已付过款，确定改为“待付款”吗？$/)).toBeVisible()
  await button(page, '取消').last().click()
  await button(page, '取消').last().click()
  await box(page, paid).click()
  await bar(page, '批量修改').click()
  await page.getByRole('radio', { name: '已付款' }).click()
  server.faults.add({ path: 'personalStoreOrder/batchUpdateOrderStatus', message: '稍后再试', times: 1 })
  await button(page, '确定').click()
  await says(page, '稍后再试')
  await expect(page.getByRole('radio', { name: '已付款' })).toBeChecked()
  // What the orders are by now doesn't come: nothing was sent that might have arrived.
  server.faults.add({ path: `personalStoreOrder/select/${unpaid.id}`, drop: true })
  await button(page, '确定').click()
  await says(page, '网络中断')
  await expect(page.getByRole('radio', { name: '已付款' })).toBeChecked()
  // Another helper has changed the freight: what came was for less.
  unpaid.postage += 300
  await button(page, '确定').click()
  await says(page, '订单已变动，请核对后再试')
  await expect(box(page, unpaid)).not.toBeChecked()
  await box(page, unpaid).click()
  await bar(page, '批量修改').click()
  await page.getByRole('radio', { name: '已付款' }).click()
  await button(page, '确定').dblclick()
  await says(page, '操作成功')
  await expect(bar(page, '批量修改')).toHaveCount(0)
  await expect(cardOf(page, unpaid)).toContainText('已支付')
  const sent = server.requests.of('personalStoreOrder/batchUpdateOrderStatus').map(({ body }) => body)
  expect(sent).toEqual(Array(2).fill({ storeId: `${unpaid.storeId}`, ids: [unpaid.id], status: storeOrderState.paid }))
})

test('an export holds the ticked orders, and says why there is none', async ({ openPhone, server }) => {
  const [one, other] = ordersIn(server, clouds, 'toShip') as [StoreOrderRow, StoreOrderRow]
  const page = await openPhone({ as: cloudsOwner, address: dashboardOf(server, clouds) })
  await button(page, '导出Excel').click()
  await bar(page, '批量导出').click()
  await says(page, '请选择要操作的订单')
  await tab(page, '待发货').click()
  await box(page, one).click()
  await box(page, other).click()
  server.faults.add({ path: 'personalStoreOrder/export', success: false, message: '正在整理订单', times: 1 })
  await bar(page, '批量导出').click()
  await says(page, '正在整理订单')
  await expect(box(page, one)).toBeChecked()

  const download = page.waitForEvent('download')
  await bar(page, '批量导出').click()
  expect((await download).suggestedFilename()).toBe('店铺订单数据.xlsx')
  const asked = server.requests.of('personalStoreOrder/export').at(-1)!.body
  expect(asked).toMatchObject({ isSelectAll: false, ids: [one.id, other.id], status: storeOrderState.toShip })
})

test('marks go to the ticked orders or to the one that was meant, and none gets lost', async ({
  openPhone,
  server,
}) => {
  const orders = ordersIn(server, clouds, 'toShip')
  const full = orders.find(({ marks }) => marks.length === 5)!
  const marked = orders.find(({ marks }) => marks.length === 2)!
  const plain = orders.find(({ marks }) => !marks.length)!
  const marksOf = ({ id }: StoreOrderRow) =>
    server
      .db(storeOrders)
      .find(id)!
      .marks.map(({ content }) => content)
  const page = await openPhone({ as: cloudsOwner, address: dashboardOf(server, clouds) })
  await tab(page, '待发货').click()
  await cardOf(page, full).getByRole('button', { name: '标记' }).click()
  await says(page, '标记不超过5个')

  await button(page, '标记').first().click()
  await expect(box(page, full)).toBeDisabled()
  await box(page, marked).click()
  await cardOf(page, plain).getByRole('button', { name: '标记' }).click()
  await page.getByRole('textbox', { name: '标记内容' }).fill('自提 ')
  await button(page, '添加标记').click()
  await says(page, '标记成功')
  await bar(page, '批量标记').click()
  await expect(topButton(page, '添加标记')).toBeVisible()
  await page.goBack()
  await expect(box(page, marked)).toBeChecked()
  await bar(page, '批量标记').click()
  await page.getByRole('textbox', { name: '标记内容' }).last().fill('加急')
  await topButton(page, '添加标记').click()
  await expect(bar(page, '批量标记')).toHaveCount(0)
  await expect(cardOf(page, marked)).toContainText('加急')
  expect([full, marked, plain].map((order) => marksOf(order).length)).toEqual([5, 3, 1])

  // Somebody else has added one meanwhile.
  server.db(storeOrders).find(plain.id)!.marks.push({ type: 0, content: '熟客' })
  await cardOf(page, plain).getByText('自提').click()
  await expect(page.getByText('确定要删除此标记吗？')).toBeVisible()
  await button(page, '确定').click()
  await says(page, '删除成功')
  expect(marksOf(plain)).toEqual(['熟客'])
})

test('after a parcel has gone exactly its card changes, wherever the list stands by then', async ({
  openPhone,
  server,
}) => {
  const waiting = ordersIn(server, clouds, 'toShip')
  const order = waiting[1]!
  const page = await openPhone({ as: cloudsOwner, address: dashboardOf(server, clouds) })
  await expect(cardOf(page, order)).toBeVisible()
  await tab(page, '待收货').click()
  await expect(cards(page).first()).toBeVisible()
  await tab(page, '待发货').click()
  await cardOf(page, order).getByRole('button', { name: '去发货' }).click()
  await page.getByPlaceholder('请输入快递单号').fill('BG20261223')
  server.faults.add({ path: `personalStoreOrder/select/${order.id}`, delay: 1000 })
  await topButton(page, '确认').click()
  await says(page, '发货成功')
  await expect(cards(page).nth(1)).toContainText(order.orderNo)
  await expect(cards(page).nth(1)).toContainText('待收货')
  await expect(cards(page).getByText('待发货', { exact: true })).toHaveCount(waiting.length - 1)
  for (const name of ['全部', '待收货']) {
    await tab(page, name).click()
    await expect(cardOf(page, order).getByRole('button', { name: '提醒收货' })).toBeVisible()
  }
})

test('who goes on before the answer has come finds the list as things are by then', async ({ openPhone, server }) => {
  const [unpaid] = ordersIn(server, clouds, 'unpaid') as [StoreOrderRow]
  const [parcel, gone] = ordersIn(server, clouds, 'toShip') as [StoreOrderRow, StoreOrderRow]
  const page = await openPhone({ as: cloudsOwner, address: dashboardOf(server, clouds) })
  await cardOf(page, unpaid).getByRole('button', { name: '取消订单' }).click()
  server.faults.add({ path: 'personalStoreOrder/cancel', delay: 1000 })
  await button(page, '确定').click()
  await cardOf(page, unpaid).locator('h4').first().click()
  await expect(page.getByRole('heading', { name: '订单详情' })).toBeVisible()
  await says(page, '取消成功')
  await page.goBack()
  await expect(cardOf(page, unpaid)).toContainText('已取消')

  const send = async (order: StoreOrderRow) => {
    await cardOf(page, order).getByRole('button', { name: '去发货' }).click()
    await page.getByRole('radio', { name: '无需物流发货' }).click()
    await topButton(page, '确认').click()
  }
  server.faults.add({ path: 'personalStoreOrder/delivery', delay: 1000, times: 1 })
  await send(parcel)
  await page.goBack()
  await expect(cardOf(page, parcel)).toContainText('待收货')

  gone.status = storeOrderState.cancelled
  await send(gone)
  await says(page, '订单已取消，不能发货')
  await page.goBack()
  await expect(cardOf(page, gone)).toContainText('已取消')
})

test('the freight that a seller changes counts, whatever else is on its way', async ({ openPhone, server }) => {
  const [order] = ordersIn(server, bears, 'unpaid') as [StoreOrderRow]
  order.vouchers = []
  const page = await openPhone({
    as: bearsOwner,
    address: `/pages/StoreOrders/index?id=${order.id}&userRole=${memberRole.owner}`,
  })
  const said = await listen(page)
  const remind = server.faults.hold({ path: 'personalStoreOrder/remindPay' })
  await button(page, '提醒支付').dblclick()
  const first = server.faults.hold({ path: 'personalStoreOrder/updatePostage' })
  for (const freight of ['80', '3.5']) {
    await button(page, '修改运费').click()
    await page.getByLabel('运费').fill(freight)
    await topButton(page, '确定').click()
  }
  first()
  await expect.poll(() => server.db(storeOrders).find(order.id)!.postage).toBe(350)
  await says(page, '运费修改成功')
  remind()
  await expect.poll(said).toEqual(['运费修改成功', '提醒成功'])
  expect(server.requests.of('personalStoreOrder/remindPay')).toHaveLength(1)
})

test('a buyer whose phone was off finds the reminder later, and the order behind it', async ({ openPhone, server }) => {
  const [order] = ordersIn(server, bears, 'unpaid') as [StoreOrderRow]
  order.vouchers = []
  const seller = await openPhone({ as: bearsOwner, address: dashboardOf(server, bears) })
  await cardOf(seller, order).getByRole('button', { name: '提醒支付' }).click()
  await says(seller, '提醒成功')
  const buyer = await openPhone({ as: me, address: '/pages/message/index' })
  await buyer.getByText('【店铺】').click()
  await buyer.getByText('点击查看').last().click()
  await expect(topButton(buyer, '继续支付')).toBeVisible()
})

test('an order opens for nobody before it is known who they are', async ({ openPhone, server }) => {
  const [order] = ordersIn(server, clouds, 'shipped') as [StoreOrderRow]
  let tell = () => {}
  const known = new Promise<void>((resolve) => (tell = resolve))
  const page = await openPhone({
    as: cloudsOwner,
    address: dashboardOf(server, clouds),
    prepare: (context) => context.route(/personalStore\/select/, (route) => known.then(() => route.continue())),
  })
  await tab(page, '待收货').click()
  await cardOf(page, order).locator('h4').first().click()
  await pause(page)
  await expect(page.getByRole('heading', { name: '订单详情' })).toHaveCount(0)
  tell()
  await expect(page.locator('.listing-card')).toContainText(clouds)
  await cardOf(page, order).locator('h4').first().click()
  await expect(topButton(page, '提醒收货')).toBeVisible()
  await expect(button(page, '确认收货')).toHaveCount(0)
})

test('who looks after the orders finds one by a word and sends it from there', async ({ openPhone, server }) => {
  const order = ordersIn(server, clouds, 'toShip').find(({ marks }) => marks.length === 2)!
  const finder = `/pages/StoreManagement/OrderFilter?shopId=${order.storeId}&userRole=3&auths=2`
  const page = await openPhone({ as: personNamed(server.db, '小鹿').phone, address: finder })
  const word = page.getByPlaceholder('输入要查询的内容')
  await word.fill('   ')
  await button(page, '搜索').click()
  await says(page, '请输入要查询的内容')
  await word.fill('138')
  await button(page, '搜索').click()
  await says(page, '请先选择搜索类型')
  await page.getByRole('radio', { name: '手机号' }).click()
  // The answer to the first word comes after the second has been asked for.
  server.faults.add({ path: 'personalStoreOrder/selectForStore', delay: 1000 })
  const late = settled(page.waitForRequest(/personalStoreOrder\/selectForStore/))
  await word.press('Enter')
  await word.click()
  await word.fill(order.orderNo)
  await page.getByRole('radio', { name: '订单编号' }).click()
  await word.press('Enter')
  await expect(page.getByText(`订单编号含【${order.orderNo}】的订单搜索结果：`)).toBeVisible()
  await late
  await expect(cards(page)).toHaveCount(1)

  await button(page, '标记').click()
  await page.getByRole('textbox', { name: '标记内容' }).fill('加急')
  await button(page, '添加标记').click()
  await says(page, '标记成功')
  expect(order.marks.map(({ content }) => content)).toEqual(['优先', '催过两次', '加急'])

  await button(page, '去发货').click()
  await page.getByRole('radio', { name: '无需物流发货' }).click()
  await topButton(page, '确认').click()
  await expect(cardOf(page, order)).toContainText('待收货')
})

test('a mark whose answer got lost stands there once, and the dashboard knows what was done in its search', async ({
  openPhone,
  server,
}) => {
  const order = ordersIn(server, clouds, 'toShip').find(({ marks }) => marks.length === 2)!
  const page = await openPhone({ as: personNamed(server.db, '小鹿').phone, address: dashboardOf(server, clouds) })
  await expect(cardOf(page, order)).toContainText('待发货')
  await button(page, '筛选').click()
  await page.getByPlaceholder('输入要查询的内容').fill(order.orderNo)
  await page.getByRole('radio', { name: '订单编号' }).click()
  await button(page, '搜索').click()

  const found = cardOf(page, order).last()
  const mark = async () => {
    await found.getByRole('button', { name: '标记' }).click()
    await page.getByRole('textbox', { name: '标记内容' }).last().fill('加急')
    await topButton(page, '添加标记').click()
  }
  server.faults.add({ path: 'personalStoreOrder/batchUpdateMark', drop: 'answer' })
  await mark()
  await expect(found.getByText('加急')).toBeVisible()
  await mark()
  await says(page, '标记成功')
  await expect(found.getByText('加急')).toHaveCount(1)

  await found.getByRole('button', { name: '去发货' }).click()
  await page.getByRole('radio', { name: '无需物流发货' }).click()
  await topButton(page, '确认').click()
  await expect(found).toContainText('待收货')
  await page.goBack()
  await expect(cardOf(page, order)).toHaveCount(1)
  await expect(cardOf(page, order)).toContainText('待收货')
  await expect(cardOf(page, order)).toContainText('加急')
})
