import type { Page } from '@playwright/test'
import type { RunningServer } from '../server'
import { groupBuyNamed } from '../server/groupBuy/groupBuys'
import { groupOrderNodes, groupOrders, nodesOf, type GroupOrderRow } from '../server/groupBuy/orders'
import { groupHelpers } from '../server/groupBuy/staff'
import { call } from '../server/testing'
import { ownCode } from '../server/world/listings'
import { personNamed } from '../server/world/people'
import { collection, groupOrderState, paymentKind, paymentState } from '../src/utils/codes'
import { button, leaveAndReturn, readAgain, says, settled } from './support/steps'
import { expect, test } from './support/test'

const leader = '13800138003'
const charms = '月海挂件拼团'
const cards = (page: Page) => page.locator('.order-card')
const cardOf = (page: Page, order: GroupOrderRow) => cards(page).filter({ hasText: order.orderNo })
const box = (page: Page, order: GroupOrderRow) => page.getByRole('checkbox', { name: `选择订单${order.orderNo}` })
const tab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true }).last()
const bar = (page: Page, name: string) => page.locator('.page-footer').getByRole('button', { name, exact: true })

const ordersIn = ({ db }: RunningServer, status: keyof typeof groupOrderState) =>
  db(groupOrders)
    .filter((order) => order.grouponId === groupBuyNamed(db, charms).id && order.status === groupOrderState[status])
    .sort((a, b) => b.time - a.time)

async function openBackOffice(page: Page) {
  await button(page, '切换管理').click()
  await page.locator('.group-item-car', { hasText: charms }).click()
}
const home = '/pages/MyGroupPage/index'

test('more is charged of the orders that are ticked, and of no other', async ({
  openPhone,
  server,
  expectedErrors,
}) => {
  expectedErrors.push(/ERR_INTERNET_DISCONNECTED/)
  const [closed, x, y] = ordersIn(server, 'paid') as [GroupOrderRow, GroupOrderRow, GroupOrderRow]
  expect(closed.additional).toBe(1)
  const page = await openPhone({ as: leader, address: home })
  await openBackOffice(page)
  await button(page, '管理尾款').click()
  await tab(page, '已支付').click()
  await expect(box(page, closed)).toBeDisabled()
  await box(page, x).click()
  // At its edge, beside the picture that leads to the buyer.
  await box(page, y).click({ position: { x: 34, y: 22 } })
  // Closed for good meanwhile: its tick no longer counts.
  await cardOf(page, x).getByRole('button', { name: '确认不再加收尾款' }).click()
  await expect(page.getByText('确定不再对此订单的加收尾款吗？')).toBeVisible()
  await button(page, '确定').click()
  await says(page, '操作成功')

  await bar(page, '管理尾款').click()
  await button(page, '确定').click()
  await says(page, '金额不能小于0.01')
  await page.getByRole('textbox', { name: '每个订单收取' }).fill('3,5')
  await page.getByRole('textbox', { name: '尾款备注' }).fill('包装费')
  // Above the keyboard of a small phone.
  await page.setViewportSize({ width: 360, height: 300 })
  await expect(page.getByRole('textbox', { name: '尾款备注' })).toBeInViewport({ ratio: 0.9 })
  await expect(button(page, '确定')).toBeInViewport({ ratio: 1 })
  // In a dead spot nothing is sent, and nothing that was typed is lost.
  await page.context().setOffline(true)
  await button(page, '确定').click()
  await says(page, '网络中断')
  await page.context().setOffline(false)
  await button(page, '确定').dblclick()
  await says(page, '操作成功')
  await expect(bar(page, '管理尾款')).toHaveCount(0)
  const chargesOf = (order: GroupOrderRow) =>
    nodesOf(server.db, order.id).flatMap(({ type, amount, note }) => (type === 4 ? [[amount, note]] : []))
  expect([x, y].map(chargesOf)).toEqual([[], [[350, '包装费']]])
  await tab(page, '待补价').click()
  await expect(cardOf(page, y)).toContainText('¥3.50')
})

test('a charge whose answer got lost is made once, and no old list hides it', async ({
  openPhone,
  server,
  expectedErrors,
}) => {
  expectedErrors.push(/Failed to load resource/)
  const order = ordersIn(server, 'paid')[1]!
  const page = await openPhone({ as: leader, address: home })
  await openBackOffice(page)
  await button(page, '管理尾款').click()
  await tab(page, '已支付').click()
  await box(page, order).click()
  await bar(page, '管理尾款').click()
  await page.getByRole('textbox', { name: '每个订单收取' }).fill('3')
  server.faults.add({ path: 'groupon/additionallyCharge', drop: 'answer' })
  server.faults.add({ path: 'grouponOrder/select', drop: true, times: Infinity })
  await button(page, '确定').click()
  await expect(button(page, '重新加载')).toBeVisible()
  await expect(cards(page)).toHaveCount(0)
  server.faults.clear()
  await button(page, '重新加载').click()
  await expect(cards(page).first()).toBeVisible()
  expect(nodesOf(server.db, order.id).filter(({ type }) => type === 4)).toHaveLength(1)
})

