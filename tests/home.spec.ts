import { finger, me, pause, says } from './support/steps'
import { expect, test } from './support/test'

test('a failed page of the feed is asked for again, and nothing is skipped', async ({ openPhone, server }) => {
  const page = await openPhone({ as: me })
  const cards = page.getByTestId('feed-card')
  await expect(cards.first()).toBeVisible()
  server.faults.add({ path: 'article/selectArticleByLike', success: false, message: '忙不过来了' })
  await page.locator('.scrolling-feed').evaluate((list) => list.scrollTo(0, list.scrollHeight))
  await page.getByText('加载失败，点击重试').first().click()
  await expect.poll(() => cards.count()).toBeGreaterThanOrEqual(20)
  const pages = server.requests.of('article/selectArticleByLike').map((call) => (call.body as { page: number }).page)
  expect(pages.slice(0, 3)).toEqual([1, 2, 2])
})

test('a refresh that comes late leaves the cards to whoever has read on; a tap from there brings what is new', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: me })
  await page.getByRole('tab', { name: '关注', exact: true }).click()
  const feed = page.locator('.scrolling-feed')
  const cards = page.getByTestId('feed-card')
  const screensDown = () => feed.evaluate((list) => list.scrollTop / list.clientHeight)
  await expect(async () => {
    await feed.evaluate((list) => list.scrollTo(0, list.scrollHeight))
    await expect(page.getByText('没有更多了')).toBeVisible({ timeout: 500 })
  }).toPass()

  const path = 'article/getMyAttentionArticleList'
  const answer = server.faults.hold({ path })
  await page.getByRole('button', { name: '主页' }).click()
  await expect.poll(screensDown).toBe(0)
  await feed.evaluate((list) => list.scrollTo(0, 2.5 * list.clientHeight))
  answer()
  await expect(page.getByText('刷新中...')).toHaveCount(0)
  expect(await screensDown()).toBeGreaterThan(2)

  await page.route(`**/${path}`, async (route) => {
    const envelope = await (await route.fetch()).json()
    await route.fulfill({ json: { ...envelope, data: [{ ...envelope.data[0], id: 999, title: '刚刚发布' }] } })
  })
  await page.getByRole('button', { name: '主页' }).click()
  await expect(cards.filter({ hasText: '刚刚发布' })).toBeInViewport()
})

test('pictures that the network lost come by themselves', async ({ openPhone, server, expectedErrors }) => {
  expectedErrors.push(/status of 500/)
  server.faults.add({ path: '/app/pictures', status: 500, times: Infinity })
  const page = await openPhone({ as: me })
  const covers = page.locator('.content-car .picture img')
  const widths = () => covers.evaluateAll((images) => images.map((image) => (image as HTMLImageElement).naturalWidth))
  await expect(page.locator('.content-car .missing').first()).toBeVisible()
  server.faults.clear()
  await expect.poll(async () => Math.min(...(await widths()))).toBeGreaterThan(0)
  await expect(covers.first()).toBeVisible()
  await expect(page.locator('.content-car .missing')).toHaveCount(0)
})

test('whoever comes to the end of the feed again after a failure gets the next page without a tap', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: me })
  const cards = page.getByTestId('feed-card')
  await expect(cards.first()).toBeVisible()
  server.faults.add({ path: 'article/selectArticleByLike', success: false, message: '忙不过来了' })
  const feed = page.locator('.scrolling-feed')
  const asked = () => server.requests.of('article/selectArticleByLike').length
  await feed.evaluate((list) => list.scrollTo(0, list.scrollHeight))
  await expect(page.getByText('加载失败，点击重试')).toBeVisible()
  await pause(page) // Resting at the end asks for nothing.
  expect(asked()).toBe(2)
  await feed.evaluate((list) => list.scrollBy(0, -300))
  await expect(page.getByText('加载失败，点击重试')).not.toBeInViewport()
  await feed.evaluate((list) => list.scrollTo(0, list.scrollHeight))
  await expect.poll(() => cards.count()).toBeGreaterThanOrEqual(20)
})

test('the heart on a card likes once, and the post and its card agree', async ({ openPhone, server }) => {
  const page = await openPhone({ as: me })
  const card = page.getByTestId('feed-card').first()
  const heart = card.getByRole('button', { name: '点赞' })
  const before = Number(await heart.textContent())
  let answer!: (value?: unknown) => void
  server.faults.add({ path: 'articleInteract/likeArticle', until: new Promise((resolve) => (answer = resolve)) })
  await heart.dblclick()
  // On a slow line whoever sees nothing taps again.
  await expect(heart).toHaveAttribute('aria-busy', 'true')
  await heart.click()
  await expect(heart).toHaveText(String(before))
  answer()
  await expect(card.getByRole('button', { name: '取消点赞' })).toHaveText(String(before + 1))
  await expect(card.getByRole('button', { name: '取消点赞' })).toHaveAttribute('aria-busy', 'false')
  expect(server.requests.of('articleInteract/likeArticle')).toHaveLength(1)

  await card.click()
  await expect(page).toHaveURL(/article\/article/)
  await page.goBack()
  await expect(card.getByRole('button', { name: '取消点赞' })).toBeVisible()
})

