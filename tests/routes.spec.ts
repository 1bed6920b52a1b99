import { pageTitles } from '../src/pageTitles'
import { expect, test } from './support/test'

/** Records that pages ask for by an id in their address; sample data that every world holds. */
const query = 'id=1&userId=2&groupId=1&stallId=1&articleId=1&type=1&friendId=2'

// A console error, an unhandled rejection or a call that the backend does not know fails each of these.
const groups = new Map<string, string[]>()
for (const name of Object.keys(pageTitles)) {
  const path = `/pages/${name}`
  const area = name.split('/')[0]!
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