test('a mark goes to the order it was meant for, and one that was added meanwhile stays', async ({
  openPhone,
  server,
}) => {
  const [one, other] = ordersIn(server, 'unpaid') as [GroupOrderRow, GroupOrderRow]
  const page = await openPhone({ as: leader, address: home })
  await openBackOffice(page)
  await button(page, '标记').first().click()
  await bar(page, '批量标记').click()
  await page.getByRole('textbox', { name: '标记内容' }).fill('先发')
  await button(page, '添加标记').click()
  await says(page, '请选择要操作的订单')

  await box(page, other).click()
  server.db(groupOrders).find(one.id)!.marks = [{ type: 1, content: '熟客' }]
  await cardOf(page, one).getByRole('button', { name: '标记' }).click()
  await page.getByRole('textbox', { name: '标记内容' }).last().fill('先发')
  await button(page, '添加标记').last().click()
  await says(page, '标记成功')
  await expect(cardOf(page, one)).toContainText('熟客')
  expect([one, other].map(({ id }) => server.db(groupOrders).find(id)!.marks.length)).toEqual([2, 0])

  // Back ends the mode, not the page.
  await page.goBack()
  await expect(bar(page, '批量标记')).toHaveCount(0)
  await expect(cardOf(page, one)).toBeVisible()
})

test('what was paid by code or asked for meanwhile is neither marked as paid nor cancelled by an old list', async ({
  openPhone,
  server,
}) => {
  const [one, other] = ordersIn(server, 'unpaid') as [GroupOrderRow, GroupOrderRow]
  for (const row of [one, other, groupBuyNamed(server.db, charms)]) row.paymentType = collection.ownCodes
  const page = await openPhone({ as: leader, address: home })
  await openBackOffice(page)
  const refused = () => says(page, '订单已变动，请核对后再试')

  await tab(page, '待支付').click()
  await button(page, '订单状态').click()
  for (const order of [one, other]) await box(page, order).click()
  // Another helper has charged more. The other one has been paid, which its leader is about to say.
  nodesOf(server.db, one.id)[0]!.amount += 500
  other.vouchers = [...other.vouchers, ownCode.payTypeOne!]
  const setAll = async () => {
    await bar(page, '批量修改').click()
    await page.getByRole('radio', { name: '已支付' }).click()
    await button(page, '确定').last().click()
  }
  await setAll()
  await refused()
  await expect(box(page, one)).not.toBeChecked()
  await expect(box(page, other)).toBeChecked()
  await setAll()
  await says(page, '操作成功')
  const { unpaid, paid, toDispatch, cancelled } = groupOrderState
  expect([one, other].map(({ status }) => status)).toEqual([unpaid, paid])

  // "待支付" is what the sheet begins with: one wrong tap would take back what has come, another ask for the rest.
  const rest = { type: paymentKind.rest, status: paymentState.later, amount: 875, discount: 0 }
  server.db(groupOrderNodes).add({ orderId: other.id, ...rest })
  await tab(page, '已支付').click()
  await button(page, '订单状态').click()
  await box(page, other).click()
  await bar(page, '批量修改').click()
  await button(page, '确定').last().click()
  await expect(page.getByText('其中1笔已付过款，确定改为“待支付”吗？')).toBeVisible()
  await button(page, '取消').last().click()
  await page.getByRole('radio', { name: '待补款' }).click()
  await button(page, '确定').last().click()
  await expect(page.getByText('其中1笔尾款还没有开始收取，确定改为“待补款”吗？')).toBeVisible()
  await button(page, '取消').last().click()
  await expect(page.getByText('将选中订单状态改为')).toBeVisible()
  await button(page, '取消').last().click()
  await page.goBack()
  const questions = { 待支付: '买家已付过款，确定改为“待支付”吗？', 待补款: '现在开始收取尾款¥8.75吗？' }
  for (const [state, question] of Object.entries(questions)) {
    await cardOf(page, other).getByRole('button', { name: '修改订单状态' }).click()
    await page.getByRole('option', { name: state }).click()
    await expect(page.getByText(question)).toBeVisible()
    await button(page, '取消').last().click()
  }
  expect(other.status).toBe(paid)
  await tab(page, '待支付').click()

  await cardOf(page, one).click()
  await expect(page.getByRole('heading', { name: '待支付' })).toBeVisible()
  await page.locator('.page-footer').getByRole('button', { name: '取消订单' }).click()
  await expect(page.getByText(/^取消后无法恢复/)).toBeVisible()
  one.vouchers = [ownCode.payTypeOne!]
  await Promise.all([settled(page.waitForRequest(/grouponOrder\/getOne/)), leaveAndReturn(page)])
  await button(page, '确定').click()
  await refused()
  expect(one.status).toBe(unpaid)
  // Meanwhile ¥5 more are due, and after that no more will be.
  nodesOf(server.db, one.id)[0]!.amount += 500
  one.additional = 1
  const setPaid = async () => {
    await button(page, '修改订单状态').click()
    await page.getByRole('option', { name: '已支付' }).click()
  }
  const isRead = readAgain(page, 'grouponOrder/getOne')
  await setPaid()
  await refused()
  await isRead
  one.vouchers = [...one.vouchers, ...other.vouchers]
  await setPaid()
  await expect(page.getByText(/^确认已收到¥[\d.]+吗？确认后不能改回$/)).toBeVisible()
  await button(page, '确定').click()
  await says(page, '修改成功')
  expect(one.status).toBe(toDispatch)

  // Nothing has changed since this time.
  await expect(page.getByRole('heading', { name: '待排发' })).toBeVisible()
  await page.locator('.page-footer').getByRole('button', { name: '取消订单' }).click()
  await button(page, '确定').click()
  await says(page, '取消成功')
  expect(one.status).toBe(cancelled)
})

