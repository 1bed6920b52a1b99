import { ClubActionType, articleOrigin } from '../src/utils/codes'
import { articles } from '../server/posts/articles'
import { placeRecords } from '../server/society/placeLog'
import { belongs } from '../server/society/members'
import { societyMembers } from '../server/society/societies'
import { people } from '../server/world/people'
import { button, me, pause, pumpkin, says, scrollUntil, settled, topButton } from './support/steps'
import { expect, test } from './support/test'

const home = '/pages/Societies/SocietiesHome'
const ownerOfGoods = '13800138002'

test('two societies want one person: the first gets them, the other hears why not', async ({ openPhone, server }) => {
  const ask = (placeId: number, answer: string) =>
    server.db(placeRecords).add({
      originType: articleOrigin.society,
      placeId,
      actionType: ClubActionType.join,
      userId: pumpkin.id,
      answer,
      time: server.clock.now(),
    })
  ask(2, '第一枚吧唧')
  ask(1, '')

  const slow = await openPhone({ as: me, address: home })
  await slow.getByRole('tab', { name: '社团管理' }).click()
  await button(slow, '加入申请').click()
  const late = slow.locator('.join-request', { hasText: pumpkin.name })
  await expect(late).toBeVisible()

  const fast = await openPhone({ as: ownerOfGoods, address: home })
  await fast.getByRole('tab', { name: '社团管理' }).click()
  await button(fast, '加入申请').click()
  const request = fast.locator('.join-request', { hasText: pumpkin.name })
  await expect(request).toContainText('验证消息：第一枚吧唧')
  await request.getByRole('button', { name: '通过' }).click()
  await says(fast, '处理成功')
  await expect(request).toHaveCount(0)

  await late.getByRole('button', { name: '通过' }).click()
  await says(slow, '该用户已加入其他社团')
  await topButton(slow, '关闭').click()
  await expect(late).toHaveCount(0)
  await button(slow, '加入申请').click()
  await expect(slow.locator('.join-request', { hasText: '木木不困' })).toBeVisible()
  await expect(late).toHaveCount(0)
  expect(server.db(societyMembers).filter(({ userId }) => userId === pumpkin.id)).toHaveLength(1)
})

test('an owner answers every request without leaving the sheet, and finds everybody among the members', async ({
  openPhone,
  server,
}) => {
  const before = server.db(societyMembers).filter((member) => member.placeId === 1 && belongs(member)).length
  const waiting = server.db(placeRecords)
  for (const { id } of waiting.filter(({ actionType }) => actionType === ClubActionType.join)) waiting.remove(id)
  const { id: _id, ...somebody } = server.db(people).find(pumpkin.id)!
  const names = Array.from({ length: 13 }, (_, index) => `画友${String.fromCharCode(65 + index)}`)
  for (const name of names) {
    const { id: userId } = server.db(people).add({ ...somebody, name })
    const request = { originType: articleOrigin.society, placeId: 1, actionType: ClubActionType.join, userId }
    waiting.add({ ...request, time: server.clock.now() })
  }
  const page = await openPhone({ as: me, address: home })
  await page.getByRole('tab', { name: '社团管理' }).click()
  await button(page, '加入申请').click()
  await page.getByRole('tab', { name: '待处理' }).click()
  for (const name of names.reverse()) {
    const request = page.locator('.join-request', { hasText: name })
    await request.getByRole('button', { name: '通过' }).click()
    await expect(request).toHaveCount(0)
    await pause(page)
  }
  await expect(page.getByText('暂无新的申请')).toBeVisible()
  await button(page, '关闭').click()
  await expect(page.locator('dl div', { hasText: '成员' })).toContainText(`${before + names.length}`)
  await button(page, '全部').click()
  await scrollUntil(page.locator('.place-members li'), before + names.length)
})

