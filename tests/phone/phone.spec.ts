import { readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import type { Locator, Page } from '@playwright/test'
import { sendPrivateMessage } from '../../server/chat/rules'
import { stallNamed } from '../../server/stall/stalls'
import { payTrade } from '../../server/testing'
import { people } from '../../server/world/people'
import { timeLimit } from '../../src/api/timeLimit'
import { button, che, fillPassword, me, says, topButton } from '../support/steps'
import { refuseFiles, Refusal } from './refusal'
import { expect, test } from './test'

const documents = '/storage/emulated/0/Documents'
const photo = fileURLToPath(new URL('../../server/pictures/post-01.webp', import.meta.url))

const home = /#\/pages\/home\/index/
/** Pages and sheets hold the back key off while they arrive. */
const backUntil = (shell: { back(page: Page): Promise<void> }, page: Page, gone: Locator) =>
  expect(async () => {
    await shell.back(page)
    await expect(gone).toBeHidden({ timeout: 500 })
  }).toPass()

for (const platform of ['android', 'ios'] as const) {
  test(`who signs in on ${platform} still is after a restart, also without a network`, async ({ startPhone }) => {
    const first = await startPhone({ platform })
    await first.open('/pages/login/MobileLogin')
    await fillPassword(first.page, me)
    await button(first.page, '立即登录').click()
    await says(first.page, '登录成功')
    await expect.poll(() => first.shell.files.paths().some((path) => path.endsWith('/userInfo'))).toBe(true)
    await first.context.close()

    const { page, shell } = await startPhone({ platform, files: first.shell.files })
    await shell.setOffline(true)
    await page.reload()
    await expect(page.getByText('重新加载')).toBeVisible()
    await shell.setOffline(false)
    await button(page, '重新加载').click()
    await expect(page.locator('.page-host img').first()).toBeVisible()
    await page.locator('.tab-bar').last().getByText('我的').click()
    await expect(page).toHaveURL(/profile\/index/)
  })
}

test('a photo is posted, and a picture saved to the album', async ({ startPhone, server }) => {
  const { page, shell, open } = await startPhone({ as: me })
  const saved: boolean[] = []
  shell.answers['PelluAlbum.save'] = ({ uri }) => void saved.push(shell.files.has(uri))
  await open('/pages/release/release?type=image&Entrance=RE_MEN')
  await page.getByPlaceholder('添加标题').fill('返图')
  await page.getByPlaceholder('添加正文').fill('刚拍的')
  await button(page, '添加图片').click()
  const chooser = page.waitForEvent('filechooser')
  await page.getByText('拍照', { exact: true }).click()
  await (await chooser).setFiles(photo)
  await expect(button(page, '查看第1张图片')).toBeVisible()
  await button(page, '发布动态').click()
  await expect(page).toHaveURL(/article\/article\?id/)
  expect(server.requests.of('file/upload/0')).toHaveLength(1)

  await page.locator('.page-host').last().locator('img[src*="/app/files/"]').first().click()
  await topButton(page, '保存图片').click()
  await says(page, '保存成功')
  expect(saved).toEqual([true])
  expect(shell.files.paths().filter((path) => path.includes('/cache/'))).toEqual([])
})

test('who refuses an older Android the right to all files is asked once, and still sends photos', async ({
  startPhone,
  server,
}) => {
  const { page, shell, open } = await startPhone({ as: me })
  shell.answers['FileTransfer.uploadFile'] = refuseFiles
  await open('/pages/Feedback/index')
  const buffer = readFileSync(photo)
  for (const sent of ['查看第1张图片', '查看第2张图片']) {
    await button(page, '添加图片').click()
    const chooser = page.waitForEvent('filechooser')
    await page.getByText('拍照', { exact: true }).click()
    await (await chooser).setFiles({ name: '上海.webp', mimeType: 'image/webp', buffer })
    await expect(button(page, sent)).toBeVisible()
  }
  expect(shell.of('FileTransfer.uploadFile')).toHaveLength(1)
  const { file } = server.requests.of('file/upload/0')[0]!.body as { file: File }
  expect(Buffer.from(await file.arrayBuffer()).equals(buffer)).toBe(true)
})

test('a message in the background notifies; the back key closes what is open, then leaves', async ({
  startPhone,
  server,
}) => {
  const { page, shell } = await startPhone({ as: me })
  await expect.poll(() => server.requests.of('systemMessageRecord/getUnreadCount').length).toBeGreaterThan(0)
  await shell.show(page, false)
  sendPrivateMessage(server, server.db(people).find(che.id)!, 1, JSON.stringify({ type: 'text', content: '在吗' }))
  await expect
    .poll(() => shell.of('LocalNotifications.schedule')[0]?.notifications[0])
    .toMatchObject({ title: che.name, body: '在吗' })
  await shell.show(page, true)

  await button(page, '发布').click()
  await expect(page.getByRole('dialog')).toBeVisible()
  await backUntil(shell, page, page.getByRole('dialog'))
  expect(shell.of('App.minimizeApp')).toHaveLength(0)
  await shell.back(page)
  await expect.poll(() => shell.of('App.minimizeApp').length).toBe(1)
  await expect(page).toHaveURL(home)
})

test('a document lies where the user finds it, and opens, also after a reinstall', async ({ startPhone }) => {
  const { page, shell, open } = await startPhone({ as: me, documentsAllowed: false })
  shell.files.leaveBehind(`${documents}/PL/商品模板.xlsx`, `${documents}/PL/商品模板 (1).xlsx`)
  await open('/pages/GroupCommodity/ImportGroupData?grouponId=12')
  for (const name of ['商品模板 (2).xlsx', '商品模板 (3).xlsx']) {
    await page.getByRole('button', { name: '点击此处下载模板链接' }).click()
    await says(page, `文件已保存：/Documents/PL/${name}`)
    expect(shell.files.paths()).toContain(`${documents}/PL/${name}`)
  }
  await expect.poll(() => shell.of('PelluDocuments.open').length).toBe(2)
})

test('what the app gave up on a bad line does not arrive beside the second try', async ({ startPhone, server }) => {
  const { page, shell, open } = await startPhone({ as: me })
  // Before the page comes: it holds off taps by the clock of its arrival.
  await page.clock.install()
  await open('/pages/Feedback/index')
  await page.getByText('操作体验').click()
  await page.getByLabel('具体内容').fill('返回键太小')
  const goOn = shell.holdLine()
  await button(page, '提交').click()
  const sent = () => shell.of('CapacitorHttp.request').some(({ url }) => url.endsWith('feedbackInformation/insert'))
  await expect.poll(sent).toBe(true)
  await page.clock.fastForward(timeLimit)
  await says(page, '提交失败，请稍后重试')
  goOn(timeLimit)
  await button(page, '提交').click()
  await says(page, '提交成功')
  expect(server.requests.of('feedbackInformation/insert')).toHaveLength(1)
})

test('an order is paid, or not', async ({ startPhone, server }) => {
  const order = async ({ page, open }: Awaited<ReturnType<typeof startPhone>>) => {
    await open('/pages/GroupOrderdetails/index?groupId=1')
    const goods = page.locator('.page-host').last().locator('.good-item', { hasText: '流星徽章' })
    await goods.getByRole('button', { name: '加购' }).first().click()
    await page.locator('.goods-sheet').last().getByRole('button', { name: '加购' }).click()
    await topButton(page, '提交购买').click()
    await topButton(page, '确认购买').click()
  }
  const bare = await startPhone({ as: me })
  await order(bare)
  await says(bare.page, '暂不支持该支付方式')

  const phone = await startPhone({ as: me, kits: ['PelluPayment'] })
  const { page, shell } = phone
  shell.answers['PelluPayment.pay'] = () => {
    throw new Refusal('requestPayment:fail cancel', '-2')
  }
  await order(phone)
  await says(page, '已取消支付')
  shell.answers['PelluPayment.pay'] = async ({ orderInfo }) => {
    await payTrade(server, /orderNo=(\w+)/.exec(orderInfo)![1])
  }
  await order(phone)
  await says(page, '支付成功')
})

test('a number is called aloud', async ({ startPhone, server }) => {
  const { page, shell, open } = await startPhone({ as: '13800138024' })
  await open(`/pages/StallManageQueues/index?id=${stallNamed(server.db, '小熊掌柜的小摊').id}`)
  await page.getByRole('button', { name: '语音叫号' }).first().click()
  await expect.poll(() => shell.of('PelluSpeech.speak')[0]).toMatchObject({ text: '请21号到摊位核销', rate: 0.88 })
  const { id } = shell.of('PelluSpeech.speak')[0]!
  await shell.tell('PelluSpeech', 'start', { id })
  await expect(page.getByText('正在播放')).toBeVisible()
  await shell.tell('PelluSpeech', 'done', { id })
  await expect(page.getByText('空闲')).toBeVisible()
})

test('an iPhone picks a spreadsheet in its own chooser', async ({ startPhone }) => {
  const { page, shell, open } = await startPhone({ as: me, platform: 'ios' })
  await open('/pages/GroupCommodity/ImportGroupData?grouponId=12')
  await page.getByRole('button', { name: '点击此处下载模板链接' }).click()
  await button(page, '打开文件').click()
  await expect.poll(() => shell.of('PelluDocuments.open').length).toBe(1)
  const buffer = shell.files.take(shell.of('PelluDocuments.open')[0]!.path)

  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: '开始上传文件' }).click()
  await (await chooser).setFiles({ name: '商品.xlsx', mimeType: 'application/octet-stream', buffer })
  await says(page, '导入成功')
})

