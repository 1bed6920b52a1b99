import { readFileSync } from 'node:fs'
import type { BrowserContext, Page } from '@playwright/test'
import type { ArticleDraft } from '../src/api/article'
import { articles } from '../server/posts/articles'
import { call } from '../server/testing'
import { personNamed } from '../server/world/people'
import { tags } from '../server/world/tags'
import { button, endLoginAt, fillPassword, listen, me, pause, says, settled, topButton } from './support/steps'
import { expect, test } from './support/test'

const newPost = (type: 'text' | 'image') => `/pages/release/release?type=${type}&Entrance=RE_MEN`

const title = (page: Page) => page.getByPlaceholder('添加标题')
const content = (page: Page) => page.getByPlaceholder('添加正文')
const publish = (page: Page) => page.getByRole('button', { name: '发布动态' }).click()

/** Opens the composer from the home tab, so that there is a page to go back to. */
async function openComposer(page: Page, address: string) {
  await page.locator('.page-host > *').first().waitFor()
  await page.goto(`/#${address}`)
  await title(page).waitFor()
}

const picture = (number: number) => ({
  name: `${number}.png`,
  mimeType: 'image/png',
  buffer: readFileSync(new URL(`../server/pictures/post-0${number}.webp`, import.meta.url)),
})

async function pickPictures(page: Page, ...numbers: number[]) {
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: '添加图片' }).click()
  await (await chooser).setFiles(numbers.map(picture))
}

test('a text post is checked, sent once however often one taps, and takes the composer’s place', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: me })
  await openComposer(page, newPost('text'))
  await publish(page)
  await says(page, '请输入标题')
  await title(page).fill(`${'漫'.repeat(24)}😀`)
  await expect(title(page)).toHaveValue('漫'.repeat(24))
  await publish(page)
  await says(page, '请输入内容')

  await content(page).fill('第一行\n第二行')
  const goOn = server.faults.hold({ path: 'article/pubArticle' })
  await publish(page)
  await publish(page)
  await says(page, '发布中，请勿重复操作')
  goOn()
  await expect(page).toHaveURL(/pages\/article\/article\?id=\d+/)
  expect(server.requests.of('article/pubArticle')).toHaveLength(1)
  await page.goBack()
  await expect(page).toHaveURL(/pages\/home\/index/)
})

test('pictures come as they were picked, all of them or none', async ({ openPhone, server }) => {
  const page = await openPhone({ as: me })
  await openComposer(page, newPost('image'))
  await title(page).fill('返图')
  await content(page).fill('今天的光太好了')
  await publish(page)
  await says(page, '请上传图片')

  const tiles = page.getByRole('button', { name: /^查看第/ })
  server.faults.add({ path: 'file/upload', message: '内容存在违规' })
  await pickPictures(page, 1, 2, 3)
  await says(page, '上传失败')
  await expect(tiles).toHaveCount(0)

  // The first to leave is the last to arrive.
  server.faults.add({ path: 'file/upload', delay: 400 })
  await pickPictures(page, 1, 2, 3)
  await expect(tiles).toHaveCount(3)
  await publish(page)
  await expect(page).toHaveURL(/pages\/article\/article/)
  const [sent] = server.requests.of('article/pubArticle')
  const sizes = await Promise.all(
    (sent!.body as { files: string[] }).files.map(async (address) => (await (await fetch(address)).blob()).size),
  )
  expect(sizes).toEqual([1, 2, 3].map((number) => picture(number).buffer.length))
})

test('a draft survives a refusal, is found again and changes instead of doubling', async ({ openPhone, server }) => {
  const page = await openPhone({ as: me })
  await openComposer(page, newPost('text'))
  await title(page).fill('写了一半')
  server.faults.add({ path: 'article/preArticleCreate', message: '草稿箱满了' })
  await page.getByRole('button', { name: '返回' }).last().click()
  await page.getByRole('button', { name: '保存草稿' }).click()
  await says(page, '草稿箱满了')
  await expect(title(page)).toHaveValue('写了一半')

  const answer = page.waitForResponse(/preArticleCreate/)
  await page.getByRole('button', { name: '存草稿', exact: true }).click()
  const { data: id } = await (await answer).json()
  await says(page, '保存成功')
  await expect(page).toHaveURL(/pages\/home\/index/)

  await openComposer(page, `/pages/release/release?draftId=${id}`)
  await expect(title(page)).toHaveValue('写了一半')
  await content(page).fill('写完了')
  await page.getByRole('button', { name: '返回' }).last().click()
  await expect(page.getByText('是否要保存本次编辑结果？')).toBeVisible()
  await page.getByRole('button', { name: '保存并退出' }).click()
  await says(page, '保存成功')
  expect(server.requests.of('article/updateArticle')[0]?.body).toMatchObject({ id, content: '写完了' })
})

