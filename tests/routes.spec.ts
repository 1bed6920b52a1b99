import { pages } from '../src/pages'
import { finger } from './support/steps'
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

test('on an iPhone a swipe from the edge goes back, except from a stall', async ({ openPhone }) => {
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
    await page.waitForLoadState('networkidle')
  }

  await open('/pages/Setting/AboutPellu')
  await swipe(200)
  expect(page.url()).toContain('AboutPellu')
  await swipe(200, edge)
  await expect(page).toHaveURL(/Setting\/index/)

  await open('/pages/StallOrderdetails/index')
  await swipe(200, edge)
  await page.waitForTimeout(300)
  expect(page.url()).toContain('StallOrderdetails')
})