test('a poster is handed on through the system’s own sheet', async ({ startPhone }) => {
  const { page, shell, open } = await startPhone({ as: me })
  await open('/pages/GroupOrderdetails/index?groupId=1')
  await button(page, '分享').click()
  await button(page, '微信').click()
  await expect.poll(() => shell.of('Share.share').length).toBe(1)
  const [picture] = shell.of('Share.share')[0]!.files
  expect(shell.files.take(picture).subarray(1, 4).toString()).toBe('PNG')
})

test('an iPhone asks once about each text of another app, and never about a command of this one', async ({
  startPhone,
}) => {
  const { page, shell, open } = await startPhone({ as: me, platform: 'ios', copiedOutside: '晚上一起吃饭' })
  const looks = () => shell.of('PelluClipboard.changeCount').length
  /** Who returns while the app still looks at the clipboard starts no second look. */
  const comeBack = async () => {
    const before = looks()
    await expect(async () => {
      await shell.show(page, false)
      await shell.show(page, true)
      await expect.poll(looks, { timeout: 500 }).toBeGreaterThan(before)
    }).toPass()
  }
  await comeBack()
  await expect.poll(() => shell.files.paths().some((path) => path.endsWith('/clipboardReadCount'))).toBe(true)
  await page.reload()
  await comeBack()

  await open('/pages/article/video?id=5')
  await button(page, '分享').click()
  await button(page, '复制链接').click()
  await says(page, '分享口令已复制')
  await comeBack()
  await expect(page.locator('video')).toHaveCount(2)
  await expect.poll(() => shell.clipboard.text).toBe('')

  shell.copyOutside('地铁站见')
  await comeBack()
  await expect.poll(() => shell.clipboard.asked).toEqual(['晚上一起吃饭', '地铁站见'])
})
