import { button, me, settled } from './support/steps'
import { expect, test } from './support/test'

test('the list follows the last tap and the last word, however late the others are answered', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: me, address: '/pages/Societies/DiscoverSocieties' })
  const rows = page.getByRole('heading', { level: 3 })
  const type = (name: string) => page.getByRole('tab', { name, exact: true })
  await expect(type('画画')).toBeVisible()

  /** The next question for the list is answered behind all others. */
  const holdNext = () => {
    const goOn = server.faults.hold({ path: 'corporation/select' })
    const asked = page.waitForRequest(/corporation\/select/)
    return async () => {
      goOn()
      await settled(asked)
    }
  }
  let answer = holdNext()
  await type('画画').click()
  await type('cos').click()
  await expect(rows).toHaveText(['快门与假发'])
  await answer()
  await expect(rows).toHaveText(['快门与假发'])

  await page.getByText('搜索社团').click()
  const field = page.getByPlaceholder('请输入搜索内容')
  await expect(field).toBeFocused()
  await expect(rows).toHaveCount(3)
  answer = holdNext()
  await field.fill('谷子')
  await expect.poll(() => server.requests.of('corporation/select').length).toBe(4)
  await field.fill('画室')
  await expect(rows).toHaveText(['海边的画室'])
  await answer()
  await expect(rows).toHaveText(['海边的画室'])
  await rows.click()
  await expect(page).toHaveURL(/SocietiesHome\?id=1/)
  await page.goBack()
  await expect(rows).toHaveText(['海边的画室'])
})

test('whoever has a society is led to it, not to a form; types that would not load can be asked for again', async ({
  openPhone,
  server,
}) => {
  server.faults.add({ path: 'tag/select', message: '稍后再试' })
  const page = await openPhone({ as: me, address: '/pages/Societies/DiscoverSocieties' })
  await expect(page.getByRole('tab', { name: '关注' })).toBeVisible()
  await page.getByRole('button', { name: /重试/ }).click()
  await expect(page.getByRole('tab', { name: '谷子' })).toBeVisible()

  await button(page, '创建社团').click()
  await expect(page).toHaveURL(/SocietiesHome$/)
  await expect(button(page, '我的社团')).toBeVisible()
})
