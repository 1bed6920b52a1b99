import type { Page } from '@playwright/test'
import type { RunningServer } from '../server'
import { sampleOrderId } from '../server/stall/sampleOrders'
import { stallOrders } from '../server/stall/orders'
import { stalls } from '../server/stall/stalls'
import { stallTickets } from '../server/stall/tickets'
import { call } from '../server/testing'
import { ownCode } from '../server/world/listings'
import { people } from '../server/world/people'
import { collection, queueState, stallOrderState, stallPayment } from '../src/utils/codes'
import {
  addPicture,
  button,
  che,
  connected,
  leapErrors,
  leaveAndReturn,
  me,
  readAgain,
  says,
  topButton,
} from './support/steps'
import { expect, test } from './support/test'

const [drawer, bears] = ['林小满的抽屉', '小熊掌柜的小摊']
const [lime, deer] = ['13800138001', '13800138006']
const { unpaid, toVerify, passed } = stallOrderState
const minute = 60_000
const moved = '订单已变动，请核对后再试'

const orderOf = ({ db }: RunningServer, serialNo: number, stall = drawer) =>
  db(stallOrders).find(sampleOrderId(stall, serialNo))!
const card = (page: Page, serialNo: number) => page.locator('.order-card', { hasText: `${serialNo}号` })
const inCard = (page: Page, serialNo: number, name: string) =>
  card(page, serialNo).getByRole('button', { name, exact: true })
const tab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true }).last()

/** From a seller's own stalls to the page of one. */
async function manage(page: Page, stall = drawer) {
  await button(page, '切换管理').click()
  await tab(page, '开摊中').click()
  await page.getByText(stall).first().click()
  await expect(page).toHaveURL(/ManageStall/)
}

/** As if the camera had read it. */
async function scan(page: Page, text: string) {
  await button(page, '输入内容').click()
  await page.getByPlaceholder('二维码或条形码里的文字').fill(text)
  await topButton(page, '确定').click()
}

test('the code that is scanned is handed out, and both phones show it', async ({ openPhone, server }) => {
  const buyer = await openPhone({ as: lime, address: '/pages/StallAllOrders/index' })
  await inCard(buyer, 19, '核销码').click()
  await expect(buyer.locator('.qr-code')).toBeVisible()

  const seller = await openPhone({ as: me, address: '/pages/StallCenter/index' })
  await manage(seller)
  // From the card of another order: nobody looks for the right one in a crowd.
  await inCard(seller, 22, '核销').click()
  const { id, code } = orderOf(server, 19)
  await scan(seller, JSON.stringify({ orderType: 'StallOrder', id, code }))
  await expect(seller.getByText(/^19号，请确认/)).toBeVisible()
  await button(seller, '确定').click()
  await says(seller, '19号核销成功')
  await expect(card(seller, 19)).toContainText('待收货')
  await expect(card(seller, 22)).toContainText('待核销')

  await button(buyer, '关闭').click()
  await inCard(buyer, 19, '确认收货').dblclick()
  await button(buyer, '确定').click()
  await says(buyer, '已确认收货')
  await expect(card(buyer, 19)).toContainText('已完成')
  expect(server.requests.of('boothOrder/finish')).toHaveLength(1)
})

test('a code is only ever that of its own order, and stays without a network', async ({ openPhone, server }) => {
  const page = await openPhone({ as: lime, address: '/pages/StallAllOrders/index' })
  const code = page.locator('.qr-code path')
  await inCard(page, 19, '核销码').click()
  const first = await code.getAttribute('d')
  await button(page, '关闭').click()

  server.faults.add({ path: 'boothOrder/getOrderCode', message: '稍后再试' })
  await inCard(page, 18, '核销码').click()
  await expect(button(page, '重新获取')).toBeVisible()
  await expect(code).toHaveCount(0)
  await button(page, '关闭').click()
  await inCard(page, 19, '核销码').click()
  await expect(code).toHaveAttribute('d', first!)
})

test('what was paid in the meantime is not cancelled with the unpaid ones', async ({ openPhone, server }) => {
  const seller = await openPhone({ as: me, address: '/pages/StallCenter/index' })
  await manage(seller)
  await expect(card(seller, 20)).toContainText('待支付')
  orderOf(server, 20).status = toVerify
  await inCard(seller, 20, '取消订单').click()
  await button(seller, '确定').click()
  await expect(card(seller, 20)).toContainText('待核销')
  expect(server.requests.of('boothOrder/cancel')).toEqual([])
})

