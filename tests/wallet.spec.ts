import type { Page } from '@playwright/test'
import type { RunningServer } from '../server'
import { bookExpense } from '../server/commerce/income'
import { moneySource } from '../src/utils/codes'
import { withdrawals } from '../server/account/withdrawals'
import { button, me, says, topButton } from './support/steps'
import { expect, test } from './support/test'

const amount = (page: Page) => page.getByLabel('提现金额')
const phoneField = (page: Page) => page.getByPlaceholder('请输入手机号')
const codeField = (page: Page) => page.getByPlaceholder('请输入验证码')
const transfers = (server: RunningServer) => server.requests.of('wallet/transfer').length

async function fillCode(page: Page, server: RunningServer) {
  await phoneField(page).fill(me)
  await button(page, '获取验证码').click()
  await says(page, '验证码已发送')
  await codeField(page).fill(server.sms.last(me)!)
}

test('money goes out once, and every page knows it without a pull', async ({ openPhone, server }) => {
  const page = await openPhone({ as: me, address: '/pages/Wallet/index' })
  await button(page, '余额 586.30').click()
  await expect(page.getByText('¥586.30')).toBeVisible()
  await topButton(page, '提现').click()
  await amount(page).fill('200')
  await fillCode(page, server)
  await button(page, '立即提现').dblclick()
  await says(page, '提现申请已提交')
  await amount(page).fill('')
  await expect(amount(page)).toHaveAttribute('placeholder', '可提现386.30元')
  expect(transfers(server)).toBe(1)

  await page.goBack()
  await expect(page.getByText('¥386.30')).toBeVisible()
  await button(page, '流水明细').click()
  await page.getByRole('tab', { name: '提现' }).click()
  const newest = page.getByRole('tabpanel').nth(3).locator('.statement-card').first()
  await expect(newest).toContainText('-200.00')
  await expect(newest).toContainText('审核中')
  await page.goBack()
  await page.goBack()
  await expect(button(page, '余额 386.30')).toBeVisible()
})

test('odd amounts never leave the phone, and a refused one keeps its code', async ({ openPhone, server }) => {
  const page = await openPhone({ as: me, address: '/pages/Wallet/Withdraw' })
  await amount(page).fill('-5')
  await expect(amount(page)).toHaveValue('5')
  // Cut to eleven digits it would be somebody's.
  await phoneField(page).fill(`${me}0`)
  await button(page, '获取验证码').click()
  await says(page, '请输入正确的手机号')
  await fillCode(page, server)
  const refusals = { '0': '请输入提现金额', '0.004': '请输入提现金额', '586.31': '提现金额不能超过可提现金额' }
  for (const [typed, told] of Object.entries(refusals)) {
    await amount(page).fill(typed)
    await button(page, '立即提现').click()
    await says(page, told)
  }
  expect(transfers(server)).toBe(0)

  // The money goes to the number: its code is no proof for another one.
  await phoneField(page).fill('+86 139 0000 0000')
  await expect(phoneField(page)).toHaveValue('13900000000')
  await expect(codeField(page)).toHaveValue('')
  await expect(page.getByText(/s后重发$/)).toBeVisible()
  await codeField(page).fill(server.sms.last(me)!)
  await amount(page).fill('200')
  await button(page, '立即提现').click()
  await says(page, '验证码已失效，请重新获取')
  await expect(button(page, '获取验证码')).toBeEnabled()

  // The code stays good for a page that was closed since it was sent.
  await page.reload()
  await amount(page).fill('201')
  await phoneField(page).fill(me)
  await button(page, '立即提现').click()
  await says(page, '请输入验证码')
  await codeField(page).fill(server.sms.last(me)!)
  await button(page, '立即提现').click()
  await says(page, '单笔最多提现200元')
  await amount(page).fill('200')
  await button(page, '立即提现').click()
  await says(page, '提现申请已提交')
})

test('a withdrawal whose answer got lost is never a guess', async ({ openPhone, server, expectedErrors }) => {
  expectedErrors.push(/Failed to load resource/)
  const page = await openPhone({ as: me, address: '/pages/Wallet/Withdraw' })
  await amount(page).fill('100')
  await fillCode(page, server)
  server.faults.add({ path: 'wallet/transfer', status: 500 })
  await button(page, '立即提现').click()
  await says(page, '没有查到这笔提现，可以用原验证码再试一次')
  server.faults.add({ path: 'wallet/transfer', drop: 'answer' })
  await button(page, '立即提现').click()
  await says(page, '提现申请已提交')
  await expect(page.getByText('可提现486.30元')).toBeVisible()
  // Spent: the same tap once more takes nothing out.
  await button(page, '立即提现').click()
  await says(page, '验证码已失效，请重新获取')
  await expect(page.getByText('可提现486.30元')).toBeVisible()
})

