import { people } from '../server/world/people'
import { button, che, compose, fillPassword, pumpkin, says, settled } from './support/steps'
import { expect, test } from './support/test'

test('words find their place in the middle of an introduction', async ({ openPhone }) => {
  const page = await openPhone({ as: pumpkin.as, address: '/pages/profile/EditProfile' })
  await page.getByRole('button', { name: '简介' }).click()
  const field = page.getByRole('textbox', { name: '编辑简介' })
  await field.fill('画画\n吃谷')
  await field.press('ArrowUp')
  await field.press('End')
  await page.keyboard.type(' 做手帐\n\n也')
  await expect(field).toHaveValue('画画 做手帐也\n吃谷')
})

test('a word that the keyboard still underlines belongs to the name', async ({ openPhone }) => {
  const page = await openPhone({ as: pumpkin.as, address: '/pages/profile/EditProfile' })
  await page.getByRole('button', { name: '昵称' }).click()
  const field = page.getByRole('textbox', { name: '编辑昵称' })
  await field.fill('南瓜 ')
  await compose(page, 'ok')
  await field.press('Enter')
  await expect(page.getByRole('button', { name: '昵称' })).toContainText('南瓜 ok')
})

test('a profile is changed only after it has come, and keeps what was not touched', async ({ openPhone, server }) => {
  const page = await openPhone({ as: pumpkin.as })
  await expect(page.getByTestId('feed-card').first()).toBeVisible()
  server.faults.add({ path: 'user/getUserInfo', success: false, message: '忙不过来了' })
  await page.goto('/#/pages/profile/EditProfile')
  await expect(button(page, '重新加载')).toBeVisible()
  await expect(button(page, '保存')).toHaveCount(0)
  await button(page, '重新加载').click()

  await page.getByRole('button', { name: '生日' }).click()
  const months = page.getByRole('listbox', { name: '月' })
  await expect(months.getByRole('option', { name: '10月', selected: true })).toBeVisible()
  // November has no 31st: it only passes by, as long as the finger is on the wheel.
  await months.evaluate(async (wheel) => {
    const row = wheel.clientHeight / 5
    wheel.dispatchEvent(new TouchEvent('touchstart'))
    wheel.scrollTop = 10 * row
    await new Promise((passed) => wheel.addEventListener('scroll', passed, { once: true }))
    wheel.scrollTop = 11 * row
    wheel.dispatchEvent(new TouchEvent('touchend'))
  })
  await button(page, '确定').click()
  await expect(page.getByRole('button', { name: '生日' })).toContainText('1997-12-31')
  // Saved on another phone meanwhile.
  server.db(people).find(pumpkin.id)!.personDescribe = '手办涂装六年'
  await button(page, '保存').click()
  await expect
    .poll(() => server.requests.of('user/updateUserInfo').pop()?.body)
    .toMatchObject({
      name: pumpkin.name,
      gender: 0,
      birthday: '1997-12-31',
      personDescribe: '手办涂装六年',
    })
})

test('a name that was left while it was being saved shows at the next visit, and stays', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: pumpkin.as })
  const row = (name: string) => page.getByRole('button', { name })
  await expect(page.getByTestId('feed-card').first()).toBeVisible()
  await page.goto('/#/pages/profile/EditProfile')
  await row('昵称').click()
  await page.getByRole('textbox', { name: '编辑昵称' }).fill('冬瓜')
  await page.keyboard.press('Enter')
  const goOn = server.faults.hold({ path: 'user/updateUserInfo' })
  const asked = page.waitForRequest('**/user/updateUserInfo')
  await button(page, '保存').click()
  await asked
  await page.goBack()
  await expect(row('昵称')).toHaveCount(0)
  await page.goto('/#/pages/profile/EditProfile')
  goOn()
  await expect(row('昵称')).toContainText('冬瓜')
  await row('简介').click()
  await page.getByRole('textbox', { name: '编辑简介' }).fill('换谷')
  await button(page, '确认').click()
  await button(page, '保存').click()
  await expect.poll(() => server.db(people).find(pumpkin.id)).toMatchObject({ name: '冬瓜', personDescribe: '换谷' })
})

test('a profile that is still being saved at a sign-out goes to nobody else', async ({ openPhone, server }) => {
  const page = await openPhone({ as: pumpkin.as, address: '/pages/profile/EditProfile' })
  await expect(button(page, '保存')).toBeEnabled()
  let goOn = () => {}
  const held = new Promise<void>((resolve) => (goOn = resolve))
  await page.route(
    '**/user/getUserInfo',
    async (route) => {
      const response = await route.fetch()
      await held
      await route.fulfill({ response })
    },
    { times: 1 },
  )
  const asked = page.waitForRequest('**/user/getUserInfo')
  await button(page, '保存').click()
  await page.evaluate(() => void (location.hash = '/pages/Setting/index'))
  await button(page, '退出登录').click()
  await button(page, '退出').click()
  await fillPassword(page, che.as)
  await button(page, '立即登录').click()
  await says(page, '登录成功')
  goOn()
  await settled(asked)
  expect(server.requests.of('user/updateUserInfo')).toHaveLength(0)
})
