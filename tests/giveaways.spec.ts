import type { Page } from '@playwright/test'
import type { RunningServer } from '../server'
import { lotteries, lotteryMembers } from '../server/world/lotteries'
import { people } from '../server/world/people'
import { button, me, pause, says, topButton } from './support/steps'
import { expect, test } from './support/test'

const list = '/pages/Thrusting/index'
const tab = (page: Page, name: string) => page.getByRole('tab', { name }).click()
const card = (page: Page, name: string) => page.locator('.giveaway-card', { hasText: name })
const badge = (page: Page) => page.locator('.join-badge')

const minute = 60_000

/** 林小满 gives something away for a minute. */
const give = (server: RunningServer, name: string) =>
  server.db(lotteries).add({
    userId: 1,
    name,
    quantity: 3,
    type: 0,
    conditionList: [],
    endTime: server.clock.now() + minute,
    status: 0,
  })

async function fillForm(page: Page, name: string) {
  await button(page, '发起抽送').click()
  await page.getByPlaceholder('请输入奖品名称').fill(name)
  await page.getByPlaceholder('请输入奖品数量').fill('2')
  await page.getByRole('button', { name: '开奖时间' }).click()
  await topButton(page, '确定').click()
  await page.getByRole('checkbox', { name: '已阅读并同意' }).click()
}

test('a giveaway is started once, and its creator finds it at once, but is not asked to join', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: me, address: list })
  await tab(page, '我发起的')
  await expect(card(page, '谷子收纳册三本')).toBeVisible()
  await tab(page, '我参与的')
  await fillForm(page, '签名板')

  const quantity = page.getByPlaceholder('请输入奖品数量')
  for (const wrong of ['1.5', '-3', '0']) {
    await quantity.fill(wrong)
    await topButton(page, '发起抽送').click()
    await says(page, '请输入奖品数量')
  }
  await quantity.fill('2')
  await page.getByRole('button', { name: '参与条件' }).click()
  for (const name of ['收藏', '点赞']) await page.getByRole('checkbox', { name }).click()
  await topButton(page, '确定').click()

  server.faults.add({ path: 'lottery/create', delay: 300 })
  await topButton(page, '发起抽送').dblclick()
  await expect(page).toHaveURL(/Thrusting\/index/)
  await tab(page, '我发起的')
  await expect(card(page, '签名板')).toContainText('点赞、收藏')
  expect(server.requests.of('lottery/create').map(({ body }) => body)).toMatchObject([
    { name: '签名板', quantity: '2', conditionList: [0, 2], agree: true },
  ])
  await card(page, '签名板').click()
  await expect(badge(page)).toHaveText('')
})

test('whoever leaves while a giveaway is sent stays in their list, which follows', async ({ openPhone, server }) => {
  const page = await openPhone({ as: me, address: list })
  await tab(page, '我发起的')
  await fillForm(page, '签名板')
  server.faults.add({ path: 'lottery/create', delay: 1000 })
  await topButton(page, '发起抽送').click()
  await page.goBack()
  await expect(card(page, '签名板')).toBeVisible()
  await expect(page).toHaveURL(/Thrusting\/index/)
})

test('whoever joins first keeps a giveaway open, and a list that failed loses nothing', async ({
  openPhone,
  server,
}) => {
  for (let count = 1; count <= 19; count++) give(server, `第${count}份礼物`)
  const page = await openPhone({ as: me, address: list })
  await tab(page, '我发起的')
  await expect(card(page, '第19份礼物')).toBeVisible()
  server.faults.add({ path: 'lottery/list', message: '请求失败' })
  await card(page, '第10份礼物').scrollIntoViewIfNeeded()
  await button(page, '加载失败，点击重试').click()
  await card(page, '第1份礼物').scrollIntoViewIfNeeded()
  const own = page.locator('.giveaway-card', { has: page.getByRole('button') })
  await expect(own).toHaveCount(server.db(lotteries).filter(({ userId }) => userId === 1).length)

  const { id: lotteryId } = server.db(lotteries).filter(({ name }) => name === '第19份礼物')[0]!
  const late = card(page, '第19份礼物')
  server.db(lotteryMembers).add({ lotteryId, userId: 15, status: 0 })
  await late.getByRole('button', { name: '取消' }).click()
  await button(page, '确定').click()
  await says(page, '有参与用户无法删除')
  await expect(late).toContainText('1人已参与')
  await expect(late).toContainText('自动开奖')
})