for (const { where, address, tabs, title } of [
  { where: 'the home page', address: undefined, tabs: ['推荐', '漫展'], title: '上海展返图！今天的光真的太好了' },
  {
    where: 'a society',
    address: '/pages/Societies/SocietiesHome',
    tabs: ['热门', '社团动态'],
    title: '周末写生集合：滨江灯塔，下午三点',
  },
]) {
  test(`a like shows on every tab of ${where}, and a refused one on none`, async ({ openPhone, server }) => {
    const page = await openPhone({ as: me, address })
    // Other tabs and covered pages stay in the document.
    const card = page.locator('[data-testid=feed-card]:not([inert] *)').filter({ hasText: title })
    const heart = (name: '点赞' | '取消点赞') => card.getByRole('button', { name, exact: true })
    const turnTo = (tab: number) => page.getByRole('tab', { name: tabs[tab], exact: true }).click()

    const likes = Number(await heart('点赞').textContent())
    await turnTo(1)
    await card.click()
    await page.locator('.article-footer').getByRole('button', { name: '点赞' }).click()
    await says(page, '点赞成功')
    await page.goBack()
    await expect(heart('取消点赞')).toHaveText(String(likes + 1))
    await turnTo(0)
    await expect(heart('取消点赞')).toHaveText(String(likes + 1))

    server.faults.add({ path: 'articleInteract/cancelLikeArticle', success: false, message: '忙不过来了' })
    await heart('取消点赞').click()
    await says(page, '忙不过来了')
    await expect(heart('取消点赞')).toHaveText(String(likes + 1))
    await heart('取消点赞').click()
    await expect(heart('点赞')).toHaveText(String(likes))
    await turnTo(1)
    await expect(heart('点赞')).toHaveText(String(likes))
  })
}

test('chosen tags stand in the row after a restart', async ({ openPhone }) => {
  const page = await openPhone({ as: me })
  await page.getByRole('button', { name: '更多' }).click()
  await page.getByRole('button', { name: '编辑标签' }).click()
  await page.locator('.others button', { hasText: '汉服' }).click({ force: true })
  await expect(page.getByRole('tab', { name: '汉服' })).toBeAttached()
  await page.reload()
  await page.getByRole('tab', { name: '汉服' }).click()
  await expect(page.getByRole('tab', { name: '汉服', selected: true })).toBeVisible()
})

test('tags that got lost at the start are asked for with each look at the feed, and when they are chosen', async ({
  openPhone,
  server,
}) => {
  for (const message of ['忙不过来了', '还是很忙']) server.faults.add({ path: 'tag/select', success: false, message })
  const page = await openPhone({ as: me })
  await says(page, '忙不过来了')
  await page.getByRole('button', { name: '主页' }).click()
  await says(page, '还是很忙')
  await page.getByRole('button', { name: '更多' }).click()
  await expect(page.getByRole('tab', { name: '漫展' })).toBeAttached()
})

test('a long press on a tag starts editing and removes nothing; removing another tag keeps the one being read', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: me })
  await page.getByRole('tab', { name: '漫展' }).click()
  await page.getByRole('button', { name: '更多' }).click()
  const own = page.locator('.grid').first().getByRole('button')
  await expect(own.first()).toBeVisible()
  const before = await own.allInnerTexts()

  const saved = server.requests.of('userHome/setUserTag').length
  const phone = await page.context().newCDPSession(page)
  await own.filter({ hasText: '谷子' }).click({ trial: true }) // The panel has dropped.
  const { x, y } = (await own.filter({ hasText: '谷子' }).boundingBox())!
  await phone.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x: x + 20, y: y + 10 }] })
  await expect(page.getByRole('button', { name: '完成' })).toBeVisible()
  await phone.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  await pause(page) // A tap would have come by now.
  expect(await own.allInnerTexts()).toEqual(before)
  expect(server.requests.of('userHome/setUserTag')).toHaveLength(saved)

  await own.filter({ hasText: '谷子' }).click({ force: true })
  await expect(own).toHaveCount(before.length - 1)
  await expect(page.getByRole('tab', { name: '漫展', selected: true })).toBeVisible()
})

