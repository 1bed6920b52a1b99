import type { Page } from '@playwright/test'
import type { RunningServer } from '../server'
import { stallOrders } from '../server/stall/orders'
import { stallCode } from '../server/stall/stallCode'
import { stallNamed } from '../server/stall/stalls'
import { stallTickets } from '../server/stall/tickets'
import { call } from '../server/testing'
import { personNamed } from '../server/world/people'
import { collection, queueState, stallState } from '../src/utils/codes'
import { button, leapErrors, me, says, topButton } from './support/steps'
import { expect, test } from './support/test'

const bear = '13800138024'
const lime = '13800138001'
const lemon = '13800138014'
const minute = 60_000

test.use({ expectedErrors: [leapErrors] })

const busyStall = ({ db }: RunningServer) => stallNamed(db, '小熊掌柜的小摊')
const ticket = (page: Page, number: number) =>
  page.locator('.queue-ticket').filter({ has: page.getByText(`${number}`, { exact: true }) })
const stateOf = ({ db }: RunningServer, serialNo: number) =>
  db(stallTickets).filter((row) => row.serialNo === serialNo)[0]!.status

test('the question names the number that was tapped, also when another has moved beneath the finger', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: bear, address: `/pages/StallManageQueues/index?id=${busyStall(server).id}` })
  // Twelve who have paid don't hide the one whose turn it is.
  await expect(ticket(page, 33)).toContainText('剩余 00:0')
  await expect(ticket(page, 33)).toBeInViewport({ ratio: 1 })

  await ticket(page, 21).getByRole('button', { name: '过号' }).click()
  await expect(page.getByText('21号，确定要过号吗？', { exact: true })).toBeVisible()
  const { orderId, userId } = server.db(stallTickets).filter(({ serialNo }) => serialNo === 21)[0]!
  const { data: code } = await call(server, `boothOrder/getOrderCode/${orderId}`, undefined, userId)
  await call(server, 'boothOrder/verify', code, personNamed(server.db, '小熊掌柜').id)
  await expect(ticket(page, 21)).toHaveCount(0)
  await button(page, '确定').click()
  await says(page, '订单已变动，请核对后再试')
  expect([21, 22].map((number) => stateOf(server, number))).toEqual([queueState.verified, queueState.paid])

  const next = server.db(stallTickets).filter(({ serialNo }) => serialNo === 22)[0]!
  server.db(stallOrders).find(next.orderId)!.paymentType = collection.ownCodes
  // For the length of a double tap nothing can be asked.
  await expect(async () => {
    await ticket(page, 22).getByRole('button', { name: '过号' }).click()
    await expect(page.getByText('22号，确定要过号吗？')).toBeVisible({ timeout: 500 })
  }).toPass()
  await expect(page.getByText('买家已付的款项请您自行退还')).toBeVisible()
  const show = server.faults.hold({ path: 'boothQueue/select', times: Infinity })
  await button(page, '确定').dblclick()
  await says(page, '已过号')
  // Until the line has answered it still stands there.
  await expect(ticket(page, 22).locator('[aria-busy="true"]')).toHaveText('过号')
  server.faults.clear()
  show()
  await expect(ticket(page, 22)).toHaveCount(0)
  await page.getByRole('tab', { name: '已过号' }).click()
  await expect(ticket(page, 22)).toContainText('已过号')
  expect(server.requests.of('boothQueue/passQueue')).toHaveLength(1)
})

test('the hall hears the number, and the seller whether it was heard', async ({ openPhone, server }) => {
  const page = await openPhone({
    as: bear,
    address: `/pages/StallManageQueues/index?id=${busyStall(server).id}`,
    prepare: (context) =>
      context.addInitScript(() => {
        speechSynthesis.speak = (spoken) => Object.assign(window, { spoken })
      }),
  })
  const end = (event: 'end' | 'error') =>
    page.evaluate((name) => {
      const { spoken } = window as unknown as { spoken: SpeechSynthesisUtterance }
      spoken.dispatchEvent(new Event(name))
      return spoken.text
    }, event)
  const callOut = (number: number) => ticket(page, number).getByRole('button', { name: '语音叫号' }).click()

  await callOut(21)
  await expect(page.getByText('正在播放')).toBeVisible()
  expect(await end('end')).toBe('请21号到摊位核销')
  await expect(page.getByText('空闲')).toBeVisible()

  await callOut(33)
  await expect(page.getByText('正在播放')).toBeVisible()
  expect(await end('error')).toBe('33号请上前')
  await says(page, '原生播报失败')
  await expect(page.getByText('空闲')).toBeVisible()
})

