import type { Page } from '@playwright/test'
import sharp from 'sharp'
import type { startServer } from '../server'
import { articles } from '../server/posts/articles'
import { circles } from '../server/society/circles'
import { comments } from '../server/posts/comments'
import { call } from '../server/testing'
import { writeStorage } from './support/browser'
import { finger, pause, says, topButton } from './support/steps'
import { expect, test } from './support/test'

const author = '13800138000'
const reader = '13800138003'
/** 林小满's post with three pictures, and her video. */
const picturePost = '/pages/article/article?id=1'
const videoPost = '/pages/article/video?id=5'

const editor = (page: Page) => page.getByRole('textbox')

async function startComment(page: Page) {
  await page.getByRole('button', { name: '写写评论~' }).last().click()
  await expect(editor(page)).toBeFocused()
}

test('a double tap on the heart likes once', async ({ openPhone, server }) => {
  const page = await openPhone({ as: reader, address: picturePost })
  const heart = page.getByRole('button', { name: '点赞' }).last()
  await expect(heart).toHaveAttribute('aria-pressed', 'true')
  await heart.click()
  await expect(heart).toHaveAttribute('aria-pressed', 'false')
  const count = Number(await heart.textContent())
  // Another tap right behind an answer would be the second half of a double tap.
  await pause(page)
  await heart.dblclick()
  await expect(heart).toHaveText(String(count + 1))
  expect(server.requests.of('articleInteract/likeArticle')).toHaveLength(1)
})

test('a like on the post’s page shows on its card', async ({ openPhone, server }) => {
  const page = await openPhone({ as: reader })
  const like = { name: '点赞', exact: true }
  const card = page.getByTestId('feed-card').filter({ has: page.getByRole('button', like) })
  const title = (await card.first().getByRole('heading').textContent())!
  const likes = Number(await card.first().getByRole('button', like).textContent())
  await card.first().click()
  // The answer comes when the post's page has closed.
  server.faults.add({ path: 'articleInteract/likeArticle', delay: 1500 })
  await page.locator('.article-footer').getByRole('button', like).click()
  await page.getByRole('button', { name: '返回' }).click()
  await expect(page.locator('.article-footer')).toHaveCount(0)
  const same = page.getByTestId('feed-card').filter({ hasText: title }).first()
  await expect(same.getByRole('button', { name: '取消点赞' })).toHaveText(String(likes + 1))
})

test('a follow that is answered while the post opens again shows there', async ({ openPhone, server }) => {
  const page = await openPhone({ as: reader })
  const open = () => page.evaluate((address) => void (location.hash = address), picturePost)
  await open()
  const follow = server.faults.hold({ path: 'userOperate/cancelAttention' })
  await topButton(page, '已关注').click()
  await page.getByRole('button', { name: '返回' }).click()
  await expect(page.locator('.article-footer')).toHaveCount(0)
  await page.route('**/article/getArticle', async (route) => {
    const response = await route.fetch()
    follow()
    await says(page, '已取消关注')
    await route.fulfill({ response })
  })
  await open()
  await expect(topButton(page, '关注')).toBeVisible()
})

test('a comment with a mention survives a refusal, is sent once and leads to the friend; a lost one is found', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: author, address: picturePost })
  await startComment(page)
  await page.keyboard.type('明天见 ')
  await page.getByRole('button', { name: '提到好友' }).click()
  await page.locator('.pill').first().click()
  const name = (await editor(page).locator('a').innerText()).slice(1)
  await page.keyboard.type('早点来')

  server.faults.add({ path: 'articleInteract/comment', success: false, message: '服务器忙' })
  await page.getByRole('button', { name: '发送' }).click()
  await says(page, '服务器忙')
  await expect(editor(page)).toHaveText(`明天见 @${name} 早点来`)

  await page.getByRole('button', { name: '发送' }).dblclick()
  await expect(editor(page)).toBeHidden()
  expect(server.requests.of('articleInteract/comment')).toHaveLength(2)
  const posted = page.locator('.article-comment-item')
  await expect(posted.first()).toContainText(`明天见 @${name} 早点来`)

  await startComment(page)
  await page.keyboard.type('刚发的')
  server.faults.add({ path: 'articleInteract/comment', drop: 'answer' })
  await page.getByRole('button', { name: '发送' }).click()
  await says(page, '网络异常，请先确认是否已发出')
  await expect(posted.first()).toContainText('刚发的')
  await expect(editor(page)).toHaveText('刚发的')
  await page.goBack()
  await startComment(page)
  await page.getByRole('button', { name: '发送' }).click()
  await says(page, '评论成功')
  await expect(posted.nth(1)).toContainText(`明天见 @${name} 早点来`)

  // Said again on purpose, it stands there again.
  await startComment(page)
  await page.keyboard.type('刚发的')
  server.faults.add({ path: 'articleInteract/comment', drop: true })
  await page.getByRole('button', { name: '发送' }).click()
  await says(page, '网络异常，请先确认是否已发出')
  await page.getByRole('button', { name: '发送' }).click()
  await expect(editor(page)).toBeHidden()
  await expect(posted.nth(1)).toContainText('刚发的')
  await expect(posted.nth(2)).toContainText(`明天见 @${name} 早点来`)
  await posted.nth(2).getByText(`@${name}`).click()
  await expect(page).toHaveURL(/ViewDetails\?userId=\d+$/)

  await call(server, 'articleInteract/comment', { articleId: 1, content: '<p>我也在</p>' }, 3)
  await page.goBack()
  await expect(posted.first()).toContainText('我也在')
})

