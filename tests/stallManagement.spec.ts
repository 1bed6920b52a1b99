import type { Page } from '@playwright/test'
import type { RunningServer } from '../server'
import { stallOrders } from '../server/stall/orders'
import { stallNamed } from '../server/stall/stalls'
import { call } from '../server/testing'
import { personNamed } from '../server/world/people'
import { stallOrderState, stallState } from '../src/utils/codes'
import { listen, me, says, topButton } from './support/steps'
import { expect, test } from './support/test'

const title = '林小满的抽屉'
const helper = '13800138010'

const orderAt = ({ db }: RunningServer, serialNo: number) =>
  db(stallOrders).filter((order) => order.stallId === stallNamed(db, title).id && order.serialNo === serialNo)[0]!
const cardOf = (page: Page, serialNo: number) => page.locator('.order-card', { hasText: `${serialNo}号` })

async function openStall(page: Page) {
  await topButton(page, '切换管理').click()
  await page.getByRole('tab', { name: '开摊中' }).click()
  await page.locator('.listing-card', { hasText: title }).click()
  await expect(page.locator('.top-item-car')).toContainText(title)
}

/** A browser without a camera takes what a code says. */
async function typeCode(page: Page, code: object | string) {
  await topButton(page, '输入内容').click()
  await page
    .getByRole('textbox')
    .last()
    .fill(typeof code === 'string' ? code : JSON.stringify(code))
  await topButton(page, '确定').click()
}

const home = '/pages/StallCenter/index'

test('an order is handed out once, whichever of two helpers scans its code, and both see it', async ({
  openPhone,
  server,
}) => {
  const [owner, other] = [await openPhone({ as: me, address: home }), await openPhone({ as: helper, address: home })]
  for (const page of [owner, other]) await openStall(page)
  const { id, code } = orderAt(server, 22)
  const shown = { orderType: 'StallOrder', id, code }

  await topButton(owner, '核销订单').click()
  await typeCode(owner, shown)
  await topButton(owner, '确定').dblclick()
  await says(owner, '22号核销成功')
  await expect(cardOf(owner, 22)).toContainText('待收货')
  expect(server.requests.of('boothOrder/verify')).toHaveLength(1)

  await expect(cardOf(other, 22)).toContainText('待核销')
  await topButton(other, '核销订单').click()
  await typeCode(other, shown)
  await topButton(other, '确定').click()
  await expect(other.getByRole('status')).toHaveText(/^该订单已于\d\d:\d\d核销$/)
  await expect(cardOf(other, 22)).toContainText('待收货')
})

test('ending a stall keeps what was changed on another phone, and only its owner can', async ({
  openPhone,
  server,
}) => {
  const admin = await openPhone({ as: helper, address: home })
  await openStall(admin)
  await expect(topButton(admin, '核销订单')).toBeVisible()
  await expect(topButton(admin, '结束摆摊')).toHaveCount(0)

  const page = await openPhone({ as: me, address: home })
  await openStall(page)
  const stall = stallNamed(server.db, title)
  const { id: userId } = personNamed(server.db, '林小满')
  await call(server, 'booth/update', { id: stall.id, title: '搬到二楼的抽屉' }, userId)
  await topButton(page, '结束摆摊').click()
  await topButton(page, '结束摆摊').click()
  await says(page, '已结束摆摊')
  expect(stall).toMatchObject({ title: '搬到二楼的抽屉', status: stallState.ended })
  await expect(page.locator('.listing-card', { hasText: '抽屉' })).toHaveCount(0)

  // The admin's page still offers it: refused, it shows how things are.
  await topButton(admin, '收摊').click()
  await topButton(admin, '确定').click()
  await says(admin, '摊位已结束，无法再次开摊收摊')
  await expect(admin.locator('.top-item-car')).toContainText('已结束')
  await expect(topButton(admin, '收摊')).toHaveCount(0)
})

