import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { readFileSync } from 'node:fs'
import type { Page } from '@playwright/test'
import { feedback } from '../server/routes/feedbackInformation'
import { me, says } from './support/steps'
import { expect, test } from './support/test'

const submit = (page: Page) => page.getByRole('button', { name: '提交' })

/** Opens a page from the home tab, so that there is a page to go back to. */
async function openAbove(page: Page, path: string, query: Record<string, string> = {}) {
  await page.locator('.page-host > *').first().waitFor({ state: 'attached' })
  const pairs = Object.entries(query).map(([key, value]) => `${key}=${encodeURIComponent(value)}`)
  await page.goto(`/#${path}?${pairs.join('&')}`)
}

async function pickPictures(page: Page, count: number) {
  const buffer = readFileSync(new URL('../server/pictures/avatar-01.webp', import.meta.url))
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: '添加图片' }).click()
  const files = Array.from({ length: count }, (_, index) => ({ name: `${index}.png`, mimeType: 'image/png', buffer }))
  await (await chooser).setFiles(files)
}

test('a report keeps the pictures that arrived and goes out once', async ({ openPhone, server }) => {
  const page = await openPhone({ as: me })
  await openAbove(page, '/pages/Report/index', { reportType: '1', reportId: '42' })
  await submit(page).click()
  await says(page, '请填写详情描述')

  server.faults.add({ path: 'file/upload', times: 2, delay: 1 })
  server.faults.add({ path: 'file/upload', message: '内容存在违规' })
  await pickPictures(page, 3)
  await says(page, '图片上传失败')
  await expect(page.getByText('图片补充(2/6)')).toBeVisible()
  await pickPictures(page, 5)
  await expect(page.getByText('图片补充(6/6)')).toBeVisible()
  await expect(page.getByRole('button', { name: '添加图片' })).toHaveCount(0)

  await page.getByText('人身攻击、引战').click()
  await page.getByLabel('详情描述').fill('  一直在骂人 ')
  await submit(page).click()
  await says(page, '提交成功')
  // The page leaves by itself soon; who is quicker taps once more.
  await submit(page)
    .click({ timeout: 400 })
    .catch(() => {})
  await expect(page).toHaveURL(/pages\/home\/index/)
  const sent = server.requests.of('reportInformation/insert')
  expect(sent).toHaveLength(1)
  expect(sent[0]!.body).toMatchObject({
    reportType: 1,
    reportId: '42',
    reportReason: 6,
    reportContent: '一直在骂人',
    fileUrl: expect.stringMatching(/^\["http.*"\]$/),
  })
})

test('a report about nothing is refused, and feedback that failed can be sent again, and arrives once', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: me })
  await openAbove(page, '/pages/Report/index', { reportType: '2' })
  await page.getByLabel('详情描述').fill('广告')
  await submit(page).click()
  await says(page, '缺少举报对象')

  await openAbove(page, '/pages/Feedback/index')
  await page.getByText('操作体验').click()
  await page.getByLabel('具体内容').fill('返回键太小')
  server.faults.add({ path: 'feedbackInformation/insert', message: '稍后再试' })
  await submit(page).last().click()
  await says(page, '稍后再试')
  server.faults.add({ path: 'feedbackInformation/insert', drop: 'answer' })
  await submit(page).last().click()
  await says(page, '网络中断')
  await submit(page).last().click()
  await says(page, '提交成功')
  expect(server.db(feedback).all()).toMatchObject([{ type: 2, content: '返回键太小', pictures: [] }])
})

test('only what the server announces is shown as a page of the app', async ({ openPhone, server }) => {
  const link = (type: string, address: string, params: string, words: string) =>
    `<a data-type="${type}" data-address="${address}" data-params='${params}'>${words}</a>`
  const html =
    link('API', '/v1/system/corporation/myCorporation', '{"from":"banner"}', '报名') +
    link('PAGE', '/pages/policy/index?from=text', '{"type":12,"none":null}', '规范')
  const page = await openPhone({ as: me })
  await openAbove(page, '/pages/WebView/index', { html, name: '官方客服' })
  await expect(page.getByText('链接已失效')).toBeVisible()
  await expect(page.getByText(/报名|官方客服/)).toHaveCount(0)

  const banner = { name: '活动', filePath: '', bannerType: 2, bannerWebStr: html }
  const body = { code: 200, success: true, data: [banner, { ...banner, name: null }] }
  server.faults.add({ path: 'systemBannerConfig/getAllBanners', times: 6, body })
  await openAbove(page, '/pages/WebView/index', { html, name: '活动' })
  const calls = () => server.requests.of('corporation/myCorporation').length
  await page.getByText('报名').waitFor()
  const before = calls()
  await page.getByText('报名').click()
  await says(page, '请求成功')
  expect(calls()).toBe(before + 1)
  await page.getByText('规范').click()
  await expect(page).toHaveURL(/policy\/index\?from=text&type=12$/)
  await openAbove(page, '/pages/WebView/index', { html })
  await expect(page.getByText('报名')).toHaveCount(2)
})

test('a page of the web opens inside the app, but nothing that would run as a part of it', async ({
  openPhone,
  server,
}) => {
  const website = createServer((_, answer) =>
    answer.setHeader('Content-Type', 'text/html').end('<a href="?next">next</a>'),
  )
  await new Promise<void>((listening) => website.listen(0, '127.0.0.1', listening))
  const address = `http://127.0.0.1:${(website.address() as AddressInfo).port}/`

  const page = await openPhone({ as: me })
  for (const url of ['javascript:parent.attacked=1', 'data:text/html,x', `${server.url}/static/logo.png`]) {
    await openAbove(page, '/pages/ExternalWebView/index', { url })
    await expect(page.getByText('这个网页打不开').last()).toBeVisible()
    await expect(page.locator('iframe')).toHaveCount(0)
    await page.goBack()
  }

  await openAbove(page, '/pages/ExternalWebView/index', { url: address })
  await expect(page.getByRole('heading', { name: new URL(address).host })).toBeVisible()
  const shown = page.frameLocator('iframe')
  await shown.getByText('next').click()
  await shown.getByText('next').click()
  await page.getByRole('button', { name: '返回' }).last().click()
  await expect(page).toHaveURL(/pages\/home\/index/)
  await expect(page.locator('iframe')).toHaveCount(0)
  website.close()
})
