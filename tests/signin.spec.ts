import type { Page } from '@playwright/test'
import { sampleUpdates, updates } from '../server/world/updates'
import { button, endLoginAt, fillPassword, says, topButton } from './support/steps'
import { expect, samplePassword, test } from './support/test'

const signInPage = '/pages/login/MobileLogin'
const aboutPage = '/pages/Setting/AboutPellu'
const address = (page: Page) => decodeURIComponent(new URL(page.url()).hash.slice(1))

test('a newcomer signs in by code, after a wrong one, and lands where they wanted to be', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ address: `${signInPage}?redirect=${encodeURIComponent(`${aboutPage}?from=1`)}` })
  const phone = page.getByPlaceholder('请输入您的手机号')
  const code = page.getByPlaceholder('请输入验证码')

  // A mistyped number holds up nobody: each has its own three minutes.
  await phone.fill('13900001112')
  await button(page, '获取验证码').click()
  await expect(page.getByText(/^重新发送/)).toBeVisible()
  // A digit was left out, and is put in with a space.
  await phone.fill('139-0001111')
  await phone.evaluate((field: HTMLInputElement) => field.setSelectionRange(3, 3))
  await page.keyboard.type(' 0')
  await button(page, '获取验证码').click()
  await expect(page.getByText(/^重新发送\(1\d\ds\)$/)).toBeVisible()

  await code.fill('000000'.replace(/^0/, server.sms.last('13900001111')![0] === '0' ? '1' : '0'))
  await button(page, '立即登录').click()
  await says(page, '验证码错误')

  await page.getByRole('tab', { name: '密码登录' }).click()
  await page.getByRole('tab', { name: '手机号登录/注册' }).click()
  await expect(phone).toHaveValue('13900001111')
  await expect(page.getByText(/^重新发送/)).toBeVisible()

  // The server wants another one long before the three minutes are over.
  server.clock.move(5 * 60_000)
  await code.fill(server.sms.last('13900001111')!)
  await button(page, '立即登录').click()
  await says(page, '验证码已失效，请重新获取')
  await button(page, '获取验证码').click()
  await expect(page.getByText(/^重新发送/)).toBeVisible()

  await code.fill(server.sms.last('13900001111')!)
  await button(page, '立即登录').click()
  await says(page, '登录成功')
  await expect(page.getByText('社区规范')).toBeVisible()
  expect(address(page)).toBe(`${aboutPage}?from=1`)
  expect(server.requests.of('user/phoneLogin')[0]!.body).toMatchObject({ phone: '13900001111', phoneCode: '86' })
})

test('a guest is led from cart, chats and profile to the sign-in page, and nothing is refused on the way', async ({
  openPhone,
}) => {
  const page = await openPhone({ address: '/pages/group/index' })
  for (const name of ['购物车', '消息', '我的']) {
    await button(page, name).click()
    await expect.poll(() => address(page)).toContain(signInPage)
    await page.goBack()
  }
})

test('the form says what is wrong before anything is sent, and asks for a missing agreement', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ address: signInPage })
  const mistakes: [phone: string, password: string, text: string][] = [
    ['12800138000', samplePassword, '请输入正确的手机号'],
    ['13800138000', '12345', '请输入正确的密码'],
  ]
  for (const [phone, password, text] of mistakes) {
    await fillPassword(page, phone, password)
    await button(page, '立即登录').click()
    await says(page, text)
  }

  await page.getByText('《用户协议》').click()
  await expect(page.getByText('欢迎使用 Pellu')).toBeVisible()
  await page.goBack()

  await fillPassword(page)
  await page.getByText('已阅读并同意').click({ position: { x: 10, y: 10 } })
  await button(page, '立即登录').click()
  await button(page, '取消').click()
  expect(server.requests.of('user/userLogin')).toHaveLength(0)

  // Who reads the agreement meanwhile is not asked to sign in again.
  const answer = server.faults.hold({ path: 'user/userLogin' })
  await button(page, '立即登录').click()
  await button(page, '确定').click()
  await page.getByText('《用户协议》').click()
  await expect(page.getByText('欢迎使用 Pellu')).toBeVisible()
  answer()
  await says(page, '登录成功')
  await page.goBack()
  await expect.poll(() => address(page)).toBe('/pages/home/index')
  expect(server.requests.of('user/userLogin')).toHaveLength(1)
})

