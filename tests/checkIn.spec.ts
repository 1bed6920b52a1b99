import type { BrowserContext, Page } from '@playwright/test'
import type { RunningServer } from '../server'
import { checkInActivities } from '../server/account/checkInActivity'
import { rewardClaims } from '../server/account/checkInRewards'
import { checkIns } from '../server/account/checkIns'
import { button, says, topButton } from './support/steps'
import { expect, test } from './support/test'

/** Has checked in on no day yet, and has an address. */
const who = { as: '13800138015', id: 16 }
const hour = 3600_000

/** Phone and server alike, at a time in Beijing that no sample reaches. */
function at(server: RunningServer, time: string) {
  const moment = Date.parse(`2031-03-${time}:00+08:00`)
  server.clock.move(moment - server.clock.now())
  return (context: BrowserContext) => context.clock.install({ time: moment })
}

const today = (page: Page) => page.locator('.day.today')
const daysSigned = (server: RunningServer) =>
  server
    .db(checkIns)
    .filter(({ userId }) => userId === who.id)
    .map(({ date }) => date)

test.describe('in Tokyo', () => {
  test.use({ timezoneId: 'Asia/Tokyo' })

  test('the day is the server’s, and a page that stays open overnight offers the next one', async ({
    openPhone,
    server,
    expectedErrors,
  }) => {
    expectedErrors.push(/401/) // The login has to be renewed by then.
    const page = await openPhone({ as: who.as, address: '/pages/CheckIn/index', prepare: at(server, '20T23:30') })
    await expect(today(page)).toHaveText('20')
    await button(page, '签到').dblclick()
    await says(page, '签到成功')
    await expect(button(page, '已签到')).toBeVisible()
    expect(server.requests.of('signUserRecord/sign')).toHaveLength(1)

    server.clock.move(9 * hour)
    await page.clock.fastForward(9 * hour)
    await expect(today(page)).toHaveText('21')
    await button(page, '签到').click()
    await expect.poll(() => daysSigned(server)).toEqual(['2031-03-20', '2031-03-21'])
  })
})

test('a phone that is some seconds fast offers the new day, too', async ({ openPhone, server }) => {
  const page = await openPhone({ as: who.as, address: '/pages/CheckIn/index', prepare: at(server, '20T23:59') })
  await button(page, '签到').click()
  await expect(button(page, '已签到')).toBeVisible()
  server.clock.move(56_000)
  await page.clock.fastForward(60_000)
  server.clock.move(5000)
  await page.clock.fastForward(5000)
  await expect(today(page)).toHaveText('21')
  await expect(button(page, '签到')).toBeVisible()
})

test('a page that stays open until the activity ends is left', async ({ openPhone, server, expectedErrors }) => {
  expectedErrors.push(/401/)
  const page = await openPhone({ as: who.as, address: '/pages/profile/index', prepare: at(server, '20T23:30') })
  await button(page, '签到').click()
  await expect(today(page)).toHaveText('20')
  server.db(checkInActivities).remove(1)
  server.clock.move(hour)
  await page.clock.fastForward(hour)
  await says(page, '签到数据异常')
  await expect(page).toHaveURL(/profile\/index/)
})

test('a check-in whose answer gets lost counts, and the page says so', async ({
  openPhone,
  server,
  expectedErrors,
}) => {
  expectedErrors.push(/ERR_EMPTY_RESPONSE/)
  const page = await openPhone({ as: who.as, address: '/pages/CheckIn/index' })
  server.faults.add({ path: 'signUserRecord/sign', drop: 'answer', times: Infinity })
  await button(page, '签到').click()
  await says(page, '签到成功')
  await expect(button(page, '已签到')).toBeVisible()
})

test('a parcel for six days: one question, one address, one claim', async ({ openPhone, server }) => {
  const prepare = at(server, '20T12:00')
  for (const day of [15, 16, 17, 18, 19]) server.db(checkIns).add({ userId: who.id, date: `2031-03-${day}` })
  const page = await openPhone({ as: who.as, address: '/pages/CheckIn/index', prepare })
  const sixDays = page.locator('.reward-rows li', { hasText: '3月签到6天奖励' }).getByRole('button')
  await expect(sixDays).toHaveText('未满足')
  await button(page, '签到').click()
  await expect(sixDays).toHaveText('领取')
  await sixDays.click()
  await button(page, '确定').click()
  await page.locator('.address').dblclick()
  await expect(page).toHaveURL(/CheckIn/)
  const popup = page.locator('.reward-confirm')
  await expect(popup).toContainText('138****8015')
  server.faults.add({ path: 'signGetRewardRecord/getRecord', delay: 300 })
  await topButton(page, '确认').dblclick()
  await expect(sixDays).toHaveText('已领取')
  await expect(popup).toBeHidden()
  expect(server.db(rewardClaims).filter(({ userId }) => userId === who.id)).toHaveLength(1)
  await button(page, '领取记录').click()
  await expect(page.locator('.claimed-reward')).toContainText('待发货')
})
