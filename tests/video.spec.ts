import { fileURLToPath } from 'node:url'
import type { ArticleDraft } from '../src/api/article'
import { leaveAndReturn, pause, says, topButton } from './support/steps'
import { expect, test } from './support/test'

const author = '13800138000'
const reader = '13800138003'
/** 林小满's video. */
const videoPost = '/pages/article/video?id=5'

test('a copied command opens the video once', async ({ openPhone }) => {
  const page = await openPhone({
    as: reader,
    address: videoPost,
    prepare: (context) => context.grantPermissions(['clipboard-read', 'clipboard-write']),
  })
  await page.locator('video').waitFor()
  await page.getByRole('button', { name: '分享' }).click()
  await page.getByRole('button', { name: '复制链接' }).click()
  await says(page, '分享口令已复制')
  await leaveAndReturn(page)
  await expect(page.locator('video')).toHaveCount(2)
  const paused = () => page.locator('video').evaluateAll((videos: HTMLVideoElement[]) => videos.map((v) => v.paused))
  await expect.poll(paused, 'the covered video is silent').toEqual([true, false])
  await expect.poll(() => page.evaluate(() => navigator.clipboard.readText())).toBe('')
  await leaveAndReturn(page)
  await pause(page)
  await expect(page.locator('video')).toHaveCount(2)
})

test('a video whose page is covered before it has come begins when the page shows again', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: reader })
  const answer = server.faults.hold({ path: 'article/getArticle' })
  const goTo = (address: string) => page.evaluate((hash) => void (location.hash = hash), address)
  await goTo(videoPost)
  await page.getByText('视频加载中...').waitFor()
  await goTo('/pages/Wallet/Faq')
  await expect(page).toHaveTitle(/常见问题/)
  answer()
  const video = page.locator('video')
  const isPlaying = () => video.evaluate((player: HTMLVideoElement) => !player.paused)
  await expect.poll(() => video.evaluate((player: HTMLVideoElement) => player.readyState)).toBe(4)
  expect(await isPlaying()).toBe(false)
  await page.goBack()
  await expect.poll(isPlaying).toBe(true)
})

test('a video found among the posts plays from its cover, and a like there reaches the list', async ({ openPhone }) => {
  const page = await openPhone({ as: reader, address: '/pages/SearchResults/index?keyword=现场实录' })
  const card = page.getByTestId('feed-card').first()
  await card.click()
  await page.getByRole('button', { name: '播放视频' }).click()
  await page.locator('video').waitFor()
  await page.locator('.article-footer').last().getByRole('button', { name: '点赞' }).click()
  await expect(page.locator('.article-footer').last().getByRole('button', { name: '点赞' })).toHaveAttribute(
    'aria-pressed',
    'true',
  )
  await page.goBack()
  await page.goBack()
  await expect(card.getByRole('button', { name: '取消点赞' })).toBeVisible()
})

test('an edited video comes back as a video, one without its video as a text, and a deleted one not at all', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: author, address: '/pages/SearchResults/index?keyword=现场实录' })
  const card = page.getByTestId('feed-card').first()
  await card.click()
  await topButton(page, '更多').click()
  await topButton(page, '编辑').click()
  await page.getByPlaceholder('添加标题').fill('最后一首歌')
  await page.getByRole('button', { name: '发布动态' }).click()
  await expect(page).toHaveURL(/pages\/article\/video\?id=5/)
  const video = page.locator('.page-host:not([inert]) video')
  await expect.poll(() => video.evaluate((player: HTMLVideoElement) => player.currentTime)).toBeGreaterThan(0)
  expect(server.requests.of('article/pubArticle')[0]!.body).toMatchObject({ id: 5, title: '最后一首歌' })
  await expect(card).toContainText('最后一首歌')

  await topButton(page, '分享').click()
  await topButton(page, '编辑').click()
  await topButton(page, '删除视频').click()
  await page.getByRole('button', { name: '发布动态' }).click()
  await expect(page).toHaveURL(/pages\/article\/article\?id=5/)
  await page.goBack()
  await expect(page.getByText('这条动态没有视频')).toBeVisible()

  await topButton(page, '分享').click()
  await topButton(page, '删除').click()
  await topButton(page, '确定').click()
  await expect(page).toHaveURL(/SearchResults/)
  await expect(card).toHaveCount(0)
})

test('a post that did not load offers nobody to delete it', async ({ openPhone, server, expectedErrors }) => {
  expectedErrors.push(/500/)
  server.faults.add({ path: 'article/getArticle', status: 500 })
  const page = await openPhone({ as: author, address: videoPost })
  await page.getByText('点击重试').waitFor()
  await page.getByRole('button', { name: '分享' }).click()
  await expect(page.getByRole('button', { name: '举报' })).toBeVisible()
  await expect(page.getByRole('button', { name: '删除' })).toHaveCount(0)
})

test('a new video is uploaded, gets a cover, waits as a draft and plays', async ({ openPhone, server }) => {
  const page = await openPhone({ as: author, address: '/pages/release/release?type=video&Entrance=RE_MEN' })
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: '添加视频' }).click()
  await (await chooser).setFiles(fileURLToPath(new URL('../server/pictures/video-01.mp4', import.meta.url)))
  await page.getByRole('button', { name: '播放视频' }).click()
  const preview = page.locator('.video-preview video')
  await expect.poll(() => preview.evaluate((video: HTMLVideoElement) => video.paused)).toBe(false)
  await preview.evaluate((video: HTMLVideoElement) => {
    video.onpause = () => video.classList.add(video.ended ? 'ended' : 'silenced')
  })
  await leaveAndReturn(page)
  await expect(preview).toHaveClass('silenced')
  await page.locator('.video-preview').getByRole('button', { name: '返回' }).click()
  await page.getByRole('button', { name: '编辑封面' }).click()
  // One frame for each of its six seconds.
  await expect(page.getByRole('button', { name: /^第\d个封面/ })).toHaveCount(6)
  await page.getByRole('button', { name: '第3个封面' }).click()
  await page.getByRole('button', { name: '保存', exact: true }).click()
  await page.getByPlaceholder('添加标题').fill('返场')
  await page.getByPlaceholder('添加正文').fill('又唱了一遍')
  const saved = page.waitForResponse(/preArticleCreate/)
  await page.getByRole('button', { name: '存草稿' }).click()
  const { data: draftId } = await (await saved).json()
  await expect(page).toHaveURL(/pages\/home\/index/)
  await page.goto(`/#/pages/release/release?draftId=${draftId}&Entrance=RE_MEN`)
  await expect(page.getByPlaceholder('添加标题')).toHaveValue('返场')
  await page.getByRole('button', { name: '发布动态' }).click()
  await expect(page).toHaveURL(/pages\/article\/video/)
  await expect(page.locator('video')).toBeVisible()
  const { files, coverImgUrl } = server.requests.of('article/pubArticle')[0]!.body as ArticleDraft
  expect(coverImgUrl).toBe(`${files[0]}?x-oss-process=video/snapshot,t_3000,m_fast`)
})