test.describe(() => {
  test.use({ expectedErrors: [/status of 500/] })

  test('a double tap signs in once, and what the server did wrong stays readable', async ({ openPhone, server }) => {
    const page = await openPhone({ address: signInPage })
    await fillPassword(page)
    server.faults.add({ path: 'user/userLogin', status: 500, delay: 200 })
    await button(page, '立即登录').dblclick()
    await says(page, '服务器内部错误')
    expect(server.requests.of('user/userLogin')).toHaveLength(1)
    await expect(page.getByPlaceholder('请输入密码')).toHaveValue(samplePassword)
  })
})

test.describe(() => {
  test.use({ expectedErrors: [/status of 40[13]|WebSocket|请先绑定手机号|同步离线聊天消息失败 登录已过期/] })

  test('calls refused together share one renewal, and the user stays signed in', async ({ openPhone, server }) => {
    const page = await openPhone({
      as: '13800138000',
      address: '/pages/Setting/Blacklist',
      prepare: async () => server.faults.refuseTokens('code403text'),
    })
    await expect(button(page, '移除黑名单').first()).toBeVisible()
    expect(server.requests.of('user/refreshToken')).toHaveLength(1)
  })

  test('an expired login leads to the sign-in page and back again', async ({ openPhone, server }) => {
    const page = await openPhone({ as: '13800138000', address: '/pages/Setting/index' })
    await expect(page.getByText('账号与安全')).toBeVisible()
    server.clock.move(40 * 24 * 3600 * 1000)
    await page.goto('/?restarted#/pages/message/index')
    await expect(button(page, '立即登录')).toBeVisible()
    expect(address(page)).toBe(`${signInPage}?redirect=/pages/message/index`)
    await fillPassword(page)
    await button(page, '立即登录').click()
    await expect.poll(() => address(page)).toBe('/pages/message/index')
  })

  test('a seller who signs in again finds their back offices, the next person their own purchases', async ({
    openPhone,
    server,
  }) => {
    const [group, stall] = ['/pages/MyGroupPage/index', '/pages/StallCenter/index']
    const page = await openPhone({ as: '13800138000', address: group })
    const headed = (title: string) => expect(page.getByRole('heading', { name: title, exact: true })).toBeVisible()
    const signInAgainAs = async (phone: string) => {
      server.clock.move(40 * 24 * 3600 * 1000)
      await page.goto(`/?${phone}#${stall}`)
      await expect(button(page, '立即登录')).toBeVisible()
      await page.reload()
      await fillPassword(page, phone)
      await button(page, '立即登录').click()
      await says(page, '登录成功')
    }
    await button(page, '切换管理').click()
    await headed('拼团后台')
    await page.goto(`/#${stall}`)
    await topButton(page, '切换管理').click()
    await headed('摊位后台')
    await signInAgainAs('13800138000')
    await headed('摊位后台')
    await page.goto(`/#${group}`)
    await headed('拼团后台')

    await signInAgainAs('13800138001')
    await expect.poll(() => address(page)).toBe('/pages/home/index')
    await page.goto(`/#${stall}`)
    await headed('我的逛摊')
    await page.goto(`/#${group}`)
    await headed('我的拼团')
  })

  test('nobody sees the pages of whoever was signed in before', async ({ openPhone, server }) => {
    const page = await openPhone({ as: '13800138000', address: '/pages/GroupAllOrders/index' })
    await page.locator('.order-card').first().click()
    await expect(page).toHaveURL(/OrderDetails/)
    server.clock.move(40 * 24 * 3600 * 1000)
    await page.goto('/#/pages/ShoppingCart/index')
    await expect(button(page, '立即登录')).toBeVisible()
    await fillPassword(page, '13800138001')
    await button(page, '立即登录').click()
    await says(page, '登录成功')
    await expect.poll(() => address(page)).toBe('/pages/home/index')
    await page.goBack()
    await expect(page.locator('.order-card')).toHaveCount(0)
  })

  test('a form that the end of a login interrupts is given back to its owner alone', async ({ openPhone, server }) => {
    const page = await openPhone({ as: '13800138000', address: '/pages/ShippingAddress/index' })
    await button(page, '编辑').first().click()
    const name = page.getByPlaceholder('收件人姓名')
    const street = page.getByPlaceholder('请填写详情地址与门牌号')
    const signInAs = async (phone: string, meanwhile?: () => Promise<unknown>) => {
      endLoginAt(server, 'receiveAddress/update')
      await button(page, '保存地址').click()
      await button(page, '确定').click()
      await expect(button(page, '立即登录')).toBeVisible()
      await meanwhile?.()
      await fillPassword(page, phone)
      await button(page, '立即登录').click()
      await says(page, '登录成功')
    }
    await expect(name).toHaveValue('林小满')
    await street.fill('刚搬的新家 3 楼')
    await signInAs('13800138000')
    await expect(street).toHaveValue('刚搬的新家 3 楼')
    // Browsers give a reloaded page its record back.
    await signInAs('13800138000', () => page.reload())
    await expect(name).toHaveValue('林小满')
    await signInAs('13800138001')
    await expect.poll(() => address(page)).toBe('/pages/home/index')
    await expect(name).toHaveCount(0)
  })

  test('a form stays whole for whoever would rather go on as the login ends, and signs in to save it', async ({
    openPhone,
    server,
  }) => {
    const page = await openPhone({ as: '13800138000', address: '/pages/ShippingAddress/index' })
    await button(page, '编辑').first().click()
    const street = page.getByPlaceholder('请填写详情地址与门牌号')
    await street.fill('刚搬的新家 3 楼')
    endLoginAt(server, 'receiveAddress/update')
    for (const answer of ['取消', '确定']) {
      await button(page, '保存地址').click()
      await button(page, answer).click()
    }
    await fillPassword(page)
    await button(page, '立即登录').click()
    await says(page, '登录成功')
    await expect(street).toHaveValue('刚搬的新家 3 楼')
  })

  test('a WeChat user without a number is asked to bind one and goes on', async ({ openPhone, server }) => {
    const page = await openPhone({
      address: '/pages/login/index',
      prepare: (context) => context.addInitScript(() => (window.devicePanel = { answers: { 微信登录: '同意授权' } })),
    })
    const refused: string[] = []
    page.on('response', (answer) => answer.status() === 403 && refused.push(answer.url().split('/system/')[1]!))
    await button(page, '微信登录').click()
    await says(page, '登录成功')
    // Looking around asks for nothing.
    for (const tab of ['profile', 'message']) await page.goto(`/#/pages/${tab}/index`)
    await expect(page.getByText('新增关注')).toBeVisible()
    await page.goto('/#/pages/Setting/Blacklist')
    await button(page, '去绑定').click()
    // Once more under a new token: it might have been the old one's age.
    expect(refused).toEqual(['userOperate/select', 'userOperate/select'])
    await page.getByPlaceholder('请输入手机号').fill('13900002222')
    await button(page, '发送验证码').click()
    await expect(page.getByText(/s后重发$/)).toBeVisible()
    await page.getByPlaceholder('请输入验证码').fill(server.sms.last('13900002222')!)
    await button(page, '完成').click()
    await says(page, '绑定成功')
    await expect(page.getByText('黑名单').first()).toBeVisible()
  })
})