test('a number is passed over once, after a question', async ({ openPhone, server }) => {
  const helper = await openPhone({ as: che.as, address: '/pages/StallCenter/index' })
  await manage(helper, bears)
  const pass = inCard(helper, 32, '过号')
  await pass.click()
  await button(helper, '取消').click()
  expect(orderOf(server, 32, bears).status).toBe(toVerify)
  await pass.click()
  await expect(helper.getByText('32号，确定要过号吗？')).toBeVisible()
  // A proof comes while the question stands there.
  orderOf(server, 32, bears).vouchers = [ownCode.payTypeOne!]
  const isRead = readAgain(helper, 'boothOrder/getOne')
  await button(helper, '确定').click()
  await says(helper, moved)
  await isRead
  await pass.click()
  await button(helper, '确定').dblclick()
  await says(helper, '已过号')
  await expect(card(helper, 32)).toContainText('已过号')
  await expect(pass).toHaveCount(0)
  expect(orderOf(server, 32, bears).status).toBe(passed)

  // What went back to the buyer is no income.
  await card(helper, 32).locator('.goods-line').first().click()
  await expect(helper.getByText('原路退回').last()).toBeVisible()
  await expect(helper.locator('.payment-rows')).toContainText('需付')
  await expect(helper.locator('.payment-rows')).not.toContainText('实收')
})

test('two helpers mark one order, and its buyer reads only what is for them', async ({ openPhone, server }) => {
  const { id } = orderOf(server, 19)
  const page = await openPhone({ as: che.as, address: '/pages/StallCenter/index' })
  await manage(page)
  await expect(card(page, 19)).toBeVisible()
  await call(server, 'boothOrder/updateMark', { id, markContent: JSON.stringify([{ type: 0, content: '先发' }]) }, 1)

  await inCard(page, 19, '标记').click()
  await page.getByText('隐私标记', { exact: true }).click()
  await page.getByPlaceholder('请输入标记内容').fill('易碎')
  await button(page, '添加标记').click()
  await says(page, '标记成功')
  await expect(card(page, 19)).toContainText('先发')
  await expect(card(page, 19)).toContainText('易碎')

  const buyer = await openPhone({ as: lime, address: `/pages/StallOrderDetail/index?id=${id}` })
  await expect(buyer.getByText('先发')).toBeVisible()
  const { data } = await call<{ markContent: string }>(server, `boothOrder/getOne/${id}`, {}, 2)
  expect(data.markContent).not.toContain('易碎')
})

test.describe('by a clock that is half an hour fast', () => {
  test.use({ expectedErrors: [leapErrors] })

  test('an order can still be paid', async ({ openPhone, server }) => {
    const page = await openPhone({
      as: deer,
      address: `/pages/StallOrderDetail/index?id=${orderOf(server, 20).id}`,
      prepare: (context) => context.clock.install({ time: Date.now() + 25.5 * minute }),
    })
    const pay = page.getByRole('button', { name: /^继续支付/ })
    await expect(pay).toHaveText(/剩余00:/)
    const left = Number(/\d+$/.exec(await pay.innerText()))
    // Not much longer, or its next question would time out.
    await page.clock.runFor((left + 2) * 1000)
    // Read once more, the server says that it waits.
    await expect(pay).toHaveText('继续支付')
    const asked = server.requests.of('boothOrder/getOne').length
    await page.clock.runFor(5000)
    expect(server.requests.of('boothOrder/getOne')).toHaveLength(asked)
    await pay.click()
    await button(page, '支付成功').click()
    await says(page, '支付成功')
    await expect(page.getByRole('heading', { name: '待核销' })).toBeVisible()
  })
})

test('an order from a line waits for its money only as long as the turn lasts', async ({ openPhone, server }) => {
  const order = orderOf(server, 32, bears)
  // Their turn began 13 minutes ago.
  server.db(stallTickets).filter(({ orderId }) => orderId === order.id)[0]!.status = queueState.ordered
  Object.assign(order, { status: unpaid, payStatus: stallPayment.due, time: server.clock.now() })
  const { phone } = server.db(people).find(order.userId)!
  const page = await openPhone({ as: phone, address: `/pages/StallOrderDetail/index?id=${order.id}` })
  await expect(page.getByRole('button', { name: /^继续支付/ })).toHaveText(/剩余0[0-2]:/)
})

test('an order gives way to a refusal only when it is repeated: the server may be busy', async ({
  openPhone,
  server,
}) => {
  const { id } = orderOf(server, 20)
  const page = await openPhone({ as: deer, address: `/pages/StallOrderDetail/index?id=${id}` })
  await expect(page.getByText('20号')).toBeVisible()
  const asked = () => server.requests.of('boothOrder/getOne').length
  const reread = async (times: number) => {
    server.faults.add({ path: 'boothOrder/getOne', message: '系统繁忙', times })
    const before = asked()
    await leaveAndReturn(page)
    await expect.poll(() => asked() - before).toBe(2)
  }
  await reread(1)
  await expect(page.getByText('20号')).toBeVisible()
  await reread(2)
  await expect(button(page, '重新加载')).toBeVisible()
})