test('an edited post is published by the guard, and never turned into a new one', async ({
  openPhone,
  server,
  expectedErrors,
}) => {
  expectedErrors.push(/500/)
  const page = await openPhone({ as: me })
  await openComposer(page, newPost('text'))
  await title(page).fill('旧标题')
  await content(page).fill('正文')
  await publish(page)
  await expect(page).toHaveURL(/pages\/article\/article/)
  await page.getByText('旧标题').last().waitFor()
  const id = new URLSearchParams(page.url().split('?')[1]).get('id')

  server.faults.add({ path: 'article/getArticle', status: 500 })
  await page.goto(`/#/pages/release/release?ArticleId=${id}&Entrance=RE_MEN`)
  await page.getByRole('button', { name: '重新加载' }).waitFor()
  await publish(page)
  await says(page, '加载失败')
  expect(server.requests.of('article/pubArticle')).toHaveLength(1)

  await page.getByRole('button', { name: '重新加载' }).click()
  await title(page).fill('')
  const saveAndLeave = async () => {
    await page.getByRole('button', { name: '返回' }).last().click()
    await page.getByRole('button', { name: '保存并退出' }).click()
  }
  await saveAndLeave()
  await says(page, '请输入标题')
  await title(page).fill('新标题')
  await saveAndLeave()
  await says(page, '发布成功')
  const sent = server.requests.of('article/pubArticle')[1]?.body as ArticleDraft
  expect([String(sent.id), sent.title]).toEqual([id, '新标题'])
  await expect(page).toHaveURL(/pages\/article\/article/)
})

test('tags, a giveaway and a time are chosen and taken back', async ({ openPhone, server }) => {
  const page = await openPhone({ as: me })
  await openComposer(page, newPost('text'))
  await title(page).fill('标题')
  await content(page).fill('正文')

  await page.getByRole('button', { name: '#标签' }).click()
  await page.getByPlaceholder('请输入您想选择的类型').fill('#没人用过的标签')
  await page.getByRole('button', { name: '搜索' }).click()
  await page.getByRole('button', { name: '没人用过的标签 新' }).click()
  await expect(page.getByRole('button', { name: '移除标签 没人用过的标签' })).toBeVisible()

  const lotteryRow = page.locator('button.gift')
  await lotteryRow.click()
  await page.getByRole('button', { name: '选择', exact: true }).first().click()
  await expect(lotteryRow).not.toHaveText('设置抽送')
  await lotteryRow.click()
  await page.getByRole('button', { name: '已选择' }).click()
  await expect(lotteryRow).toHaveText('设置抽送')

  await page.getByRole('button', { name: '其他设置' }).click()
  await page.getByRole('button', { name: '定时发布' }).click()
  await page.getByRole('option').nth(2).click()
  await expect(page.getByRole('option', { name: '00' }).first()).toHaveAttribute('aria-selected', 'true')
  await page.getByRole('button', { name: '确定' }).click()
  await expect(page.getByRole('button', { name: /^定时发布/ })).toContainText(/ 00:00:00 发布/)
  await expect(page.getByRole('dialog')).toHaveCount(1)
  await pause(page)
  await page.mouse.click(180, 40)
  await publish(page)
  await expect(page).toHaveURL(/pages\/article\/article/)
  expect(server.requests.of('article/pubArticle')[0]?.body).toMatchObject({
    originType: 0,
    originId: null,
    scheduled: 1,
    tags: [{ name: '没人用过的标签' }],
  })
})

test('a large picture may take its time on a slow network', async ({ openPhone, server }) => {
  const page = await openPhone({
    as: me,
    // A minute passes in four seconds.
    prepare: (context) =>
      context.addInitScript(() => {
        const { set } = Object.getOwnPropertyDescriptor(XMLHttpRequest.prototype, 'timeout')!
        Object.defineProperty(XMLHttpRequest.prototype, 'timeout', {
          set(this: XMLHttpRequest, limit: number) {
            set!.call(this, limit / 15)
          },
        })
      }),
  })
  await openComposer(page, newPost('image'))
  server.faults.add({ path: 'file/upload', delay: 1000 })
  await pickPictures(page, 1)
  await expect(page.getByRole('button', { name: '查看第1张图片' })).toBeVisible()
})