test('signing out is final, here and after a restart', async ({ openPhone, server }) => {
  const page = await openPhone({ as: '13800138000', address: '/pages/Setting/index' })
  const heartbeats = () => server.requests.of('user/userOnlineHeartbeat').length
  await page.getByText('地址管理').click()
  await button(page, '编辑').first().click()
  const name = page.getByPlaceholder('收件人姓名')
  await expect(name).toHaveValue('林小满')
  // Browsers keep the addresses that they have shown: the form's record comes back without one.
  expect(page.url()).toMatch(/AddAddress$/)
  await page.reload()
  await expect(name).toHaveValue('林小满')
  await page.goBack()
  await page.goBack()
  await expect.poll(heartbeats).toBe(2)
  // A call still under way would be refused.
  await page.waitForLoadState('networkidle')
  await button(page, '退出登录').click()
  await button(page, '退出').click()
  await expect(button(page, '立即登录')).toBeVisible()
  for (let times = 0; times < 3; times++) await page.goForward()
  await expect(button(page, '立即登录')).toBeVisible()
  await page.reload()
  await expect(button(page, '立即登录')).toBeVisible()
  expect(heartbeats()).toBe(2)
})

test('only pages that people share open from the clipboard, and only once', async ({ openPhone }) => {
  const page = await openPhone({
    as: '13800138000',
    address: aboutPage,
    prepare: (context) => context.grantPermissions(['clipboard-read', 'clipboard-write']),
  })
  await expect(page.getByText('社区规范')).toBeVisible()
  const share = (url: string) =>
    page.evaluate((text) => navigator.clipboard.writeText(text), `看看这个 ${command({ type: 'user', url })}`)

  await share('/pages/WebView/index?html=x')
  await page.reload()
  await expect(page.getByText('社区规范')).toBeVisible()
  expect(address(page)).toBe(aboutPage)

  await share('/pages/profile/ViewDetails?userId=2')
  await page.reload()
  await expect.poll(() => address(page)).toBe('/pages/profile/ViewDetails?userId=2')
  await expect.poll(() => page.evaluate(() => navigator.clipboard.readText())).toBe('')
})

