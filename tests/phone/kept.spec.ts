import { fileURLToPath } from 'node:url'
import type { Page } from '@playwright/test'
import { articles } from '../../server/posts/articles'
import { sendPrivateMessage } from '../../server/chat/rules'
import { people } from '../../server/world/people'
import { button, che, connected, fillPassword, me, pause, says, topButton } from '../support/steps'
import type { MemoryFiles } from './memoryFiles'
import { expect, test } from './test'

/** What the app's storage holds on the phone's disk; an empty text for nothing. */
function onDisk(files: MemoryFiles, key: string) {
  const path = files.paths().find((one) => one.endsWith(`/storage/${key}`))
  return path ? files.find(path)!.toString() : ''
}

test('a phone that never opened its list of chats has one without a network, too', async ({ startPhone, server }) => {
  const { page, shell } = await startPhone({ as: me })
  await connected(server, 1)
  sendPrivateMessage(server, server.db(people).find(che.id)!, 1, JSON.stringify({ type: 'text', content: '在吗' }))
  await expect.poll(() => onDisk(shell.files, 'QVN_chat_messages')).toContain('在吗')

  await shell.setOffline(true)
  await page.reload()
  await page.locator('.tab-bar').last().getByText('消息').click()
  const row = page.locator('.swipe-row', { hasText: che.name })
  await expect(row).toContainText('在吗')

  // Raw touches ask nobody whether the page takes them yet.
  await expect(page.locator('.arriving')).toHaveCount(0)
  const { x, y } = (await row.boundingBox())!
  await page.mouse.move(x + 300, y + 30)
  await page.mouse.down()
  await page.mouse.move(x + 200, y + 30, { steps: 5 })
  await page.mouse.up()
  await button(page, '删除').click()
  await button(page, '确定').click()
  await says(page, '网络中断')
  await expect(row).toContainText('在吗')
})

const question = '上次有动态还没写完，要继续写吗？'
const newPost = '/pages/release/release?type=image&Entrance=RE_MEN'
const title = (page: Page) => page.getByPlaceholder('添加标题').last()
const content = (page: Page) => page.getByPlaceholder('添加正文').last()
const unfinished = (files: MemoryFiles) => onDisk(files, 'unfinished_writings')

type Phone = Awaited<ReturnType<Parameters<Parameters<typeof test>[2]>[0]['startPhone']>>

/** Another app covers this one, as the camera does, and Android takes its memory. */
async function closeBehindCamera({ page, shell, context }: Phone, written: string) {
  await shell.show(page, false)
  await expect.poll(() => unfinished(shell.files)).toContain(written)
  await context.close()
  return shell.files
}

/** The start is over by then. */
async function isAskedNothing({ page, shell }: Phone) {
  await expect.poll(() => shell.of('LocalNotifications.requestPermissions').length).toBe(1)
  await expect(page.getByTestId('feed-card').first()).toBeVisible()
  await expect(page.getByRole('dialog')).toHaveCount(0)
}

test('a post that Android closed behind the camera is offered, whole, until it is out', async ({
  startPhone,
  server,
}) => {
  let phone = await startPhone({ as: me })
  await phone.open(newPost)
  await title(phone.page).fill('返图')
  await content(phone.page).fill('刚拍的')
  await button(phone.page, '添加图片').click()
  const chooser = phone.page.waitForEvent('filechooser')
  await phone.page.getByText('拍照', { exact: true }).click()
  await (await chooser).setFiles(fileURLToPath(new URL('../../server/pictures/post-01.webp', import.meta.url)))
  await expect(button(phone.page, '查看第1张图片')).toBeVisible()
  await button(phone.page, '#标签').click()
  const tag = phone.page.locator('.pill').first()
  const tagName = (await tag.innerText()).trim()
  await tag.click()
  await expect(button(phone.page, `移除标签 ${tagName}`)).toBeVisible()

  // Back alive: nothing is asked and nothing doubled.
  await phone.shell.show(phone.page, false)
  await phone.shell.show(phone.page, true)
  await expect(phone.page.getByRole('dialog')).toHaveCount(0)
  await content(phone.page).fill('刚拍的，真好看')

  const files = await closeBehindCamera(phone, '真好看')
  phone = await startPhone({ files })
  await expect(phone.page.getByText(question)).toBeVisible()
  await button(phone.page, '继续写').click()
  await expect(title(phone.page)).toHaveValue('返图')
  await expect(content(phone.page)).toHaveValue('刚拍的，真好看')
  await expect(button(phone.page, '查看第1张图片')).toBeVisible()
  await expect(button(phone.page, `移除标签 ${tagName}`)).toBeVisible()
  await button(phone.page, '发布动态').click()
  await expect(phone.page).toHaveURL(/article\/article\?id/)
  expect(server.requests.of('article/pubArticle')[0]!.body).toMatchObject({ title: '返图', tags: [{ name: tagName }] })
  await expect.poll(() => unfinished(files)).toBe('[]')
  await phone.context.close()
  await isAskedNothing(await startPhone({ files }))
})