test('a buyer sees whose turn it is, and that it is theirs now', async ({ openPhone, server }) => {
  const page = await openPhone({
    as: lime,
    address: `/pages/StallQueueDetails/index?stallId=${busyStall(server).id}`,
    prepare: (context) => context.clock.install(),
  })
  const holder = page.locator('.queue-row.holder')
  await expect(page.locator('.ticket-head')).toContainText(/^34.*排队中/)
  await expect(holder).toContainText('33号')
  await expect(holder).toBeInViewport({ ratio: 1 })
  await expect(page.locator('.queue-row', { hasText: '我的' })).toBeInViewport({ ratio: 1 })

  server.clock.move(7 * minute)
  await page.clock.fastForward(7 * minute)
  await expect(holder).toContainText('34号')
  await expect(holder).toContainText(/剩余下单时间00:1[34]/)
  await expect(holder).toContainText('下单中')
  await expect(page.locator('.ticket-head')).toContainText('下单中')

  // Closed, it stops for everybody, and says so.
  const { id } = busyStall(server)
  const owner = personNamed(server.db, '小熊掌柜').id
  await call(server, `booth/close/${id}`, undefined, owner)
  await page.clock.fastForward(15_000)
  await expect(page.locator('.ticket-head')).toContainText('已收摊')
  await expect(holder).toHaveCount(0)
  await call(server, 'booth/update', { id, status: stallState.ended }, owner)
  await page.clock.fastForward(15_000)
  await expect(page.locator('.ticket-head')).toContainText('已结束')
  await expect(page.locator('.page-footer')).toContainText('--号')
})

test('a lost answer to a scan costs no second number, and a number is given back once', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: lemon, address: '/pages/StallCenter/index' })
  const scan = async (text: string) => {
    await button(page, '扫码下单').click()
    await button(page, '输入内容').click()
    await page.getByRole('dialog').getByRole('textbox').fill(text)
    await button(page, '确定').click()
  }
  await scan('{"id":1}')
  await says(page, '二维码无效')
  const code = { orderType: 'stall', ...stallCode(busyStall(server), server.clock.now()) }
  // The first scan has arrived, its answer has not.
  await call(server, 'booth/scanQrCode', code, personNamed(server.db, '柠檬不酸').id)
  await scan(JSON.stringify(code))
  await page.locator('.scanned-popup').getByRole('button', { name: '返回' }).click()
  await expect(page.locator('.queue-tiles')).toContainText('43')
  await button(page, '查看排号').click()

  await topButton(page, '取消排队').click()
  await button(page, '确定').dblclick()
  await says(page, '取消成功')
  await expect(page.locator('.page-footer')).toContainText('--号')
  await expect(topButton(page, '取消排队')).toBeDisabled()
  expect(server.requests.of('boothQueue/cancel')).toHaveLength(1)
  expect(server.db(stallTickets).filter(({ serialNo }) => serialNo > 42)).toHaveLength(1)
})

test('a stall that opens and closes moves through the tabs, once in each', async ({ openPhone }) => {
  const page = await openPhone({ as: me, address: '/pages/StallCenter/index' })
  const tab = (name: string) => page.getByRole('tab', { name, exact: true })
  const stall = page.locator('.listing-card', { hasText: '小满的徽章交换角' })
  await button(page, '切换管理').click()
  await tab('已收摊').click()
  await stall.getByRole('button', { name: '开摊' }).click()
  await expect(page.getByText('是否确认开摊？')).toBeVisible()
  await button(page, '确定').dblclick()
  await says(page, '开摊成功')
  await expect(stall).toHaveCount(0)

  await tab('开摊中').click()
  await expect(stall).toHaveCount(1)
  await stall.getByRole('button', { name: '收摊' }).click()
  await button(page, '确定').click()
  await says(page, '收摊成功')
  await expect(stall).toHaveCount(0)
  await tab('已收摊').click()
  await expect(stall).toHaveCount(1)
  await tab('全部').click()
  await expect(stall).toContainText('已收摊')
})
