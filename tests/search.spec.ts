import type { Page } from '@playwright/test'
import type { ArticleDraft } from '../src/api/article'
import { finger, me, says, topButton } from './support/steps'
import { expect, test } from './support/test'

const searchPage = '/pages/HomeSearch/HomeSearch'
/** On the page that is shown: the one beneath it has such a box too. */
const box = (page: Page) => page.locator('.page-host:not([inert])').getByPlaceholder('离我最近的漫展')
const chips = (page: Page) => page.locator('.search-history .chip:not(.arrow)')

async function search(page: Page, keyword: string) {
  await box(page).fill(keyword)
  await box(page).press('Enter')
}

test('a keyword reaches every list as it was typed and is remembered once', async ({ openPhone, server }) => {
  const page = await openPhone({ as: me, address: searchPage })
  await search(page, '   ')
  await search(page, ' 50%&?汉服 ')
  await expect(page).toHaveURL(/SearchResults/)
  await expect(box(page)).toHaveValue('50%&?汉服')

  const lists = {
    动态: ['article/selectArticleByLike', { keywords: '50%&?汉服', originType: 0, page: 1 }],
    社团: ['article/selectArticleByLike', { keywords: '50%&?汉服', originType: 1, page: 1 }],
    圈子: ['article/selectArticleByLike', { keywords: '50%&?汉服', originType: 2, page: 1 }],
    拼团: ['groupon/select', { title: '50%&?汉服', sortType: 1, status: 1, valid: 2 }],
    摊位: ['booth/select', { title: '50%&?汉服', statusList: [1, 2, 3] }],
    用户: ['user/selectUsersByKeywords', { keywords: '50%&?汉服', size: 50 }],
  } as const
  for (const [tab, [path, body]] of Object.entries(lists)) {
    await page.getByRole('tab', { name: tab, exact: true }).click()
    await expect.poll(() => server.requests.of(path).pop()?.body).toMatchObject(body)
  }

  await page.goBack()
  await expect(chips(page)).toHaveText(['50%&?汉服'])
  await chips(page).click()
  await expect(page).toHaveURL(/SearchResults/)
  await search(page, ' 漫展')
  await expect(page).toHaveURL(/keyword=%20/)
  await page.goBack()
  await expect(page).toHaveURL(/HomeSearch/)
  await expect(chips(page)).toHaveText(['50%&?汉服'])
})

test('a swipe turns to the next list, and past the last one to the next area', async ({ openPhone }) => {
  const page = await openPhone({ as: me, address: `/pages/SearchResults/index?keyword=${encodeURIComponent('漫')}` })
  await expect(page.getByTestId('feed-card').first()).toBeVisible()
  const swipe = await finger(page)
  const isOpen = (name: string) => expect(page.getByRole('tab', { name, selected: true }).first()).toBeVisible()
  await swipe(-240)
  await isOpen('最多点赞')
  await page.getByRole('tab', { name: '最多评论' }).click()
  await expect(page.locator('.lists .panel').nth(3)).toBeInViewport({ ratio: 1 })
  await swipe(-240)
  await isOpen('社团')
})

test('more than four keywords fold away, and cleared ones stay gone', async ({ openPhone }) => {
  const page = await openPhone({ as: me, address: searchPage })
  for (const keyword of ['一', '二', '三', '四', '五']) {
    await expect(page.getByRole('button', { name: '展开' })).toBeHidden()
    await search(page, keyword)
    await expect(page).toHaveURL(/SearchResults/)
    await page.goBack()
    await expect(page).toHaveURL(/HomeSearch/)
  }
  await expect(chips(page)).toHaveText(['五', '四', '三', '二'])
  await topButton(page, '展开').click()
  await expect(chips(page)).toHaveCount(5)

  await topButton(page, '清空历史记录').click()
  await expect(page.getByText('是否清空历史记录')).toBeVisible()
  await topButton(page, '取消').click()
  await expect(chips(page)).toHaveCount(4)
  await topButton(page, '清空历史记录').click()
  await topButton(page, '确定').click()
  await expect(chips(page)).toHaveCount(0)
  await page.reload()
  await expect(page.getByText('近期最新热点')).toBeVisible()
  await expect(chips(page)).toHaveCount(0)
})

test('the hottest tags come by themselves once the line is back, and have no card while there are none', async ({
  openPhone,
  server,
}) => {
  const empty = { code: 200, success: true, message: '', data: [] }
  server.faults.add({ path: 'tag/select', body: empty })
  const page = await openPhone({ as: me, address: searchPage })
  const card = page.getByText('近期最新热点')
  await expect(box(page)).toBeVisible()
  await expect(card).toHaveCount(0)

  server.faults.add({ path: 'tag/select', drop: true, times: 2 })
  await page.reload()
  await says(page, '网络中断')
  await expect(card).toHaveCount(0)
  await expect(page.locator('.hot-ranking li')).toHaveCount(10)
})

test('a found user is let out of the blacklist and followed', async ({ openPhone, server }) => {
  const page = await openPhone({ as: me, address: `/pages/SearchResults/index?keyword=${encodeURIComponent('豆')}` })
  await page.getByRole('tab', { name: '用户' }).click()
  await topButton(page, '移除拉黑').click()
  await expect(page.getByText('确定将一颗豆移出黑名单吗？')).toBeVisible()
  await topButton(page, '确定').click()
  await says(page, '操作成功')
  const row = page.getByRole('listitem').filter({ hasText: '一颗豆' })
  await row.getByRole('button', { name: '关注', exact: true }).dblclick()
  await expect(row.getByRole('button', { name: '取消关注' })).toBeVisible()
  expect(server.requests.of('userOperate/attention')).toHaveLength(1)
  await row.click()
  await expect(page).toHaveURL(/ViewDetails\?userId=23/)
  await topButton(page, '已关注').click()
  await says(page, '取消关注成功')
  await page.goBack()
  await expect(row.getByRole('button', { name: '关注', exact: true })).toBeVisible()
})

test('a draft is written on, saved under its id and deleted', async ({ openPhone, server }) => {
  const page = await openPhone({ as: me, address: '/pages/ArticleDraft/index' })
  const cards = page.getByTestId('feed-card')
  await expect(cards.first()).toBeVisible()
  const before = await cards.count()
  await cards.filter({ hasText: '漫展打包清单' }).click()
  await page.getByPlaceholder('添加正文').fill('只带一只兔子')
  server.faults.add({ path: 'article/getDraftList', delay: 600 })
  await topButton(page, '返回').click()
  await topButton(page, '保存并退出').click()
  await expect.poll(() => server.requests.of('article/getDraftList').length).toBe(2)
  expect(await cards.count(), 'the old rows stay until the new ones are there').toBe(before)
  await expect(cards.first()).toContainText('只带一只兔子')
  await expect(cards).toHaveCount(before)
  const [saved] = server.requests.of('article/updateArticle')
  expect((saved!.body as ArticleDraft).title).toBe('漫展打包清单')

  for (let left = before - 1; left >= 0; left--) {
    await topButton(page, '删除草稿').click()
    await expect(page.getByText('确定要删除此草稿吗？')).toBeVisible()
    await topButton(page, '确定').click()
    await expect(cards).toHaveCount(left)
  }
  await expect(page.getByText('暂无草稿')).toBeVisible()
  expect(server.requests.of('article/getDraftList')).toHaveLength(2)
})
