import type { Page } from '@playwright/test'
import type { RunningServer } from '../server'
import { people } from '../server/world/people'
import { button, fillPassword, me, pumpkin, says, topButton } from './support/steps'
import { expect, samplePassword, test } from './support/test'

// A phone that was signed out learns it by a refusal.
test.use({ expectedErrors: [/401/] })

async function signInWith(page: Page, phone: string, password = samplePassword) {
  await fillPassword(page, phone, password)
  await button(page, '立即登录').click()
  await expect(page).toHaveURL(/pages\/home\/index/)
}

test('after a new password nothing of the one before is left on a shared phone, and every other phone is out', async ({
  openPhone,
  server,
}) => {
  const otherPhone = await openPhone({ as: me })
  const page = await openPhone({ as: me, address: '/pages/profile/index' })
  await expect(page.getByTestId('feed-card').first()).toBeVisible()
  await page.goto('/#/pages/Setting/SetPassword')
  await button(page, '发送验证码').click()
  await says(page, '验证码已发送')
  await page.getByPlaceholder('请输入验证码').fill(server.sms.last(me)!)
  await page.getByPlaceholder('请输入密码').fill('new-password')
  await page.getByPlaceholder('请再次输入密码').fill('new-password')
  await button(page, '完成').click()
  await expect(page).toHaveURL(/MobileLogin/)

  await signInWith(page, pumpkin.as)
  server.faults.add({ path: 'userPersonal/getUserArticle', message: '忙不过来了', times: Infinity })
  await page.getByRole('navigation').getByText('我的').click()
  const profile = page.locator('.profile-view')
  await expect(profile.getByRole('heading', { name: pumpkin.name })).toBeVisible()
  await expect(profile.getByText('重新加载')).toBeVisible()
  await expect(profile.getByTestId('feed-card')).toHaveCount(0)

  await otherPhone.getByRole('navigation').getByText('我的').click()
  await expect(otherPhone).toHaveURL(/MobileLogin/)
})

/** Types the code that was sent to this number. */
async function prove(page: Page, server: RunningServer, number: string) {
  await topButton(page, '发送验证码').click()
  await says(page, '验证码已发送')
  await page.getByPlaceholder('请输入验证码').last().fill(server.sms.last(number)!)
}

test('a phone number changes only for whoever holds the old one', async ({ openPhone, server }) => {
  const newNumber = '13912345678'
  const page = await openPhone({ as: pumpkin.as })
  async function change() {
    // The same page may lie beneath, filled in: the new one is there when its field is empty.
    const phone = page.getByPlaceholder('请输入手机号').last()
    await expect(phone).toHaveValue('')
    await phone.fill(newNumber)
    await prove(page, server, newNumber)
    await topButton(page, '完成').click()
  }
  await page.goto('/#/pages/Setting/ChangePhone')
  await change()
  await says(page, '身份验证已过期，请返回重新验证')

  server.clock.move(60_000)
  await page.goto('/#/pages/Setting/IdentityVerify')
  await prove(page, server, pumpkin.as)
  await button(page, '下一步').click()
  // Browsers keep a list of the addresses that they have shown.
  await expect(page).toHaveURL(/ChangePhone$/)
  await change()
  await expect(page).toHaveURL(/MobileLogin/)
  expect(server.db(people).find(pumpkin.id)!.phone).toBe(newNumber)
})

test('a number from any region is the one to sign in with, also when the answer to it was lost', async ({
  openPhone,
  server,
}) => {
  const page = await openPhone({ as: me, address: '/pages/Setting/IdentityVerify' })
  async function chooseTaiwan() {
    await topButton(page, '选择区号').click()
    await button(page, '中国台湾 +886').click()
  }
  await prove(page, server, me)
  await button(page, '下一步').click()
  await chooseTaiwan()
  await page.getByPlaceholder('请输入手机号').fill('0912345678')
  await prove(page, server, '886912345678')

  server.faults.add({ path: 'user/changePhone', drop: true })
  await topButton(page, '完成').click()
  await says(page, '网络中断')
  await expect(topButton(page, '完成')).toBeEnabled()
  await expect(topButton(page, '发送验证码')).toBeEnabled()
  server.faults.add({ path: 'user/changePhone', drop: 'answer' })
  await topButton(page, '完成').click()
  await says(page, '手机号已更换，请用新号码登录')

  await expect(page).toHaveURL(/MobileLogin/)
  await chooseTaiwan()
  await signInWith(page, '912345678')
  await page.getByRole('navigation').getByText('我的').click()
  await expect(page.getByRole('heading', { name: '林小满' })).toBeVisible()
})

test('lists of one’s own people wait for the record that says who one is', async ({ openPhone, server }) => {
  const page = await openPhone({ address: '/pages/login/MobileLogin' })
  server.faults.add({ path: 'user/getUserInfo', delay: 1500, times: 2 })
  await signInWith(page, me)
  await page.goto('/#/pages/Setting/Blacklist')
  const row = page.getByRole('button', { name: '一颗豆' })
  await expect(row).toBeVisible()

  // Nobody hears of it, so the list is read again.
  server.faults.add({ path: 'userOperate/cancelBlacklist', drop: 'answer', times: 2 })
  await page.getByRole('listitem').filter({ hasText: '一颗豆' }).getByRole('button', { name: '移除黑名单' }).click()
  await says(page, '网络中断')
  await expect(row).toHaveCount(0)
})

test('the levels come by themselves once the line is back', async ({ openPhone, server }) => {
  server.faults.add({ path: 'grouponUserLevelConfig/select', drop: true, times: 2 })
  const page = await openPhone({ as: me, address: '/pages/Level/MemberLevel' })
  await expect(page.getByText('0元 ≤ 金额 < 99999元')).toBeVisible()
  await expect(page.getByText('0元 ≤ 金额 < 100元')).toBeVisible()
})

test('the drawer opens one page, however often it is tapped', async ({ openPhone }) => {
  const page = await openPhone({ as: me, address: '/pages/profile/index' })
  await button(page, '菜单').click()
  await button(page, '草稿箱').dblclick()
  await expect(page).toHaveURL(/ArticleDraft/)
  await page.goBack()
  await expect(page).toHaveURL(/profile\/index/)
})