test('a refund that was lost is asked for once', async ({ openPhone, server }) => {
  const order = orderOf(server, 19)
  Object.assign(order, { status: passed, payStatus: stallPayment.refundLost })
  const page = await openPhone({ as: lime, address: `/pages/StallOrderDetail/index?id=${order.id}` })
  await button(page, '申请退款').dblclick()
  await says(page, '申请成功，退款将在1~3个工作日内原路返回')
  await expect(button(page, '申请退款')).toHaveCount(0)
  expect(server.requests.of('boothOrder/refundAgain')).toHaveLength(1)
})

test('who collects by own codes sets an order paid, and an old page does not undo it', async ({
  openPhone,
  server,
}) => {
  const order = orderOf(server, 20)
  order.paymentType = collection.ownCodes
  const [owner, helper] = await Promise.all(
    [me, che.as].map(async (as) => {
      const page = await openPhone({ as, address: '/pages/StallCenter/index' })
      await manage(page)
      return page
    }),
  )
  const set = async (page: Page, state: string) => {
    await inCard(page, 20, '修改订单状态').click()
    // The second half reaches no other card.
    await page.getByRole('option', { name: state }).dblclick()
  }
  await expect(card(helper!, 20)).toContainText('待支付')
  await set(owner!, '待核销')
  await expect(owner!.getByText(/^确认已收到¥[\d.]+吗？确认后不能改回$/)).toBeVisible()
  await button(owner!, '取消').click()
  expect(order.status).toBe(unpaid)
  await set(owner!, '待核销')
  await button(owner!, '确定').click()
  await says(owner!, '操作成功')
  await set(helper!, '待支付')
  await says(helper!, moved)
  await expect(card(helper!, 20)).toContainText('待核销')
  expect(order.status).toBe(toVerify)

  // A proof comes while the question stands there.
  const cancel = inCard(helper!, 20, '取消订单')
  await cancel.click()
  await expect(helper!.getByText(/^取消后无法恢复/)).toBeVisible()
  order.vouchers = [ownCode.payTypeOne!]
  const isRead = readAgain(helper!, 'boothOrder/getOne')
  await button(helper!, '确定').click()
  await says(helper!, moved)
  await isRead
  await cancel.click()
  await button(helper!, '确定').click()
  await says(helper!, '取消成功')
})

test('nobody pays to a code any more once their seller has ended the stall', async ({ openPhone, server }) => {
  const order = orderOf(server, 20)
  order.paymentType = collection.ownCodes
  Object.assign(server.db(stalls).find(order.stallId)!, ownCode)
  const buyer = await openPhone({ as: deer, address: `/pages/StallOrderDetail/index?id=${order.id}` })
  await connected(server, order.userId)
  await button(buyer, '继续支付').click()
  await button(buyer, '查看第1张收款码').click()
  const viewer = buyer.getByRole('dialog', { name: '图片预览' })
  await expect(viewer).toBeVisible()

  const seller = await openPhone({ as: me, address: '/pages/StallCenter/index' })
  await manage(seller)
  await topButton(seller, '结束摆摊').click()
  await topButton(seller, '结束摆摊').click()
  await says(seller, '已结束摆摊')
  await says(buyer, '订单已取消，如已付款，请联系摊主')
  await expect(viewer).toHaveCount(0)
  await expect(button(buyer, '已付款，去上传凭证截图')).toHaveCount(0)
  await expect(buyer.getByText('如已付款，请联系摊主').first()).toBeVisible()
})

test('a buyer is asked for words and proofs only while they still reach the seller', async ({ openPhone, server }) => {
  const order = orderOf(server, 20)
  const page = await openPhone({ as: deer, address: `/pages/StallOrderDetail/index?id=${order.id}` })
  const [pencil, tile] = [button(page, '修改备注'), button(page, '添加图片')]
  await expect(pencil).toBeVisible()
  await expect(tile).toHaveCount(0)

  order.paymentType = collection.ownCodes
  await page.reload()
  await expect(tile).toBeVisible()
  await expect(pencil).toHaveCount(0)
  // The seller has found the money on their phone.
  order.status = toVerify
  await addPicture(page, '添加图片')
  await says(page, '订单待核销，不能修改付款凭证')
  await expect(tile).toHaveCount(0)
})