test('who else signs in is offered nothing and loses nothing; what is discarded is gone', async ({ startPhone }) => {
  let phone = await startPhone({ as: me })
  await phone.open(newPost)
  await title(phone.page).fill('写了一半')
  const files = await closeBehindCamera(phone, '写了一半')

  phone = await startPhone({ files, as: che.as })
  await isAskedNothing(phone)
  await phone.open(newPost)
  await expect(title(phone.page)).toHaveValue('')
  await title(phone.page).fill('别人的')
  await closeBehindCamera(phone, '别人的')

  for (const key of ['token', 'refreshToken', 'userInfo']) {
    files.methods.deleteFile!({ path: `storage/${key}`, directory: 'DATA' })
  }
  phone = await startPhone({ files })
  await phone.open('/pages/login/MobileLogin')
  await fillPassword(phone.page, me)
  await button(phone.page, '立即登录').click()
  await button(phone.page, '丢弃').click()
  await expect.poll(() => unfinished(files)).not.toContain('写了一半')
  expect(unfinished(files)).toContain('别人的')
  await phone.open(newPost)
  await expect(title(phone.page)).toHaveValue('')
})

test('a post that was being sent when the app was closed is neither offered nor published twice', async ({
  startPhone,
  server,
}) => {
  const published = () => server.db(articles).filter((post) => post.title === '信号不好').length
  let phone = await startPhone({ as: me })
  await phone.open('/pages/circle/PublishArticle?id=1&role=0&type=text')
  await title(phone.page).fill('信号不好')
  await content(phone.page).fill('人太多了')
  const goOn = server.faults.hold({ path: 'article/pubArticle' })
  await button(phone.page, '发布动态').click()
  await expect(button(phone.page, '发布动态')).toHaveAttribute('aria-busy', 'true')
  const files = await closeBehindCamera(phone, '信号不好')

  // Not out yet: it goes on where it was.
  phone = await startPhone({ files })
  await button(phone.page, '继续写').click()
  await expect(content(phone.page)).toHaveValue('人太多了')
  await closeBehindCamera(phone, '信号不好')
  goOn()
  await expect.poll(published).toBe(1)

  phone = await startPhone({ files })
  await expect.poll(() => unfinished(files)).toBe('[]')
  await isAskedNothing(phone)
})

test('a phone that dies while it stores a post still has what stood there before', async ({ startPhone }) => {
  const { page, shell, context, open } = await startPhone({ as: me })
  await open(newPost)
  await title(page).fill('写了一半')
  await shell.show(page, false)
  await expect.poll(() => unfinished(shell.files)).toContain('写了一半')
  await shell.show(page, true)

  const { writeFile } = shell.files.methods
  let isHalfWritten = false
  shell.answers['Filesystem.writeFile'] = (file) => {
    if (!file.data.includes('差不多了')) return writeFile!(file)
    writeFile!({ ...file, data: file.data.slice(0, file.data.length / 2) })
    isHalfWritten = true
    return new Promise(() => {})
  }
  await title(page).fill('差不多了')
  await shell.show(page, false)
  await expect.poll(() => isHalfWritten).toBe(true)
  await context.close()

  const next = await startPhone({ files: shell.files })
  await button(next.page, '继续写').click()
  await expect(title(next.page)).toHaveValue('写了一半')
})

test('a post that was only opened for editing is not kept: going on would undo what is newer', async ({
  startPhone,
}) => {
  const phone = await startPhone({ as: me })
  await phone.open('/pages/release/release?ArticleId=1&Entrance=RE_MEN')
  await expect(title(phone.page)).not.toHaveValue('')
  const opened = await title(phone.page).inputValue()
  await phone.shell.show(phone.page, false)
  await pause(phone.page, 500)
  expect(unfinished(phone.shell.files)).not.toContain(opened)
  await phone.shell.show(phone.page, true)
  await title(phone.page).fill('改过的')
  await closeBehindCamera(phone, '改过的')
})

test('an iPhone that closed only the page brings the post back by itself', async ({ startPhone }) => {
  const { page, shell, open } = await startPhone({ as: me, platform: 'ios' })
  await open(newPost)
  await title(page).fill('写了一半')
  await shell.show(page, false)
  await expect.poll(() => unfinished(shell.files)).toContain('写了一半')
  await page.reload()
  await expect(title(page)).toHaveValue('写了一半')
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await topButton(page, '返回').click()
  await button(page, '直接退出').click()
  await expect.poll(() => unfinished(shell.files)).toBe('[]')
})