test('a searched name is offered as a new tag once, behind all that were found', async ({ openPhone, server }) => {
  for (let number = 1; number <= 31; number++) {
    server.db(tags).add({ name: `星海${number}`, isDefault: false, others: 0 })
  }
  const page = await openPhone({ as: me })
  await openComposer(page, newPost('text'))
  await page.getByRole('button', { name: '#标签' }).click()
  await page.getByPlaceholder('请输入您想选择的类型').fill('星海')
  await page.getByRole('button', { name: '搜索' }).click()
  const pills = page.locator('.pill')
  await expect(pills).toHaveCount(31)
  await pills
    .first()
    .locator('..')
    .evaluate((list) => (list.scrollTop = list.scrollHeight))
  await expect(pills).toHaveCount(32)
  await expect(pills.filter({ hasText: '新' })).toHaveCount(1)
  await expect(pills.last()).toHaveText('星海新')
})

test('mentions survive an edit when the server names the users its own way', async ({ openPhone, server }) => {
  const page = await openPhone({ as: me })
  await page.route('**/article/getArticle', async (route) => {
    const envelope = await (await route.fetch()).json()
    const atUsers = [{ userId: 5, userName: '小明明' }]
    await route.fulfill({ json: { ...envelope, data: { ...envelope.data, atUsers, tags: null } } })
  })
  await openComposer(page, '/pages/release/release?ArticleId=1&Entrance=RE_MEN')
  await expect(page.getByRole('button', { name: '移除提醒 小明明' })).toHaveText('@小明明')
  await publish(page)
  await expect(page).toHaveURL(/pages\/article\/article/)
  expect(server.requests.of('article/pubArticle')[0]?.body).toMatchObject({ id: 1, atUserIds: [5], tagIds: [] })
  // The post's page asks for the record too.
  await page.unrouteAll({ behavior: 'wait' })
})

test('a place near the phone is found, also in a city that is its own province', async ({ openPhone, server }) => {
  const page = await openPhone({
    as: me,
    prepare: async (context) => {
      await context.grantPermissions(['geolocation'])
      await context.setGeolocation({ longitude: 121.3027, latitude: 31.1909 })
    },
  })
  await openComposer(page, newPost('text'))
  await title(page).fill('标题')
  await content(page).fill('正文')
  await page.getByRole('button', { name: '标记地点' }).click()
  await expect(page.getByRole('button', { name: '上海市', exact: true })).toBeVisible()
  const place = page.getByRole('listitem').filter({ hasText: /\d米 / }).nth(1)
  const name = await place.locator('strong').innerText()
  await place.click()
  await expect(button(page, name)).toBeVisible()
  await publish(page)
  await expect(page).toHaveURL(/pages\/article\/article/)
  expect(server.requests.of('article/pubArticle')[0]?.body).toMatchObject({ location: name, ipAddress: '310000' })
})

test('the browser asks before it drops what was typed, and rests while there is nothing', async ({ openPhone }) => {
  const page = await openPhone({ as: me })
  await openComposer(page, newPost('text'))
  const questions: string[] = []
  page.on('dialog', (dialog) => {
    questions.push(dialog.type())
    void dialog.accept()
  })
  await title(page).fill('写了一半')
  await title(page).fill('')
  await page.reload()
  expect(questions).toEqual([])
  await title(page).fill('写了一半')
  await page.reload()
  expect(questions).toEqual(['beforeunload'])
})

test('whoever leaves while a post is sent stays where they went', async ({ openPhone, server }) => {
  const page = await openPhone({ as: me })
  await page.locator('.page-host > *').first().waitFor()
  await page.goto('/#/pages/HomeSearch/HomeSearch')
  for (const [name, call] of [
    ['存草稿', 'article/preArticleCreate'],
    ['发布动态', 'article/pubArticle'],
  ] as const) {
    await page.goto(`/#${newPost('text')}`)
    await title(page).fill('漫展返图')
    await content(page).fill('今天的光太好了')
    const goOn = server.faults.hold({ path: call })
    const asked = page.waitForRequest(new RegExp(call))
    await page.getByRole('button', { name, exact: true }).click()
    await topButton(page, '返回').click()
    await button(page, '离开').click()
    await expect(page).toHaveURL(/HomeSearch/)
    goOn()
    await settled(asked)
    await expect(page).toHaveURL(/HomeSearch/)
  }
})