test('a group-buy is ended once, after a question that counts the open orders', async ({ openPhone, server }) => {
  groupBuyNamed(server.db, charms).paymentType = collection.platform
  const waiting = ordersIn(server, 'unpaid').length + ordersIn(server, 'restDue').length
  const page = await openPhone({ as: leader, address: home })
  await openBackOffice(page)
  // Whatever was done without an answer shows all the same.
  for (const [name, path, next] of [
    ['下架拼团', 'suspendGroupon', '上架拼团'],
    ['上架拼团', 'startGroupon', '立即截团'],
  ] as const) {
    server.faults.add({ path: `groupon/${path}`, drop: 'answer' })
    await button(page, name).click()
    await button(page, '确定').last().click()
    await expect(button(page, next)).toBeEnabled()
  }
  await expect(button(page, '上架拼团')).toHaveCount(0)

  const end = async () => {
    await button(page, '立即截团').click()
    await expect(page.getByText(`您当前还有${waiting}笔【待支付/待补款】订单`)).toBeVisible()
  }
  await end()
  await button(page, '取消').last().click()
  expect(server.requests.of('groupon/endGroupon')).toHaveLength(0)
  await end()
  await button(page, '截团').dblclick()
  await says(page, '截团成功')
  await expect(button(page, '立即截团')).toBeDisabled()
  await expect(button(page, '下架拼团')).toBeDisabled()
  expect(server.requests.of('groupon/endGroupon')).toHaveLength(1)
  await button(page, '流团').click()
  await expect(page.getByText('确定要流此拼团吗？', { exact: true })).toBeVisible()
  await button(page, '取消').last().click()
  await page.goBack()
  await expect(page.locator('.group-item-car', { hasText: charms })).toContainText('已截团')
})

test('nobody is offered a step before it is known who they are', async ({ openPhone, server }) => {
  const page = await openPhone({ as: leader, address: home })
  await button(page, '切换管理').click()
  server.faults.add({ path: 'groupon/getOne', delay: 1500 })
  await page.locator('.group-item-car', { hasText: charms }).click()
  await expect(cards(page).first()).toBeVisible()
  const steps = page.getByRole('button', { name: /^(取消订单|确认收货|删除订单|提醒支付)$/ })
  await expect(steps).toHaveCount(0)
  await expect(button(page, '提醒支付').first()).toBeVisible()
})

test('a card opens its order, and only the picture on it its buyer', async ({ openPhone, server }) => {
  const helper = personNamed(server.db, '阿圆')
  const rights = server.db(groupHelpers).filter(({ userId }) => userId === helper.id)
  // No right to manage orders.
  for (const row of rights) row.auths = [0]
  const page = await openPhone({ as: helper.phone, address: home })
  await openBackOffice(page)
  const card = cardOf(page, ordersIn(server, 'paid')[0]!)
  await expect(card.locator('footer')).toBeEmpty()
  const picture = card.locator('.buyer-head button')
  await card.locator('.buyer-head b').click()
  await expect(page).toHaveURL(/OrderDetails/)
  await page.goBack()
  await picture.click()
  await expect(page).toHaveURL(/ViewDetails/)
})

test('each sees what their rights allow, and a member their own orders', async ({ openPhone, server }) => {
  const admin = await openPhone({ as: personNamed(server.db, '阿圆').phone, address: home })
  await openBackOffice(admin)
  await expect(button(admin, '订单状态')).toBeVisible()
  await expect(button(admin, '管理尾款')).toHaveCount(0)
  const { id } = groupBuyNamed(server.db, charms)
  const refused = await call(server, `groupon/endGroupon/${id}`, {}, personNamed(server.db, '阿圆').id)
  expect(refused).toMatchObject({ success: false, message: '无操作权限' })

  const page = await openPhone({ as: '13800138006', address: `/pages/ViewOrder/index?id=${id}` })
  await cards(page).first().getByRole('button', { name: '取消订单' }).click()
  await button(page, '确定').click()
  await says(page, '取消成功')
  await expect(cards(page).first()).toContainText('已取消')
  await tab(page, '已取消').click()
  await expect(cards(page)).toHaveCount(3)
})
