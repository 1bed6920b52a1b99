import { circleMembers, circles } from '../server/society/circles'
import { memberRole } from '../src/utils/codes'
import { button, me, pause, pumpkin, says, topButton } from './support/steps'
import { expect, test } from './support/test'

const circleHome = (id: number) => `/pages/circle/HomeCircle?id=${id}`

test('a circle that would not load asks nobody to join; joining then is one tap', async ({ openPhone, server }) => {
  server.faults.add({ path: 'circleGroup/getOne', message: '稍后再试' })
  const page = await openPhone({ as: me, address: circleHome(4) })
  await expect(button(page, '重新加载')).toBeVisible()
  await expect(button(page, '加入圈子')).toHaveCount(0)
  await button(page, '重新加载').click()
  await expect(button(page, '发布')).toHaveCount(0)

  const members = page.locator('dl div', { hasText: '成员' })
  await expect(members).toContainText('5')
  await button(page, '加入圈子').dblclick()
  await expect(button(page, '退出圈子')).toBeVisible()
  await expect(button(page, '发布')).toBeVisible()
  await expect(page.getByText('是否退出圈子？')).toHaveCount(0)
  expect(server.requests.of('circleOperate/applyAdd')).toHaveLength(1)
  await expect(members).toContainText('6')
  expect(server.requests.of('circleGroup/getOne')).toHaveLength(3)
})

test('an administrator keeps order in a circle, and loses the management when leaving it', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: '13800138027', address: circleHome(1) })
  const tab = page.getByRole('tab', { name: '圈子管理' })
  await tab.click()
  await expect(button(page, '发布')).toHaveCount(0)
  await button(page, '成员管理').click()
  await expect(page.locator('li', { hasText: '林小满' })).toBeVisible()
  await expect(page.locator('li', { hasText: '林小满' }).getByRole('button', { name: '移出' })).toHaveCount(0)

  const loud = page.locator('.place-members li', { hasText: '青柠汽水' })
  await loud.getByRole('button', { name: '禁言' }).click()
  await button(page, '7天').click()
  await button(page, '确定').click()
  await expect(loud.getByRole('button', { name: '禁言' })).toHaveCount(0)
  await page.getByRole('tab', { name: '已禁言' }).click()
  await expect(loud).toContainText('禁言时间: 7天')

  await button(page, '内容管理').click()
  const entry = page.locator('.moderation-log li', { hasText: '青柠汽水' })
  await entry.getByRole('button', { name: '解除禁言' }).dblclick()
  await says(page, '操作成功')
  await pause(page)
  await entry.getByRole('button', { name: '禁言' }).click()
  await button(page, '永久').click()
  await expect(entry.getByRole('button', { name: '解除禁言' })).toBeVisible()
  const [muted] = server.db(circleMembers).filter(({ placeId, userId }) => placeId === 1 && userId === 2)
  expect(muted!.mutedUntil).toBeGreaterThan(server.clock.now())

  await button(page, '退出圈子').click()
  await button(page, '确定').click()
  await expect(tab).toHaveCount(0)
  await expect(button(page, '加入圈子')).toBeVisible()
  await expect(page.getByTestId('feed-card').first()).toBeVisible()
})

test('a strip of eleven circles stays when one was left elsewhere; who belongs to none sees which there are', async ({
  openPhone,
  server,
}) => {
  const { id: _id, ...template } = server.db(circles).find(1)!
  const joined = server.db(circleMembers).filter(({ userId }) => userId === 1)
  const { id: _row, ...membership } = joined[0]!
  for (let number = joined.length + 1; number <= 11; number++) {
    const { id: placeId } = server.db(circles).add({ ...template, name: `同好 ${number}` })
    server.db(circleMembers).add({ ...membership, placeId, role: memberRole.member })
  }
  const page = await openPhone({ as: me, address: '/pages/circle/circle' })
  const strip = page.locator('.joined-circles ul')
  await expect(strip.locator('li')).toHaveCount(10)
  const { id } = server.db(circleMembers).filter(({ userId }) => userId === 1)[10]!
  server.db(circleMembers).remove(id)
  await strip.evaluate((element) => element.scrollTo({ left: element.scrollWidth }))
  // Fewer than before: what stood behind the one that left has moved up.
  await expect.poll(() => server.requests.of('circleGroup/myCircle').length).toBe(3)
  await pause(page)
  await expect(page).toHaveURL(/circle\/circle/)
  await expect(strip.locator('li')).toHaveCount(10)

  for (const row of server.db(circleMembers).filter(({ userId }) => userId === pumpkin.id)) {
    server.db(circleMembers).remove(row.id)
  }
  const stranger = await openPhone({ as: pumpkin.as })
  await stranger.getByRole('tab', { name: '发现', exact: true }).click()
  await topButton(stranger, '圈子').click()
  await expect(stranger).toHaveURL(/DiscoverCircle/)
  await stranger.goBack()
  await expect(stranger).toHaveURL(/home\/index/)
})

test('a post hidden on its own page leaves the circle for the list that brings it back; a deleted one is gone', async ({
  openPhone,
}) => {
  const page = await openPhone({ as: me, address: circleHome(1) })
  await page.getByRole('tab', { name: '圈子管理' }).click()
  await button(page, '隐藏管理').click()
  await expect(page.getByText('没有隐藏的动态')).toBeVisible()

  await page.getByRole('tab', { name: '最新' }).click()
  const card = (title: string) => page.getByTestId('feed-card').filter({ hasText: title })
  await card('谁的闹钟').click()
  await topButton(page, '隐藏此动态').click()
  await says(page, '已隐藏')
  await page.goBack()
  await expect(card('谁的闹钟')).toHaveCount(0)

  await card('周六集合点').click()
  await topButton(page, '更多').click()
  await topButton(page, '删除').click()
  await topButton(page, '确定').click()
  await says(page, '删除成功')
  await expect(card('周六集合点')).toHaveCount(0)

  await page.getByRole('tab', { name: '圈子管理' }).click()
  await page.locator('li', { hasText: '谁的闹钟' }).getByRole('button', { name: '取消隐藏' }).click()
  await expect(page.getByText('没有隐藏的动态')).toBeVisible()
})