test('a double tap joins and does not ask to leave; after the draw the page shows who won', async ({
  openPhone,
  server,
}) => {
  const { id } = give(server, '限时礼物')
  const page = await openPhone({ as: '13800138001', address: `/pages/Thrusting/Detail?id=${id}` })
  await badge(page).dblclick()
  await says(page, '参与成功')
  await expect(badge(page)).toHaveText('取消参与')
  await expect(page.getByText('1人已参与')).toBeVisible()
  await expect(page.locator('.giveaway-members')).toContainText('青柠汽水')
  await expect(page.getByRole('dialog')).toHaveCount(0)

  server.clock.move(minute)
  await pause(page) // The button rests for a moment after it has turned into its opposite.
  await badge(page).click()
  await button(page, '确定').click()
  await expect(badge(page)).toHaveText('已开奖')
  await expect(page.getByText('恭喜你，中奖了')).toBeVisible()
  await expect(page.locator('.giveaway-members')).toContainText('中奖者青柠汽水')
})

test('hundreds of participants are there, but only those in sight are drawn', async ({ openPhone, server }) => {
  const { id: lotteryId } = give(server, '大礼物')
  const someone = server.db(people).find(2)!
  for (let count = 1; count <= 900; count++) {
    const { id: userId } = server.db(people).add({ ...someone, id: 5000 + count, name: `粉丝${count}` })
    server.db(lotteryMembers).add({ lotteryId, userId, status: 0 })
  }
  const page = await openPhone({ as: me, address: `/pages/Thrusting/Detail?id=${lotteryId}` })
  const members = page.locator('.giveaway-members li')
  // One more would lie over the button below.
  await expect(page.locator('.giveaway-members ul')).toHaveCount(2)
  await button(page, '查看全部').click()
  await button(page, '举报').scrollIntoViewIfNeeded()
  await expect(page.getByRole('button', { name: '粉丝900' })).toBeVisible()
  expect(await members.count()).toBeLessThan(80)
  await button(page, '收起').click()
  await expect(members).toHaveCount(6)
  await expect(page.getByRole('button', { name: '粉丝1', exact: true })).toBeVisible()
})

test.describe('without an answer', () => {
  test.use({ expectedErrors: [/ERR_EMPTY_RESPONSE/] })

  test('a giveaway that may have begun is found, and none begins twice', async ({ openPhone, server }) => {
    const page = await openPhone({ as: me, address: list })
    await tab(page, '我发起的')
    await expect(card(page, '谷子收纳册三本')).toBeVisible()
    await tab(page, '我参与的')
    await fillForm(page, '\u202D没有回音\u202C')
    server.faults.add({ path: 'lottery/create', drop: 'answer', times: Infinity })
    await topButton(page, '发起抽送').click()
    await says(page, '网络中断')
    server.faults.clear()
    await topButton(page, '发起抽送').click()
    await tab(page, '我发起的')
    await expect(card(page, '没有回音')).toHaveCount(1)

    // Another one of the same kind is its creator's own wish.
    await fillForm(page, '\u202D没有回音\u202C')
    server.faults.add({ path: 'lottery/create', drop: true })
    await topButton(page, '发起抽送').click()
    await says(page, '网络中断')
    await topButton(page, '发起抽送').click()
    await expect(card(page, '没有回音')).toHaveCount(2)
  })
})