test('who is muted and blacklisted stays barred until both are lifted; nobody bars the owner, but helpers may step back', async ({
  openPhone,
  server,
}) => {
  const [barred] = server
    .db(societyMembers)
    .filter(({ placeId, isBlack, mutedUntil }) => placeId === 1 && isBlack && mutedUntil > 0)
  const { name } = server.db(people).find(barred!.userId)!

  const page = await openPhone({ as: me, address: home })
  await button(page, '全部').click()
  await expect(page.locator('li', { hasText: '林小满' }).getByRole('button', { name: '移除' })).toHaveCount(0)

  // Muted before the last tab was ever opened: its first visit shows everybody who is barred.
  const loud = page.locator('li', { hasText: '青柠汽水' })
  await loud.getByRole('button', { name: '禁言' }).click()
  await button(page, '3天').click()
  await button(page, '确定').click()
  await expect(loud.getByRole('button', { name: '禁言' })).toHaveCount(0)
  await page.getByRole('tab', { name: '已禁言/拉黑' }).click()
  await expect(loud).toBeVisible()
  await pause(page)

  const row = page.locator('li', { hasText: name })
  await row.getByRole('button', { name: '解除' }).click()
  await expect(page.getByText('是否确认移除该成员的禁言？')).toBeVisible()
  await button(page, '确定').click()
  await expect(row.getByRole('button', { name: '解除' })).toHaveCount(0)
  await pause(page)
  await row.getByRole('button', { name: '移出' }).click()
  await expect(page.getByText('是否确认移除该成员的拉黑？')).toBeVisible()
  await button(page, '确定').click()
  await expect(row).toHaveCount(0)
  await page.getByRole('tab', { name: '全部' }).click()
  await expect(row).toBeVisible()
  await row.getByRole('button', { name: '移除' }).click()
  await expect(page.getByRole('dialog', { name })).toContainText('是否确认移除该成员？')

  const helper = await openPhone({ as: '13800138020', address: home })
  await button(helper, '全部').click()
  const other = helper.locator('li', { hasText: '云朵贩卖机' })
  await expect(other.getByRole('button', { name: '移除' })).toBeVisible()
  await expect(helper.locator('li', { hasText: '林小满' }).getByRole('button', { name: '移除' })).toHaveCount(0)

  await button(helper, '取消').click()
  await helper.getByRole('tab', { name: '社团管理' }).click()
  await helper.getByText('副社管理').first().click()
  await topButton(helper, '移除').click()
  await says(helper, '移除成功')
  await expect(helper.getByRole('tab', { name: '社团管理' })).toHaveCount(0)
  await helper.getByRole('button', { name: '返回' }).last().click()
  await expect(helper).not.toHaveURL(/SocietiesHome/)
})

test('the log under an impatient thumb: only the last tab, and a lifted step reaches the members', async ({
  openPhone,
  server,
}) => {
  const [hidden] = server.db(articles).filter(({ originId, isHidden }) => originId === 1 && isHidden)
  server.faults.add({ path: 'corporationMembers/select', message: '稍后再试' })
  const page = await openPhone({ as: me, address: home })
  await page.getByRole('button', { name: /重试/ }).click()
  await expect(page.locator('.society-members .preview li')).toHaveCount(4)
  await page.getByRole('tab', { name: '社团动态' }).click()
  await expect(page.getByTestId('feed-card').first()).toBeVisible()
  await page.getByRole('tab', { name: '社团管理' }).click()
  const goOn = server.faults.hold({ path: 'corporationApply/select' })
  const asked = page.waitForRequest(/corporationApply\/select/)
  await button(page, '动态管理').click()
  await page.getByRole('tab', { name: '禁言' }).click()
  await page.getByRole('tab', { name: '隐藏' }).click()
  const entries = page.locator('.moderation-log li')
  await expect(entries).toHaveCount(2)
  goOn()
  await settled(asked)
  await expect(entries).toHaveCount(2)
  const entry = entries.filter({ hasText: hidden!.title })
  await entry.getByRole('button', { name: '取消隐藏' }).click()
  await says(page, '取消成功')
  await expect(entry.getByRole('button')).toHaveCount(0)
  expect(server.db(articles).find(hidden!.id)).toMatchObject({ isHidden: false })
  await topButton(page, '关闭').click()
  await page.getByRole('tab', { name: '社团动态' }).click()
  await expect(page.getByTestId('feed-card').filter({ hasText: hidden!.title })).toBeVisible()
})

test('handing the society over takes the management away at once, also when it can’t be read again', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: me, address: home })
  await page.getByRole('tab', { name: '社团管理' }).click()
  await button(page, '转让社团').click()
  await page.locator('li', { hasText: '青柠汽水' }).getByRole('button', { name: '转让' }).click()
  server.faults.add({ path: 'corporation/myCorporation', message: '稍后再试' })
  await button(page, '确定').click()
  await says(page, '转让成功')
  await expect(page.getByRole('tab', { name: '社团管理' })).toHaveCount(0)
  await expect(page.getByRole('tab', { name: '热门' })).toHaveAttribute('aria-selected', 'true')
  await expect(page.getByTestId('feed-card').first()).toBeVisible()
  await expect(button(page, '已加入')).toBeVisible()
})
