import type { Page } from '@playwright/test'
import { dispatches } from '../server/groupBuy/dispatches'
import { payDispatch } from '../server/groupBuy/dispatching'
import { linesIn } from '../server/groupBuy/parcelGoods'
import { groupOrders } from '../server/groupBuy/orders'
import { call } from '../server/testing'
import { ownCode } from '../server/world/listings'
import { dispatchPayment, dispatchState } from '../src/utils/codes'
import { toFen } from '../src/utils/money'
import { button, me, says, topButton } from './support/steps'
import { expect, test } from './support/test'

const leader = '13800138003'
const deer = { as: '13800138006', id: 7 }
const rows = (page: Page) => page.locator('.dispatch-row')
const tab = (page: Page, name: string) => page.getByRole('tab', { name }).last()
const footer = (page: Page) => page.locator('.page-footer').last()

async function scan(page: Page, text: string) {
  await topButton(page, '扫描快递单号').click()
  await topButton(page, '输入内容').click()
  await page.getByPlaceholder('二维码或条形码里的文字').fill(text)
  await topButton(page, '确定').click()
  await expect(page.getByPlaceholder('二维码或条形码里的文字')).toHaveCount(0)
}

test('parcels go out one after another, each with its own carrier, and leave the list', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: leader, address: '/pages/sirdarHoarding/index' })
  await tab(page, '待收货').click()
  await tab(page, '待发货').click()
  await expect(rows(page)).toHaveCount(4)
  await page.setViewportSize({ width: 360, height: 480 })
  const second = rows(page).nth(1).getByRole('button', { name: '去发货' })
  await second.scrollIntoViewIfNeeded()
  const place = () =>
    page
      .locator('.page-frame .body')
      .last()
      .evaluate((body) => body.scrollTop)
  const before = await place()
  expect(before).toBeGreaterThan(0)
  const byCodes = server.db(dispatches).filter((row) => row.status === dispatchState.toShip && row.paymentType === 0)
  for (const parcel of byCodes) parcel.vouchers = [ownCode.payTypeOne!]

  await second.click()
  await button(page, '发货').click()
  await scan(page, 'QN-wrong')
  await expect(page.getByRole('button', { name: /快递公司/ })).toContainText('青鸟快递')
  // The right number, and its carrier is slow to come.
  server.faults.add({ path: 'logistics/getAllCompanies', delay: 500, times: 1 })
  await page.getByPlaceholder('请输入快递单号').fill(' BG/77?1 ')
  await button(page, '确定').dblclick()
  await expect(page.getByRole('heading', { name: '已发货' })).toBeVisible()
  const [sent, ...more] = server.requests.of('grouponDeliveryOrder/updateLogisticsInfo')
  expect(more).toEqual([])
  expect(sent!.body).toMatchObject({ logisticsNo: 'BG/77?1', logisticsCompany: 'BG' })
  const shipped = byCodes.find(({ logisticsNo }) => logisticsNo === 'BG/77?1')!
  expect(shipped.payStatus).toBe(dispatchPayment.paid)

  await page.goBack()
  await expect(rows(page)).toHaveCount(3)
  expect(Math.abs((await place()) - before)).toBeLessThan(2)
  await tab(page, '待收货').click()
  await rows(page).filter({ hasText: '商家已发货' }).getByRole('button', { name: '查看物流' }).click()
  await expect(page.locator('.timeline')).toContainText('商家已发货，等待揽收')
  await expect(page.getByText('BG/77?1', { exact: true }).last()).toBeVisible()
})

test('a parcel that was called off meanwhile is not shipped, and its goods are in stock again, once', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: leader, address: '/pages/sirdarHoarding/index' })
  await tab(page, '待发货').click()
  // A proof is there already.
  await rows(page).filter({ hasText: '阿圆' }).getByRole('button', { name: '去发货' }).click()
  await button(page, '提醒支付').click()
  await expect(page.getByText('买家已上传付款凭证，确定没有收到款项吗？')).toBeVisible()
  await button(page, '取消').click()
  await page.goBack()
  const parcel = rows(page).filter({ hasText: '小鹿' })
  const dispatch = server.db(dispatches).filter((row) => row.userId === deer.id && row.status === dispatchState.toShip)[0]! // prettier-ignore
  await parcel.getByRole('button', { name: '取消排发' }).click()
  await expect(page.getByText('确定要取消排发吗？')).toBeVisible()
  await button(page, '取消').click()

  await parcel.getByRole('button', { name: '去发货' }).click()
  await button(page, '发货').dblclick()
  await expect(page.getByText('还没有收到¥10.90的付款凭证，发货后视为已付，确定发货吗？')).toBeVisible()
  await button(page, '确定').click()
  await page.getByPlaceholder('请输入快递单号').fill('BG1')
  expect((await call(server, `grouponDeliveryOrder/cancel/${dispatch.id}`, {}, deer.id)).message).toBe('取消成功')
  await button(page, '确定').click()
  await says(page, '该排发已取消，不能发货')
  await expect(footer(page)).toContainText('删除')
  expect([dispatch.status, server.requests.of('grouponDeliveryOrder/cancel').length]).toEqual([4, 1])

  await page.goBack()
  await expect(parcel).toHaveCount(0)
  const another = rows(page).filter({ hasText: '小明明' })
  const { id, userId } = server.db(dispatches).filter((row) => row.userId === 5 && row.status === dispatchState.toShip)[0]! // prettier-ignore
  await expect(another).toHaveCount(1)
  await call(server, `grouponDeliveryOrder/cancel/${id}`, {}, userId)
  await another.getByRole('button', { name: '取消排发' }).click()
  await button(page, '确定').click()
  await says(page, '该排发已取消')
  await expect(another).toHaveCount(0)
  await tab(page, '按团员').click()
  const stock = page.locator('.stock-card', { hasText: '小鹿' })
  await expect(stock.getByText('水母徽章')).toHaveCount(2)
})