test('a tap beside the sheet loses no comment that is on its way', async ({ openPhone, server }) => {
  const page = await openPhone({ as: author, address: picturePost })
  await page.locator('.reply').first().getByText('林小满').first().click()
  await page.keyboard.type('慢慢来')
  server.faults.add({ path: 'articleInteract/comment', delay: 600 })
  await page.getByRole('button', { name: '发送' }).click()
  await page.mouse.click(200, 100)
  await expect(page.locator('.reply').first()).toContainText('慢慢来')
  await expect(editor(page)).toBeHidden()
})

test('back closes what lies on top, and a half-written comment is there again until it is sent', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: reader })
  await page.locator('.page-host').first().waitFor()
  await page.evaluate((hash) => void (location.hash = hash), picturePost)
  await page.getByRole('button', { name: '查看第2张图片' }).click()
  const viewer = page.getByRole('dialog', { name: '图片预览' })
  await expect(viewer).toBeVisible()
  await page.goBack()
  await expect(viewer).toHaveCount(0)

  await startComment(page)
  await page.keyboard.type('等我想想')
  await page.goBack()
  await expect(editor(page)).toHaveCount(0)
  await startComment(page)
  await expect(editor(page)).toHaveText('等我想想')
  await page.getByRole('button', { name: '发送' }).click()
  await says(page, '评论成功')
  await startComment(page)
  await expect(editor(page)).toHaveText('')

  await page.keyboard.type('没信号')
  const goOn = server.faults.hold({ path: 'articleInteract/comment', drop: true })
  await page.getByRole('button', { name: '发送' }).click()
  await page.goBack()
  await expect(page).toHaveURL(/home\/index/)
  goOn()
  await says(page, '网络异常，请先确认是否已发出')
  await page.evaluate((hash) => void (location.hash = hash), picturePost)
  await startComment(page)
  await expect(editor(page)).toHaveText('没信号')
  await page.goBack()
  // The app has taken the browser's move back.
  await expect(page).toHaveURL(/article/)
  await page.goBack()
  await expect(page).toHaveURL(/home\/index/)
})

test('one deleted letter takes the whole mention', async ({ openPhone }) => {
  const page = await openPhone({ as: author, address: picturePost })
  await startComment(page)
  await page.keyboard.type('你好')
  await page.getByRole('button', { name: '提到好友' }).click()
  await page.locator('.pill').first().click()
  await expect(editor(page).locator('a')).toBeVisible()
  await page.keyboard.press('Backspace')
  await page.keyboard.press('Backspace')
  await expect(editor(page)).toHaveText('你好')
  await page.keyboard.type('呀')
  await expect(editor(page)).toHaveText('你好呀')
})

test('leaving flies the picture back and closes one page, however often one presses back', async ({
  openPhone,
  server,
}) => {
  const box = { left: 12, top: 200, width: 178, height: 237 }
  const page = await openPhone({
    as: reader,
    prepare: (context) =>
      writeStorage(context, server.url, {
        // A busy machine takes longer to come here than the app would remember it.
        pellu_shared_transition_rect_article: { ...box, imageRect: box, imageUrl: '', timestamp: Date.now() + 60_000 },
      }),
  })
  const open = (address: string) => page.evaluate((hash) => void (location.hash = hash), address)
  await page.locator('.page-host').first().waitFor()
  await open('/pages/policy/index?type=1')
  await open(picturePost)
  await page.locator('.article-media img').first().waitFor()
  // Too short for looks from outside: the page watches for itself.
  const flight = page.waitForFunction(() => document.querySelector('.shared-image-hero'))
  await page.getByRole('button', { name: '返回' }).last().dblclick()
  await flight
  await expect(page).toHaveURL(/policy/)
  await pause(page, 1000)
  await expect(page).toHaveURL(/policy/)
})

