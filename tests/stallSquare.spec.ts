import { button } from './support/steps'
import { expect, test } from './support/test'

const bear = '13800138024'

test('a keyword arrives as it was typed, and a stall that was found is found again', async ({ openPhone, server }) => {
  const page = await openPhone({ as: bear, address: '/pages/Setupstall/index' })
  await page.getByRole('tab', { name: '只看开摊' }).click()
  await expect.poll(() => server.requests.of('booth/select').pop()?.body).toMatchObject({ statusList: [2] })
  await button(page, '搜索摊位').click()
  const box = () => page.locator('.page-host:not([inert])').getByPlaceholder('请输入搜索内容')
  await box().fill(' 抽屉 50%&# ')
  await box().press('Enter')
  await expect(page).toHaveURL(/SearchStall\/index/)
  await button(page, '搜索').click()
  await expect(box()).toHaveValue('抽屉 50%&#')
  await expect(page.getByText('没有找到相关摊位')).toBeVisible()

  await box().fill('抽屉')
  await box().press('Enter')
  const card = page
    .locator('.page-host:not([inert]) .panel:not([inert])')
    .getByTestId('feed-card')
    .filter({ hasText: '林小满的抽屉' })
  await expect(card).toContainText('开摊中')
  await page.getByRole('tab', { name: '最新' }).last().click()
  await expect
    .poll(() => server.requests.of('booth/select').pop()?.body)
    .toMatchObject({ keywords: '抽屉', sortType: 1 })
  await page.getByRole('tab', { name: '推荐' }).last().click()
  await card.click()
  await page.getByRole('button', { name: /收藏/ }).last().click()
  await expect.poll(() => server.requests.of('booth/collect/insert').length).toBe(1)
  await page.goBack()
  // Until it has shrunk back into its card, the stall's page takes every step back for itself.
  await expect(page.getByRole('button', { name: /收藏/ })).toHaveCount(0)
  await expect(page).toHaveURL(/SearchGroupResults/)
  // The second search took the place of the first.
  await page.goBack()
  await expect(page).toHaveURL(/SearchStall\/index/)
  await expect(page.locator('.search-history .chip')).toHaveText(['抽屉 50%&#'])

  await page.goto('/#/pages/StallCenter/SaveStallBuy')
  const kept = page.locator('.page-host:not([inert])').getByTestId('feed-card')
  await page.getByRole('tab', { name: '待开始' }).click()
  await expect(page.getByText('暂无收藏摊位')).toBeVisible()
  await page.getByRole('tab', { name: '开摊中' }).last().click()
  await expect(kept).toHaveText(/林小满的抽屉/)
})