test('a changed number ends the login and is the one to sign in with', async ({ openPhone, server }) => {
  const page = await openPhone({ as: '13800138000', address: '/pages/Setting/AccountSecurity' })
  const code = page.getByPlaceholder('请输入验证码')
  await page.getByText('手机号绑定').click()
  await button(page, '发送验证码').click()
  await expect(page.getByText('60s后重发')).toBeVisible()
  await code.fill(server.sms.last('13800138000')!)
  await button(page, '下一步').click()

  await page.getByPlaceholder('请输入手机号').fill('139 0000 3333')
  await button(page, '发送验证码').click()
  await expect(page.getByText(/s后重发$/).last()).toBeVisible()
  await code.last().fill(server.sms.last('13900003333')!)
  await button(page, '完成').click()
  await says(page, '更新手机号成功')

  await fillPassword(page, '13900003333')
  await button(page, '立即登录').click()
  await says(page, '登录成功')
})

test('after a new password the next person on this phone finds nothing of the one before', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: '13800138000', address: '/pages/profile/index' })
  const unpublished = page.getByText('明天的摊位预告')
  await expect(unpublished).toBeVisible()
  await page.goto('/#/pages/Setting/SetPassword')
  await button(page, '发送验证码').click()
  await expect(page.getByText('60s后重发')).toBeVisible()
  await page.getByPlaceholder('请输入验证码').fill(server.sms.last('13800138000')!)
  await page.getByPlaceholder('请输入密码').fill('another8')
  await page.getByPlaceholder('请再次输入密码').fill('another8')
  await button(page, '完成').click()

  await fillPassword(page, '13800138001')
  await button(page, '立即登录').click()
  await expect(button(page, '发布')).toBeVisible()
  await expect(unpublished).toHaveCount(0)
})

test('a signed update is installed and runs after the restart, a forged one never does', async ({
  openPhone,
  server,
}) => {
  server.db(updates).add({ ...sampleUpdates.forged!, forceUpdate: 1 })
  const page = await openPhone({ as: '13800138000', address: '/pages/Setting/index' })
  await button(page, '立即下载更新').click()
  await says(page, '更新失败，请稍后重试')
  // Forced on phones: a website's visitors could never come in.
  await page.locator('.app-popup-mask').click({ position: { x: 20, y: 20 } })
  await expect(button(page, '立即下载更新')).toBeHidden()
  await expect(page.getByText('当前版本 V1.2.39')).toBeVisible()

  server.db(updates).add(sampleUpdates.hot!)
  await page.reload()
  await button(page, '立即下载更新').click()
  await button(page, '立即重启').click()
  await expect(page.getByText('当前版本 V1.3.0')).toBeVisible()
  await page.getByText('版本更新').click()
  await expect(page.getByText('当前已是最新版本')).toBeVisible()
})

test("the browser's back closes an open sheet before it leaves even the lowest page", async ({ openPhone }) => {
  const page = await openPhone({ as: '13800138000' })
  await button(page, '发布').click()
  const chooser = page.getByRole('dialog')
  await expect(chooser).toBeVisible()
  await page.goBack()
  await expect(chooser).toBeHidden()
  expect(address(page)).toBe('/pages/home/index')
  await page.goBack()
  await expect.poll(() => page.url()).toBe('about:blank')
})

/** A share command as another phone writes it. */
function command(page: { type: string; url: string }) {
  const key = Buffer.from('pellu-share-command')
  const payload = Buffer.from(JSON.stringify({ v: 1, t: Date.now(), nonce: 'x', ...page }))
  return `₴PL${Buffer.from(payload.map((byte, place) => byte ^ key[place % key.length]!)).toString('base64url')}₴`
}