test('a lost answer is told from the next try, and nobody needs the statement to get their money', async ({
  openPhone,
  server,
  expectedErrors,
}) => {
  expectedErrors.push(/Failed to load resource/)
  const page = await openPhone({ as: me, address: '/pages/Wallet/Withdraw' })
  const [look, broken] = [{ path: 'walletInfo/list' }, { path: 'walletInfo/list', status: 500 }]
  await amount(page).fill('100')
  await fillCode(page, server)
  for (const fault of [look, broken]) server.faults.add(fault)
  server.faults.add({ path: 'wallet/transfer', drop: 'answer' })
  await button(page, '立即提现').click()
  await expect(page.getByText('网络异常，请先在流水明细中确认')).toBeVisible()
  await button(page, '确定').click()

  await codeField(page).fill('000000')
  await button(page, '立即提现').click()
  await says(page, '验证码已失效，请重新获取')
  await codeField(page).fill(server.sms.last(me)!)
  await button(page, '立即提现').click()
  await says(page, '提现申请已提交')
  await expect(page.getByText('可提现486.30元')).toBeVisible()

  await page.reload()
  await button(page, '全部提现').click()
  await amount(page).fill('50')
  await fillCode(page, server)
  server.faults.add(broken)
  await button(page, '立即提现').click()
  await says(page, '提现申请已提交')
})

test('whoever goes back while their money is asked for reads what is left', async ({ openPhone, server }) => {
  server.db(withdrawals).add({ ...server.db(withdrawals).all()[0]!, id: 9001, amount: 40_000 })
  const page = await openPhone({ as: me, address: '/pages/Wallet/Balance' })
  await expect(page.getByText('¥186.30')).toBeVisible()
  await topButton(page, '提现').click()
  await button(page, '全部提现').click()
  await fillCode(page, server)
  const answer = server.faults.hold({ path: 'wallet/transfer' })
  await button(page, '立即提现').click()
  await expect.poll(() => transfers(server)).toBe(1)
  await page.goBack()
  await expect(page.getByText('¥186.30')).toBeVisible()
  answer()
  await expect(page.getByText('¥0.00')).toBeVisible()
})

test('a wallet out of reach is not an empty one', async ({ openPhone, server, expectedErrors }) => {
  expectedErrors.push(/Failed to load resource/)
  server.faults.add({ path: 'wallet/getByUserId', status: 500 })
  const page = await openPhone({ as: me, address: '/pages/Wallet/Balance' })
  await expect(button(page, '重新加载')).toBeVisible()
  await expect(page.getByText('¥')).toHaveCount(0)

  server.faults.add({ path: 'wallet/getByUserId', delay: 1500 })
  await button(page, '重新加载').click()
  server.faults.add({ path: 'walletInfo/list', message: '系统繁忙', times: 4 })
  await page.getByRole('button', { name: '流水明细' }).click()
  await expect(page).toHaveURL(/Statement\?id=1$/)
  await expect(page.getByRole('tabpanel').getByText('系统繁忙')).toBeVisible()
  await expect(page.getByText('暂无流水记录')).toHaveCount(0)
  await topButton(page, '重新加载').click()
  await expect(page.locator('.statement-card').first()).toBeVisible()
})

test('each row of the statement leads where its money came from', async ({ openPhone, server }) => {
  const goods = { originType: moneySource.goods, originId: 10, originOrderNo: '10', amount: 3990 }
  bookExpense(server, { ...goods, userId: 1 })
  const page = await openPhone({ as: me, address: '/pages/Wallet/Statement?id=1' })
  const open = async (tab: string, money: string) => {
    await page.getByRole('tab', { name: tab }).click()
    await page.locator('[role=tabpanel]:not([inert]) .statement-card', { hasText: money }).click()
  }
  const targets: [tab: string, money: string, address: RegExp][] = [
    ['收入', '+54.00', /StallOrderDetail\/index\?id=\d+&userRole=0&/],
    ['收入', '+487.20', /sirdarHoarding\/StockpileDetails\?id=\d+$/],
    ['收入', '+116.00', /StoreOrders\/index\?id=\d+&userRole=0&auths=true/],
    ['支出', '-12.90', /MyHoarding\/StockpileDetails\?id=\d+$/],
  ]
  for (const [tab, money, address] of targets) {
    await open(tab, money)
    await expect(page).toHaveURL(address)
    await page.goBack()
    await expect(page).toHaveURL(/Statement/)
  }
  await open('支出', '-39.90')
  await open('提现', '-88.00')
  await expect(page.getByText('审核拒绝').last()).toBeVisible()
  await expect(page.getByText('失败原因: 支付宝账号未实名')).toBeVisible()
})