test('each panel of the home tab refreshes from the tab bar', async ({ openPhone, server }) => {
  const page = await openPhone({ as: me })
  const calls = { 关注: 'article/getMyAttentionArticleList', 动态: 'article/selectArticleByLike', 发现: 'booth/select' }
  for (const [label, path] of Object.entries(calls)) {
    await page.getByRole('tab', { name: label, exact: true }).click()
    await expect(page.getByTestId('feed-card').first()).toBeVisible()
    const before = server.requests.of(path).length
    await page.getByRole('button', { name: '主页' }).click()
    await expect.poll(() => server.requests.of(path).length).toBeGreaterThan(before)
  }
  await page.getByRole('button', { name: '开发中... 漫展' }).click()
  await expect(page.getByText('小猫工程师正在开发中...')).toBeVisible()
})

test('a like that outlives a refresh changes its own post', async ({ openPhone, server }) => {
  const page = await openPhone({ as: me })
  const cards = page.getByTestId('feed-card')
  const heart = cards.first().getByRole('button', { name: '点赞' })
  const title = (await cards.first().getByRole('heading').textContent())!
  const goOn = server.faults.hold({ path: 'articleInteract/likeArticle' })
  await page.route('**/article/selectArticleByLike', async (route) => {
    const envelope = await (await route.fetch()).json()
    await route.fulfill({ json: { ...envelope, data: envelope.data.reverse() } })
  })
  await heart.click()
  await page.getByRole('button', { name: '主页' }).click()
  await expect(cards.first().getByRole('heading')).not.toHaveText(title)
  const liked = cards.filter({ has: page.getByRole('button', { name: '取消点赞' }) })
  const before = await liked.count()
  goOn()
  await expect(cards.filter({ hasText: title }).getByRole('button', { name: '取消点赞' })).toBeVisible()
  await expect(liked).toHaveCount(before + 1)
})

test('a double tap on a card opens its post, and nothing on it', async ({ openPhone }) => {
  const page = await openPhone({ as: me })
  const card = page.getByTestId('feed-card').first()
  await card.click({ trial: true })
  const { x, y } = (await card.boundingBox())!
  const phone = await page.context().newCDPSession(page)
  const tapAt = async (timestamp: number) => {
    const touchPoints = [{ x: x + 60, y: y + 80 }]
    await phone.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints, timestamp })
    await phone.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [], timestamp: timestamp + 0.01 })
  }
  const first = Date.now() / 1000
  await tapAt(first)
  await expect(page.locator('.article-media')).toBeVisible()
  await expect(page.locator('.arriving')).toHaveCount(0)
  // A busy phone hands over the second half when the post stands already.
  await tapAt(first + 0.15)
  await pause(page, 400)
  await expect(page.getByRole('dialog', { name: '图片预览' })).toHaveCount(0)
  await expect(page.locator('.page-host')).toHaveCount(2)
  await tapAt(Date.now() / 1000)
  await expect(page.getByRole('dialog', { name: '图片预览' })).toBeVisible()
})

test('a swipe over the stalls turns to the next tab', async ({ openPhone, server }) => {
  const page = await openPhone({ as: me })
  await page.getByRole('tab', { name: '发现', exact: true }).click()
  await expect(page.getByTestId('feed-card').first()).toBeVisible()
  const swipe = await finger(page)
  await swipe(-240)
  await expect(page.getByRole('tab', { name: '热门摊位', selected: true })).toBeVisible()
  await swipe(-240)
  await expect.poll(() => server.requests.of('booth/select').pop()?.body).toMatchObject({ orderBy: 2 })
})

test('a finger that rests between two tags decides nothing before it leaves', async ({ openPhone }) => {
  const page = await openPhone({ as: me })
  await page.getByTestId('feed-card').first().click({ trial: true })
  const phone = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    phone.send('Input.dispatchTouchEvent', { type, touchPoints })
  await touch('touchStart', { x: 360, y: 500 })
  for (let x = 340; x >= 80; x -= 20) await touch('touchMove', { x, y: 500 })
  await pause(page, 400)
  await expect(page.getByRole('tab', { name: '推荐', selected: true })).toBeVisible()
  await touch('touchEnd')
  await expect(page.getByRole('tab', { name: '谷子', selected: true })).toBeVisible()
})

test('a tag that was empty is asked for again on the next visit', async ({ openPhone, server }) => {
  const page = await openPhone({ as: me })
  const openTab = (name: string) => page.getByRole('tab', { name, exact: true }).click()
  await expect(page.getByTestId('feed-card').first()).toBeVisible()
  server.faults.add({ path: 'article/selectArticleByLike', body: { code: 200, success: true, message: '', data: [] } })
  await openTab('谷子')
  await expect(page.getByText('还没有人发过这个标签的动态')).toBeVisible()
  await openTab('推荐')
  await openTab('谷子')
  await expect(page.getByText('还没有人发过这个标签的动态')).toBeHidden()
})
