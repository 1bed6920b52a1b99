import { button, me, says } from './support/steps'
import { expect, test } from './support/test'

test('the window shows each open group-buy once, also after a page was lost', async ({ openPhone, server }) => {
  const page = await openPhone({ as: me, address: '/pages/group/index' })
  const rows = page.locator('.list-row')
  await expect(rows).toHaveCount(10)
  server.faults.add({ path: 'groupon/select', code: 400, message: '服务繁忙' })
  const end = () => rows.last().scrollIntoViewIfNeeded()
  await end()
  const retry = page.getByRole('button', { name: '加载失败，点击重试' })
  await expect(retry).toBeVisible()
  const asked = server.requests.of('groupon/select').length
  await rows.first().scrollIntoViewIfNeeded()
  await end()
  expect(server.requests.of('groupon/select')).toHaveLength(asked)
  await retry.click()
  await expect(rows).toHaveCount(20)
  await end()
  await expect(page.getByText('没有更多了')).toBeVisible()
  await expect(rows).toHaveCount(24)
  await expect(button(page, '购物车')).toBeInViewport()
  const titles = await rows.locator('h3').allTextContents()
  expect(new Set(titles).size).toBe(24)
  await expect(page.getByText('永久开团')).toBeVisible()
  expect(await page.locator('.group-tab').textContent()).not.toMatch(/null|undefined|NaN/)
})

test('a filter holds until another is confirmed, and stores have a window of their own', async ({
  openPhone,
  server,
}) => {
  // What was not there when the tab opened is asked for again when it is needed.
  server.faults.add({ path: 'tag/selectForGroupon', code: 400, message: '标签读取失败' })
  const page = await openPhone({ as: me, address: '/pages/group/index' })
  const rows = page.locator('.list-row')
  await expect(rows).toHaveCount(10)
  await button(page, '筛选').click()
  await button(page, '痛包').click()
  await button(page, '确定').click()
  await expect(rows).toHaveCount(2)
  await button(page, '筛选').click()
  await button(page, '清空').click()
  await page.mouse.click(190, 780)
  await expect(button(page, '清空')).toHaveCount(0)
  await expect(rows).toHaveCount(2)

  await page.getByRole('tab', { name: '店铺' }).click()
  await expect(rows.first()).toContainText('小满的谷子铺')
  await page.getByRole('tab', { name: '拼团' }).click()
  await expect(rows).toHaveCount(10)
  expect(server.requests.of('groupon/select').at(-1)!.body).toMatchObject({ tagId: null, sortType: 2, page: 1 })
})

test('a search is remembered, and a card opens the page where it is bought', async ({ openPhone }) => {
  const page = await openPhone({ as: me, address: '/pages/group/index' })
  await button(page, '搜索').click()
  const box = page.getByPlaceholder('请输入搜索内容')
  await box.fill('  ')
  await button(page, '搜索').last().click()
  await box.fill(' 徽章 ')
  await box.press('Enter')
  await expect(page).toHaveURL(/SearchGroup$/)
  await button(page, '搜索').last().click()
  await expect(page).toHaveURL(/SearchGroupResults/)
  await page.getByTestId('feed-card').filter({ hasText: '星海第三弹徽章拼团' }).first().click()
  await expect(page).toHaveURL(/GroupOrderdetails\/index\?groupId=1/)
  await page.goBack()
  await expect(page.locator('.shop-front')).toHaveCount(0)
  await page.goBack()
  await expect(page.locator('.search-history').getByRole('button', { name: '徽章' })).toBeVisible()
})

test('hot tags come by themselves once the line is back, and the next ten with a tap', async ({
  openPhone,
  server,
}) => {
  server.faults.add({ path: 'tag/select', drop: true })
  const page = await openPhone({ as: me, address: '/pages/group/SearchGroup' })
  const tags = page.locator('.hot-tags .tags button')
  await says(page, '网络中断')
  await expect(tags).toHaveCount(10)
  await expect(tags.first()).toHaveText('谷子')
  await button(page, '换一批').click()
  await expect(tags.first()).not.toHaveText('谷子')
  expect(server.requests.of('tag/select').map(({ body }) => (body as { page: number }).page)).toEqual([1, 1, 2])
})