test('the full-size picture carries the watermark, and a failure can be tried again', async ({ openPhone, server }) => {
  const page = await openPhone({ as: reader, address: picturePost })
  await page.getByRole('button', { name: '查看第1张图片' }).click()
  const viewer = page.getByRole('dialog', { name: '图片预览' })
  await expect(viewer).toContainText('1/3')
  const original = viewer.getByRole('button', { name: '查看原图' })
  server.faults.add({ path: 'file/selectOriginFile', success: false, message: '服务器忙' })
  await original.click()
  await says(page, '原图加载失败')
  await original.click()
  await expect(original).toBeHidden()
  await expect(viewer.locator('img').first()).toHaveAttribute('src', /x-oss-process=image\/watermark,text_[\w-]+,/)
})

test('a black drawing on a clear ground shows on white, after a swipe and on a turned phone, too', async ({
  openPhone,
}) => {
  const drawing = await sharp({ create: { width: 400, height: 400, channels: 4, background: '#0000' } })
    .png()
    .toBuffer()
  const page = await openPhone({
    as: reader,
    address: picturePost,
    prepare: (context) =>
      context.route(/watermark/, (route) => route.fulfill({ body: drawing, contentType: 'image/png' })),
  })
  await page.getByRole('button', { name: '查看第1张图片' }).click()
  const viewer = page.getByRole('dialog', { name: '图片预览' })
  /** How light the screen is in the middle and far above the picture. */
  const light = async () => {
    const { data, info } = await sharp(await page.screenshot())
      .greyscale()
      .raw()
      .toBuffer({ resolveWithObject: true })
    const at = (x: number, y: number) =>
      data[(Math.round(y * info.height) * info.width + Math.round(x * info.width)) * info.channels]
    return { picture: at(0.5, 0.5), beside: info.width < info.height ? at(0.5, 0.15) : at(0.24, 0.5) }
  }
  const whole = { picture: 255, beside: 0 }
  await expect.poll(light).toEqual(whole)
  const swipe = await finger(page)
  await swipe(-200)
  await expect(viewer).toContainText('2/3')
  await swipe(200)
  await expect(viewer).toContainText('1/3')
  await expect.poll(light).toEqual(whole)
  await page.setViewportSize({ width: 844, height: 390 })
  await expect.poll(light).toEqual(whole)
})

test('only the author is offered to edit and delete', async ({ openPhone }) => {
  for (const [phone, offered, hidden] of [
    [author, '删除', '举报'],
    [reader, '举报', '删除'],
  ] as const) {
    const page = await openPhone({ as: phone, address: videoPost })
    await expect(page.locator('video')).toBeVisible()
    await page.getByRole('button', { name: '分享' }).click()
    await expect(page.getByRole('button', { name: offered })).toBeVisible()
    await expect(page.getByRole('button', { name: hidden })).toHaveCount(0)
  }
})

/** A post of the circle that somebody has commented on, as the circle's page opens it. */
function circlePost({ db }: Awaited<ReturnType<typeof startServer>>, name: string, role: number | '') {
  const circle = db(circles).filter((row) => row.name === name)[0]!
  const post = db(articles).filter(
    ({ id, originType, originId }) =>
      originType === 2 &&
      originId === circle.id &&
      db(comments).filter((comment) => comment.articleId === id).length > 0,
  )[0]!
  return `/pages/article/article?id=${post.id}&originType=2&userRole=${role}`
}

test('a stranger to the circle reads but writes nowhere', async ({ openPhone, server }) => {
  const page = await openPhone({ as: author, address: circlePost(server, '手办涂装间', '') })
  const prompts = [
    page.getByRole('button', { name: '写写评论~' }).first(),
    page.getByRole('button', { name: '写写评论~' }).last(),
    page.getByRole('button', { name: '回复' }).first(),
    page.getByRole('button', { name: '评论', exact: true }),
  ]
  for (const prompt of prompts) {
    await prompt.click()
    await says(page, '无法在当前圈子内评论')
    await expect(page.getByRole('status')).toBeEmpty()
  }
  await expect(editor(page)).toHaveCount(0)
  await expect(page.getByRole('button', { name: '置顶' })).toHaveCount(0)
})

test('the circle’s owner pins a post and mutes whoever misbehaves', async ({ openPhone, server }) => {
  // 青柠汽水 is a member; others who comment may be guests.
  for (const comment of server.db(comments).all()) comment.userId = 2
  const page = await openPhone({ as: author, address: circlePost(server, '上海同好', 0) })
  await page.getByRole('button', { name: '置顶' }).click()
  await says(page, '已置顶')
  await expect(page.getByRole('button', { name: '取消置顶' })).toBeVisible()

  const comment = page.locator('.comment-body').first()
  await comment.getByRole('button', { name: '禁言' }).click()
  for (const decision of ['取消', '确定']) {
    await page.getByRole('button', { name: '3天' }).click()
    await expect(page.getByText('是否确认禁言该成员？')).toBeVisible()
    await topButton(page, decision).click()
  }
  await expect(comment.getByRole('button', { name: '已禁言' })).toBeVisible()
  expect(server.requests.of('circleMembers/toBanSpeak')[0]!.body).toMatchObject({ banType: 1 })
})