test('a code of the next table is refused in the words of the server, and in no others', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: me, address: home })
  await openStall(page)
  const said = await listen(page)
  const { id, code } = server
    .db(stallOrders)
    .filter(({ stallId }) => stallId === stallNamed(server.db, '小熊掌柜的小摊').id)[0]!
  server.faults.add({ path: 'boothOrder/getOne', message: '服务繁忙', times: 2 })
  await topButton(page, '核销订单').click()
  await typeCode(page, { orderType: 'StallOrder', id, code })
  await topButton(page, '确定').click()
  await says(page, '这不是您摊位的订单，不能核销')
  await expect(page.getByRole('status')).toBeEmpty()
  // For the question, and to see how it stands.
  expect(server.requests.of('boothOrder/getOne')).toHaveLength(2)
  expect(await said()).toEqual(['这不是您摊位的订单，不能核销'])
})

test('goods that were handed out are so on the card, though nothing can be read', async ({ openPhone, server }) => {
  const page = await openPhone({ as: me, address: home })
  await openStall(page)
  const { id, code } = orderAt(server, 22)
  server.faults.add({ path: 'boothOrder/getOne', message: '服务繁忙', times: 2 })
  await topButton(page, '核销订单').click()
  await typeCode(page, { orderType: 'StallOrder', id, code })
  await topButton(page, '确定').click()
  await says(page, '核销成功')
  await expect(cardOf(page, 22)).toContainText('待收货')
})

test('the page for scanning takes no ticket and no phone number for an order', async ({ openPhone, server }) => {
  const { id: boothId } = stallNamed(server.db, title)
  const page = await openPhone({ as: me, address: `/pages/StallScanVerify/index?boothId=${boothId}` })
  await typeCode(page, 'https://cinema.example/ticket?code=12')
  await says(page, '未识别到核销信息')
  await expect(page.getByText('核销失败，请重试')).toBeVisible()

  await topButton(page, '手机号核销').click()
  const phone = page.getByPlaceholder('请输入手机号')
  await phone.fill('12800138000')
  await topButton(page, '确认核销').click()
  await says(page, '请输入正确的手机号')
  await phone.fill('138 0013 8001')
  await expect(phone).toHaveValue('13800138001')
  await topButton(page, '确认核销').click()
  await says(page, '未识别到核销信息')
  expect(server.requests.of('boothOrder/verify')).toHaveLength(0)

  const order = orderAt(server, 19)
  await topButton(page, '扫码').click()
  await typeCode(page, { orderType: 'StallOrder', id: order.id, code: order.code })
  await topButton(page, '确定').click()
  await says(page, '19号核销成功')
  await expect(page).toHaveURL(/StallOrderdetails.*stallId=/)
  expect(order.status).toBe(stallOrderState.verified)
})

test('a tab that is chosen far down the orders shows its own, from the first to the last', async ({ openPhone }) => {
  const page = await openPhone({ as: me, address: home })
  await openStall(page)
  await expect(cardOf(page, 23)).toBeVisible()
  const body = page.locator('.pellu-scroll-view').last()
  await body.evaluate((view) => view.scrollTo(0, 700))
  await page.getByRole('tab', { name: '待收货' }).last().click()
  await expect(page.getByText('16号')).toBeInViewport({ ratio: 1 })

  // A long list is drawn as far as somebody scrolls, to its end, and only where they are.
  await page.getByRole('tab', { name: '全部' }).last().click()
  await expect(async () => {
    await body.evaluate((view) => view.scrollTo(0, view.scrollHeight))
    await expect(page.locator('.order-card', { hasText: /^\s*1号/ })).toBeInViewport({ timeout: 500 })
  }).toPass()
  await expect(cardOf(page, 23)).toHaveCount(0)
  await body.evaluate((view) => view.scrollTo(0, 700))
  await expect(cardOf(page, 23)).toBeInViewport()
})