test('both phones tell the same sum for a parcel, and when it went back', async ({ openPhone, server }) => {
  const parcel = server
    .db(dispatches)
    .filter((row) => row.userId === deer.id && row.status === dispatchState.unpaid)[0]!
  const { id } = parcel
  const [seller, buyer] = [
    await openPhone({ as: leader, address: `/pages/sirdarHoarding/StockpileDetails?id=${id}` }),
    await openPhone({ as: deer.as, address: `/pages/MyHoarding/StockpileDetails?id=${id}` }),
  ]
  await expect(seller.locator('.dispatch-sums')).toContainText(/囤货费：12.*需付：15\.1$/)
  await expect(buyer.locator('.dispatch-sums')).toContainText('需付：15.1')
  await expect(seller.getByText('囤货费¥')).toHaveCount(1)
  await button(seller, '提醒支付').click()
  await says(seller, '已发送提醒')

  payDispatch(server, parcel, toFen(15.1))
  await call(server, `grouponDeliveryOrder/cancel/${id}`, {}, deer.id)
  for (const page of [seller, buyer]) {
    await page.reload()
    await expect(page.locator('.dispatch-sums')).toContainText('已退款：15.1')
  }
})

test('members are reminded of the orders that are ticked, and theirs become one', async ({ openPhone, server }) => {
  const page = await openPhone({ as: leader, address: '/pages/sirdarHoarding/index' })
  const lists = () => server.requests.filter(({ path }) => /owner|ForGrouponOwner/i.test(path))
  await expect.poll(() => lists().length).toBe(7)
  const stock = page.locator('.stock-card', { hasText: '月海立牌拼团' })
  await stock.getByRole('button', { name: '提醒排发' }).click()
  await says(page, '请选择要提醒的订单')
  await stock.getByRole('checkbox', { name: '全选' }).click()
  await stock.getByRole('checkbox').first().click()
  await expect(stock.getByRole('checkbox', { name: '全选' })).not.toBeChecked()
  await stock.getByRole('button', { name: '提醒排发' }).dblclick()
  await says(page, '提醒排发成功')
  const [reminder, ...more] = server.requests.of('grouponDeliveryOrder/remindUserDelivery')
  expect([more, (reminder!.body as { orderIds: unknown[] }).orderIds.length]).toEqual([[], 4])

  const merging = await openPhone({ as: leader, address: '/pages/MergeOrders/index' })
  const whole = (name: string) => merging.getByRole('checkbox', { name: `选择${name}的所有订单` })
  await button(merging, '合并所选订单').click()
  await says(merging, '请选择要合并的订单')
  await whole('小鹿').click()
  await whole('阿圆').click()
  const merge = async () => {
    await button(merging, '合并所选订单').click()
    await button(merging, '确定').click()
  }
  await merge()
  await says(merging, '仅支持同一账户的订单合并')
  await expect(whole('小鹿')).toBeChecked()
  await whole('阿圆').click()
  // One of them has been asked for, and only waits for its freight to be paid.
  const packed = server
    .db(dispatches)
    .filter((row) => row.userId === deer.id && row.status === dispatchState.unpaid)[0]!
  const { orderNo } = server.db(groupOrders).find(linesIn(server.db, packed)[0]!.orderId)!
  await merging.getByRole('checkbox', { name: orderNo }).click()
  await merge()
  await says(merging, '合并成功')
  await expect(whole('小鹿')).not.toBeChecked()
  await expect(merging.locator('.stock-card', { hasText: '小鹿' })).toContainText('订单2个')
  expect(server.db(groupOrders).filter(({ type }) => type === 3)).toHaveLength(1)

  // Some servers send an empty list as nothing.
  const body = { code: 200, success: true, message: '', data: null }
  server.faults.add({ path: 'grouponPendingDelivery/ownerSelectByUser', body })
  await merging.reload()
  await expect(merging.getByText('还没有囤货的订单')).toBeVisible()
})

test('a parcel can be followed without its carrier’s name, but not without any', async ({ openPhone, server }) => {
  const parcel = server.db(dispatches).filter((row) => row.ownerId === 4 && row.status === dispatchState.shipped)[0]!
  parcel.logisticsCompany = 'ZZ'
  const page = await openPhone({ as: leader, address: `/pages/sirdarHoarding/StockpileDetails?id=${parcel.id}` })
  await page.locator('.tracking-card').click()
  await expect(page.locator('.timeline li')).toHaveCount(3)
  const other = await openPhone({ as: me })
  await other.goto('/#/pages/LogisticsDetail/index?id=BG1')
  await says(other, '参数错误')
  await expect(other).toHaveURL(/home/)
})
