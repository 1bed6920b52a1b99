import { readFileSync } from 'node:fs'
import type { BrowserContext, Page } from '@playwright/test'
import { realNames } from '../server/account/realNames'
import { button, says, topButton } from './support/steps'
import { expect, test } from './support/test'

const newcomer = '13800138014'
const card = readFileSync(new URL('../server/pictures/post-01.webp', import.meta.url))

const answers = (given: Record<string, string>) => ({
  prepare: (context: BrowserContext) =>
    context.addInitScript((given) => (window.devicePanel = { answers: given }), given),
})

async function openForm(page: Page) {
  await page.getByRole('button', { name: '实名认证' }).click()
  await expect(page).toHaveURL(/RealNameVerification/)
}

/** The number is shown as the certificate has it. */
async function fill(page: Page, number: string, typed: string) {
  await page.getByLabel('真实姓名').fill('王䶮•陈𬭎')
  await page.getByLabel('证件号码').fill(typed)
  await page.getByRole('checkbox').click()
  await expect(page.getByLabel('证件号码')).toHaveValue(number)
}

test('a face that was not recognised is never told as done, and photos wait for their review', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({
    as: newcomer,
    address: '/pages/Setting/index',
    ...answers({ 人脸核验插件: '已安装', 人脸核验: '未通过' }),
  })
  await openForm(page)
  await fill(page, '11010519491231002X', '11010519491231002x')
  await button(page, '提交认证').dblclick()
  await expect(page).toHaveURL(/Setting\/index/)
  await says(page, '认证失败')
  await expect(page.getByRole('button', { name: '实名认证' })).toContainText('认证失败')
  expect(server.requests.of('userReal/initFaceVerify').map(({ body }) => body)).toMatchObject([
    { realName: '王䶮·陈𬭎' },
  ])

  // Nobody is told to wait for a check that has failed.
  await page.goto('/#/pages/group/GroupTypeSelection')
  await page.getByRole('button', { name: '普通拼团' }).click()
  await expect(button(page, '去认证')).toBeVisible()
  await button(page, '暂不认证').click()
  await page.goBack()

  await openForm(page)
  await page.getByRole('button', { name: '二代居民身份证' }).click()
  await page.getByRole('option', { name: '港澳居民身份证' }).click()
  await expect(page.getByRole('option', { name: '港澳居民身份证', selected: true })).toBeVisible()
  await button(page, '确定').click()
  await fill(page, 'A1234563', 'a123456（3）')
  await expect(button(page, '提交认证')).toBeDisabled()
  const choose = async (side: string, buffer: Buffer) => {
    const chooser = page.waitForEvent('filechooser')
    await button(page, side).click()
    await (await chooser).setFiles({ name: 'card.png', mimeType: 'image/png', buffer })
  }
  await choose('上传证件正面', Buffer.alloc(0))
  await says(page, '未获取到图片，请重新选择')
  for (const side of ['上传证件正面', '上传证件反面']) {
    await choose(side, card)
    await expect(button(page, side).getByText('点击重新上传')).toBeVisible()
  }
  server.faults.add({ path: 'userReal/specialVerify', drop: 'answer' })
  await button(page, '提交认证').click()
  await says(page, '认证完成，请等待审核')
  await expect(page).toHaveURL(/Setting\/index/)

  // A curious tap doesn't end the review.
  await page.getByRole('button', { name: '实名认证' }).click()
  await button(page, '重新认证').click()
  await says(page, '认证审核中，请耐心等待')
  server.clock.move(2 * 60_000)
  await expect(page.getByRole('button', { name: '实名认证' })).toContainText('已认证')
})

test('what counts is the server’s decision, not the face', async ({ openPhone, server }) => {
  const page = await openPhone({
    as: newcomer,
    address: '/pages/Setting/index',
    ...answers({ 人脸核验插件: '已安装' }),
  })
  await openForm(page)
  await fill(page, '11010519491231002X', '11010519491231002X')
  await button(page, '提交认证').click()
  await expect(button(page, '通过')).toBeVisible()
  // Somebody else is quicker with the same certificate.
  const [check] = server.db(realNames).filter(({ idCard }) => idCard === '11010519491231002X')
  server.db(realNames).add({ ...check!, id: 1 })
  await button(page, '通过').click()
  await says(page, '认证失败')
  await expect(page.getByRole('button', { name: '实名认证' })).toContainText('认证失败')
})

test('a failure that could not be reported leaves the page open for another try', async ({ openPhone, server }) => {
  const page = await openPhone({
    as: newcomer,
    address: '/pages/Setting/index',
    ...answers({ 人脸核验插件: '已安装' }),
  })
  await openForm(page)
  await fill(page, '11010519491231002X', '11010519491231002X')
  server.faults.add({ path: 'userReal/faceVerifyFail', message: '稍后再试' })
  await button(page, '提交认证').click()
  await button(page, '取消').click()
  await says(page, '稍后再试')
  await topButton(page, '提交认证').click()
  await button(page, '通过').click()
  await says(page, '认证完成，请等待审核')
  await expect(page.getByRole('button', { name: '实名认证' })).toContainText('已认证')
})