test('the question about a draft goes when the draft is saved', async ({ openPhone, server }) => {
  const page = await openPhone({ as: me })
  await page.locator('.page-host > *').first().waitFor()
  await page.goto('/#/pages/ArticleDraft/index')
  await page.goto(`/#${newPost('text')}`)
  await title(page).fill('写了一半')
  const goOn = server.faults.hold({ path: 'article/preArticleCreate' })
  await button(page, '存草稿').click()
  await topButton(page, '返回').click()
  await expect(button(page, '继续等待')).toBeVisible()
  goOn()
  await expect(button(page, '继续等待')).toBeHidden()
  await expect(page).toHaveURL(/ArticleDraft/)
  await pause(page, 500)
  await expect(page).toHaveURL(/ArticleDraft/)
})

test('a post that came out beneath another page leaves nothing behind to publish again', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: me })
  await openComposer(page, newPost('text'))
  await title(page).fill('漫展返图')
  await content(page).fill('今天的光太好了')
  server.faults.add({ path: 'article/pubArticle', delay: 800 })
  const answer = page.waitForResponse(/pubArticle/)
  await publish(page)
  await page.goto('/#/pages/HomeSearch/HomeSearch')
  await answer
  await says(page, '发布成功')
  await expect(page).toHaveURL(/HomeSearch/)
  await page.goBack()
  await expect(page).toHaveURL(/pages\/home\/index/)
})

test('what is written when the login ends is there again after the sign-in, once', async ({ openPhone, server }) => {
  const signInAgain = async () => {
    await fillPassword(page)
    await button(page, '立即登录').click()
  }
  const page = await openPhone({ as: me })
  await openComposer(page, newPost('image'))
  await pickPictures(page, 1)
  await expect(button(page, '查看第1张图片')).toBeVisible()
  await title(page).fill('写了很久')
  await content(page).fill('很长的正文')
  endLoginAt(server, 'article/pubArticle')
  const said = await listen(page)
  await publish(page)
  await says(page, '登录已过期')
  expect(await said()).toEqual(['登录已过期'])
  await signInAgain()
  await expect(title(page)).toHaveValue('写了很久')
  await expect(content(page)).toHaveValue('很长的正文')
  await expect(button(page, '查看第1张图片')).toBeVisible()
  await topButton(page, '返回').click()
  await button(page, '直接退出').click()
  await openComposer(page, newPost('image'))
  await expect(title(page)).toHaveValue('')

  await page.goto('/#/pages/article/article?id=1')
  const write = () => topButton(page, '写写评论~').click()
  const comment = page.getByRole('textbox', { name: '写写评论~' })
  await write()
  await page.keyboard.type('明天见')
  endLoginAt(server, 'articleInteract/comment')
  await button(page, '发送').click()
  await button(page, '确定').click()
  await signInAgain()
  await expect(comment).toHaveText('明天见')
  await button(page, '发送').click()
  await says(page, '评论成功')
  await write()
  await expect(comment).toHaveText('')
})

test('a post whose answer never came is not published twice, and takes what was changed since', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({
    as: me,
    address: '/pages/circle/PublishArticle?id=1&role=0&type=text',
    prepare: (context: BrowserContext) => context.clock.install(),
  })
  await title(page).fill('人群里发的')
  await content(page).fill('信号不好')
  const goOn = server.faults.hold({ path: 'article/pubArticle' })
  await publish(page)
  await expect(button(page, '发布动态')).toHaveAttribute('aria-busy', 'true')
  await page.clock.fastForward(30_000)
  await says(page, '保存失败')
  goOn()
  const published = () => server.db(articles).filter(({ title }) => title.startsWith('人群里'))
  await expect.poll(() => published().length).toBe(1)

  await title(page).fill('人群里又发的')
  await publish(page)
  await expect(page).toHaveURL(/home\/index/)
  expect(published().map(({ title }) => title)).toEqual(['人群里又发的'])
})

test('a post whose answer got lost after its page is there again: sent once more it is still one, another leaves it alone', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: me })
  const posts = (name: string) => server.db(articles).filter((post) => post.title === name)
  for (const [first, second, name, call] of [
    ['大厅里发的', '大厅里发的', '发布动态', 'pubArticle'],
    ['出口处发的', '另一篇', '发布动态', 'pubArticle'],
    ['队伍里存的', '又一篇', '存草稿', 'preArticleCreate'],
  ] as const) {
    await openComposer(page, newPost('text'))
    await title(page).fill(first)
    await content(page).fill('信号不好')
    const goOn = server.faults.hold({ path: `article/${call}`, drop: 'answer' })
    await page.getByRole('button', { name, exact: true }).click()
    await topButton(page, '返回').click()
    await button(page, '离开').click()
    await expect(page).toHaveURL(/home\/index/)
    goOn()
    await says(page, '刚才的提交可能没有成功，请检查')
    await openComposer(page, newPost('text'))
    await expect(title(page)).toHaveValue(first)
    await title(page).fill(second)
    await publish(page)
    await expect(page).toHaveURL(/pages\/article\/article/)
    for (const title of [first, second]) expect(posts(title)).toHaveLength(1)
    await page.goBack()
    await expect(page).toHaveURL(/home\/index/)
  }
})

