import { writeFileSync } from 'node:fs'
import type { Locator, Page, Request } from '@playwright/test'
import { samplePassword } from './browser'
import type { RunningServer } from '../../server'
import { rowsMoved } from '../../src/composables/useBusy'
import { expect, test } from './test'

export { listen, says } from './toasts'

/** 林小满, whose life fills the town. */
export const me = '13800138000'

// Two people who have never written to each other, or to anybody.
export const che = { as: '13800138010', id: 11, name: '阿澈' }
export const pumpkin = { as: '13800138013', id: 14, name: '南瓜不是瓜' }

export const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })

/**
 * The covered pages stay in the document: what is tapped belongs to the one on top. A tap holds on to the button that it
 * has found, so none beneath may count, not even while the one on top is still on its way.
 */
export const topButton = (page: Page, name: string) => button(page, name).and(page.locator(':not([inert] *)')).last()

/** What was on its way when the clock leapt has timed out. */
export const leapErrors = /TransportError: timeout/

/** The login is over at the next of these calls. Time would end it for them all, and a late one might ask first. */
export function endLoginAt(server: RunningServer, path: string) {
  for (const refused of [path, 'user/refreshToken']) server.faults.add({ path: refused, code: 401 })
}

/**
 * As long as the app rests after a step, unless told otherwise. The page itself counts, behind all that it has timed
 * before: a busy machine lets it lag behind the test.
 */
export const pause = (page: Page, time = rowsMoved) =>
  page.evaluate((left) => new Promise<void>((over) => setTimeout(over, left)), time)

/** Refused, an order is read a second time: what is done next to it goes by that. */
export function readAgain(page: Page, path: string) {
  let readings = 0
  return settled(page.waitForRequest((request) => request.url().includes(path) && ++readings === 2))
}

/** The app has the answer to this, however late, and has done what it does with it. */
export async function settled(asked: Promise<Request>) {
  const request = await asked
  await (await request.response())?.finished()
  await pause(request.frame().page())
}

/** Lists come in pages and draw a few rows with each frame: scrolls on until so many are there. */
export const scrollUntil = (rows: Locator, count: number) =>
  expect(async () => {
    await rows.last().scrollIntoViewIfNeeded()
    await expect(rows).toHaveCount(count, { timeout: 500 })
  }).toPass()

export const bubbles = (page: Page) => page.locator('.message-row')

/** A large file to choose. The browser reads it from the disk: through the test's line to it, megabytes take seconds. */
export function fileOnDisk(name: string, content: Buffer) {
  const path = test.info().outputPath(name)
  writeFileSync(path, content)
  return path
}

/** Waits until the phone has caught up, so that the server may push. */
export const connected = (server: RunningServer, userId: number) =>
  expect
    .poll(() => server.requests.of('systemMessageRecord/getUnreadCount').some((one) => one.userId === userId))
    .toBe(true)

/** Turns to another app for a moment. */
export async function leaveAndReturn(page: Page) {
  for (const state of ['hidden', 'visible']) {
    await page.evaluate((now) => {
      Object.defineProperty(document, 'visibilityState', { value: now, configurable: true })
      document.dispatchEvent(new Event('visibilitychange'))
    }, state)
  }
}

/** A finger that swipes to the side as a real one does, so that the browser scrolls by itself. It may rest first. */
export async function finger(page: Page, { height = 500, rest = 0 } = {}) {
  // Raw touches ask nobody whether the page takes them yet.
  await page.locator('.page-host').first().waitFor({ state: 'attached' })
  await expect(page.locator('.arriving')).toHaveCount(0)
  const phone = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', x?: number) =>
    phone.send('Input.dispatchTouchEvent', { type, touchPoints: x === undefined ? [] : [{ x, y: height }] })
  return async (distance: number, start = distance < 0 ? 320 : 70) => {
    await touch('touchStart', start)
    if (rest) await page.waitForTimeout(rest)
    for (let step = 1; step <= 10; step++) {
      await touch('touchMove', start + (distance * step) / 10)
      await page.waitForTimeout(16)
    }
    await touch('touchEnd')
  }
}

/** Writes a word as most phones' keyboards do: it stays underlined, and may still change. */
export async function compose(page: Page, text: string) {
  const keyboard = await page.context().newCDPSession(page)
  await keyboard.send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length })
}

/** On the sign-in page. */
export async function fillPassword(page: Page, phone = me, password = samplePassword) {
  await page.getByRole('tab', { name: '密码登录' }).click()
  await page.getByPlaceholder('请输入手机号').fill(phone)
  await page.getByPlaceholder('请输入密码').fill(password)
}

const picture = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
  'base64',
)

/** Picks one for the button with this label. */
export async function addPicture(page: Page, label: string) {
  const chooser = page.waitForEvent('filechooser')
  await topButton(page, label).click()
  await (await chooser).setFiles(fileOnDisk('goods.png', picture))
}

/** The cards that a seller's goods page shows by now, not those of the lists beside it. */
export const goodsCards = (page: Page) => page.locator('.panel:not([inert]) .panel:not([inert]) .goods-card')

/** Fills in the only goods of a new shop and puts it on sale. */
export async function sellFirstGoods(page: Page, goods: { name: string; price: string; stock: string }) {
  const card = goodsCards(page)
  await card.getByLabel('商品名').fill(goods.name)
  await card.getByLabel('价格').fill(goods.price)
  await card.getByLabel('库存').fill(goods.stock)
  await addPicture(page, '商品图片')
  await expect(card.locator('img')).toBeVisible()
  await card.getByRole('button', { name: '上架' }).click()
  await topButton(page, '确定').click()
  await expect(card).toHaveCount(0)
}
