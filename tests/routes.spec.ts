import { pages } from '../src/pages'
import { bubbles, button, finger, me, pause, pumpkin, topButton } from './support/steps'
import { expect, test } from './support/test'

/** Records that pages ask for by an id in their address; sample data that every world holds. */
const query = 'id=1&userId=2&groupId=1&stallId=1&articleId=1&type=1&friendId=2'

// A console error, an unhandled rejection or a call that the backend does not know fails each of these.
const groups = new Map<string, string[]>()
for (const path of pages.keys()) {
  const area = path.split('/')[2]!
  groups.set(area, [...(groups.get(area) ?? []), path])
}

for (const [area, paths] of groups) {
  test(`every page of "${area}" opens`, async ({ openPhone }) => {
    const page = await openPhone({ as: '13800138000' })
    for (const path of paths) {
      await page.goto(`/#${path}?${query}`)
      await page.reload()
      await expect(page.locator('.page-host:not(.covered) > *').first()).toBeVisible()
      await page.waitForLoadState('networkidle')
    }
  })
}

test('on an iPhone a swipe from the edge goes back, except from a stall or to a former picture', async ({
  openPhone,
}) => {
  const page = await openPhone({
    as: '13800138000',
    address: '/pages/Setting/index',
    prepare: (context) =>
      context.addInitScript(() => {
        sessionStorage.setItem('platform', 'ios')
        window.devicePanel = { answers: { 通知权限: '已允许' } }
      }),
  })
  await expect(page.getByText('账号与安全')).toBeVisible()
  const swipe = await finger(page)
  const edge = 5
  const open = async (path: string) => {
    await page.evaluate((hash) => (location.hash = hash), path)
    await expect(page.locator('.page-host')).toHaveCount(2)
    await expect(page.locator('.arriving')).toHaveCount(0)
  }

  await open('/pages/Setting/AboutPellu')
  await swipe(200)
  expect(page.url()).toContain('AboutPellu')
  await swipe(200, edge)
  await expect(page).toHaveURL(/Setting\/index/)

  await open('/pages/article/article?id=1')
  const counter = page.locator('.article-media .counter')
  await expect(counter).toHaveText('1/3')
  await swipe(-280)
  await expect(counter).toHaveText('2/3')
  await page.getByRole('button', { name: '查看第2张图片' }).click()
  const viewer = page.getByRole('dialog', { name: '图片预览' })
  await expect(viewer).toContainText('2/3')
  await swipe(200, edge)
  await expect(viewer).toContainText('1/3')
  await pause(page)
  await viewer.locator('.picture-strip').dblclick()
  await expect(viewer.locator('.current')).toHaveAttribute('style', /scale\((?!1\))/)
  await swipe(200, edge)
  await pause(page)
  await viewer.locator('.picture-strip').dblclick()
  await expect(viewer.locator('.current')).toHaveAttribute('style', /scale\(1\)/)
  await swipe(200, edge)
  await expect(viewer).toHaveCount(0)
  await swipe(300, edge)
  await expect(counter).toHaveText('1/3')
  await pause(page)
  await swipe(200, edge)
  await expect(page).toHaveURL(/Setting\/index/)

  await open('/pages/StallOrderdetails/index')
  await swipe(200, edge)
  await pause(page)
  expect(page.url()).toContain('StallOrderdetails')
})

test('a tab that is open since before a new version starts anew for its pages, once, not on a bad line nor over what is written', async ({
  openPhone,
  expectedErrors,
}) => {
  expectedErrors.push(/Failed to load resource/)
  const page = await openPhone({ as: me })
  await expect(page.getByTestId('feed-card').first()).toBeVisible()
  const open = (path: string) => page.evaluate((hash) => void (location.hash = hash), path)
  await open('/pages/Feedback/index')
  const words = page.getByLabel('具体内容')
  await words.fill('返回键太小')
  let starts = 0
  page.on('request', (request) => void (request.isNavigationRequest() && starts++))
  const looks: string[] = []
  const newer = { status: 200, body: '<script type="module" src="/assets/index-newer.js"></script>' }
  let answer = newer
  await page.route('**/', async (route) => {
    if (route.request().resourceType() !== 'fetch') return route.continue()
    looks.push(answer.body)
    await route.fulfill({ ...answer, contentType: 'text/html' })
  })
  await page.route('**/AboutPellu-*.js', (route) => route.fulfill({ status: 404 }))
  await open('/pages/Setting/AboutPellu')
  // Whoever looks again has made up their mind about the answer before.
  const lookedTwice = async () => {
    const before = looks.length
    await expect.poll(() => looks.length).toBeGreaterThan(before + 1)
  }
  await lookedTwice()
  expect(starts).toBe(0)
  await page.goBack()
  await expect(words).toHaveValue('返回键太小')
  await page.goBack()
  await expect(words).toHaveCount(0)

  await open(`/pages/message/chat?userID=${pumpkin.id}`)
  const message = page.getByPlaceholder('说点什么吧...')
  await message.fill('明天南门见')
  await message.press('Enter')
  await expect(bubbles(page)).toHaveText([/明天南门见$/])
  await button(page, '表情').click()
  await button(page, '😀').click()
  await open('/pages/Setting/AboutPellu')
  await lookedTwice()
  expect(starts).toBe(0)
  await page.goBack()
  await topButton(page, '发送').click()
  await expect(bubbles(page)).toHaveText([/明天南门见$/, /😀$/])
  // What was sent and what is searched for costs nobody anything.
  await open('/pages/HomeSearch/HomeSearch')
  await page.getByPlaceholder('离我最近的漫展').last().fill('漫展')

  answer = { status: 503, body: '' }
  await open('/pages/Setting/AboutPellu')
  await lookedTwice()
  expect(starts).toBe(0)

  answer = newer
  await expect.poll(() => starts).toBe(1)
  await lookedTwice()
  expect(starts).toBe(1)
  await page.unroute('**/AboutPellu-*.js')
  await page.getByText('加载失败，点击重试').click()
  await expect(page.getByText('隐私政策')).toBeVisible()
})

test('where a browser lets sites store nothing the app runs all the same, and never restarts itself', async ({
  openPhone,
  expectedErrors,
}) => {
  expectedErrors.push(/Failed to load resource/)
  const page = await openPhone({
    prepare: (context) =>
      context.addInitScript(() => {
        const refuse = () => {
          throw new DOMException('Access is denied for this document.', 'SecurityError')
        }
        for (const name of ['localStorage', 'sessionStorage', 'indexedDB'])
          Object.defineProperty(window, name, { get: refuse })
      }),
  })
  await page.getByTestId('feed-card').first().click()
  await expect(page).toHaveURL(/article/)
  await page.goBack()
  await expect(page).toHaveURL(/home/)
  await expect(page.locator('.page-host')).toHaveCount(1)

  let starts = 0
  page.on('request', (request) => void (request.isNavigationRequest() && starts++))
  let looks = 0
  await page.route('**/', async (route) => {
    if (route.request().resourceType() !== 'fetch') return route.continue()
    looks++
    await route.fulfill({ contentType: 'text/html', body: '<script type="module" src="/assets/newer.js"></script>' })
  })
  await page.route('**/AboutPellu-*.js', (route) => route.fulfill({ status: 404 }))
  await page.evaluate(() => void (location.hash = '/pages/Setting/AboutPellu'))
  await expect.poll(() => looks).toBeGreaterThan(1)
  expect(starts).toBe(0)
})