for (const [what, type, hoursAgo] of [
  ['with another picture', 'image', 0],
  ['a day later', 'text', 24],
] as const) {
  test(`the same words ${what} are a post of their own, also at the second try`, async ({ openPhone, server }) => {
    const words = { title: '今日返图', content: '如图' }
    const files = type === 'image' ? ['/app/pictures/post-01.webp'] : []
    const { id: author } = personNamed(server.db, '林小满')
    const { data: id } = await call<number>(server, 'article/pubArticle', { ...words, files }, author)
    const old = server.db(articles).find(id)!
    old.time -= hoursAgo * 3600_000
    const before = structuredClone(old)

    const page = await openPhone({ as: me })
    await openComposer(page, newPost(type))
    await title(page).fill(words.title)
    await content(page).fill(words.content)
    if (type === 'image') await pickPictures(page, 2)
    await expect(page.getByRole('button', { name: /^查看第/ })).toHaveCount(files.length)
    server.faults.add({ path: 'article/pubArticle', drop: true })
    await publish(page)
    await says(page, '网络中断')
    await publish(page)
    await expect(page).toHaveURL(/pages\/article\/article/)
    expect(old).toEqual(before)
    expect(server.db(articles).filter((post) => post.title === words.title)).toHaveLength(2)
  })
}

test('a draft whose answer got lost is one, and no longer one when it is published', async ({ openPhone, server }) => {
  const named = (name: string) => server.db(articles).filter((post) => post.title === name)
  const page = await openPhone({ as: me })
  for (const name of ['存一次', '存好再发']) {
    await openComposer(page, newPost('text'))
    await title(page).fill(name)
    server.faults.add({ path: 'article/preArticleCreate', drop: 'answer' })
    await page.getByRole('button', { name: '存草稿', exact: true }).click()
    await says(page, '网络中断')
    await content(page).fill('后来写的')
    if (name === '存一次') {
      await page.getByRole('button', { name: '存草稿', exact: true }).click()
      await says(page, '保存成功')
    } else await publish(page)
    await expect(title(page)).toHaveCount(0)
    expect(named(name)).toMatchObject([{ content: '后来写的', isDraft: name === '存一次' }])
  }
})

test('what is written after a lost draft came out, without an answer, too, is a draft of its own', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: me })
  await openComposer(page, newPost('text'))
  await title(page).fill('越写越多')
  await content(page).fill('先发的')
  server.faults.add({ path: 'article/preArticleCreate', drop: 'answer' })
  await page.getByRole('button', { name: '存草稿', exact: true }).click()
  await says(page, '网络中断')
  server.faults.add({ path: 'article/pubArticle', drop: 'answer' })
  await publish(page)
  await says(page, '网络中断')
  await content(page).fill('后来写的')
  await page.getByRole('button', { name: '存草稿', exact: true }).click()
  await says(page, '动态已经发布')
  const posts = server.db(articles).filter((post) => post.title === '越写越多')
  expect(posts.map((post) => [post.content, post.isDraft])).toEqual([
    ['先发的', false],
    ['后来写的', true],
  ])
})

test('a post that is out without an answer becomes no draft', async ({ openPhone, server }) => {
  const { id: author } = personNamed(server.db, '林小满')
  const { data: draftId } = await call<number>(server, 'article/preArticleCreate', { title: '草稿' }, author)
  const drafts = () => server.db(articles).filter((post) => post.isDraft && post.userId === author).length
  const page = await openPhone({ as: me })
  for (const [name, address, left] of [
    ['从零写的', newPost('text'), drafts()],
    ['接着写的', `/pages/release/release?draftId=${draftId}`, drafts() - 1],
  ] as const) {
    await openComposer(page, address)
    await title(page).fill(name)
    await content(page).fill('信号不好')
    server.faults.add({ path: 'article/pubArticle', drop: 'answer' })
    await publish(page)
    await says(page, '网络中断')
    await page.getByRole('button', { name: '存草稿', exact: true }).click()
    await says(page, '动态已经发布')
    await expect(page).toHaveURL(/pages\/home\/index/)
    expect(server.db(articles).filter((post) => post.title === name && !post.isDraft)).toHaveLength(1)
    expect(drafts()).toBe(left)
  }
})
