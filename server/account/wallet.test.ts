/*
 * Takes money out of person 1's wallet through the server and checks the balance, in yuan, and the
 * statement. A withdrawal needs a code sent to the receiving number, so `sendCode` comes before
 * `transfer`. Later states depend on the clock alone: the tests move it and read again. Every test
 * that looks at the balance counts from 586.30.
 */
import { afterEach, beforeEach, expect, test } from 'vitest'
import type { Wallet } from '../../src/api/wallet'
import type { WalletInfo } from '../../src/api/walletInfo'
import { moneySource } from '../../src/utils/codes'
import { bookIncome } from '../commerce/income'
import { startServer, type RunningServer } from '../index'
import { call } from '../testing'

let server: RunningServer
beforeEach(async () => {
  server = await startServer({ quiet: true })
})
afterEach(() => server.close())

const me = 1
const phone = '13800138000'
const minute = 60_000

const balance = async () => (await call<Wallet>(server, 'wallet/getByUserId', {}, me)).data.balance
const statement = async (type: number | null) =>
  (await call<WalletInfo[]>(server, 'walletInfo/list', { type, walletId: me, page: 1, size: 100 }, me)).data

/**
 * The default code is looked up at each call and is the latest one for `phone`; for another number
 * the code has to be passed along.
 */
const transfer = (amount: string, authCode = server.sms.last(phone), identity = phone) =>
  call(server, `wallet/transfer/${me}`, { type: 1, amount, identity, authCode }, me)

async function sendCode(number = phone) {
  // Puts a minute between one code and the next. Tests that count time have to allow for it.
  server.clock.move(minute)
  expect(await call(server, `wallet/sendVerifyCode/${me}`, Number(number), me)).toMatchObject({ success: true })
}

test('a refused withdrawal keeps its code, and an accepted one spends it', async () => {
  await sendCode()
  const refusals = {
    '-5': '格式错误',
    '12.345': '格式错误',
    '1e2': '格式错误',
    '0.00': '格式错误',
    '200.01': '单笔最多提现200元',
  }
  for (const [amount, message] of Object.entries(refusals)) {
    // The amount stands on both sides so that a failure shows which one it was. All five attempts
    // use the same code, which must still work afterwards.
    expect([amount, (await transfer(amount)).message]).toEqual([amount, expect.stringContaining(message)])
  }
  expect(await balance()).toBe(586.3)
  expect(await transfer('200')).toMatchObject({ success: true })
  // The default is still the code just spent, as no new one was sent.
  expect(await transfer('200')).toMatchObject({ success: false, message: '验证码已失效，请重新获取' })
  expect(await balance()).toBe(386.3)
  expect((await statement(3))[0]).toMatchObject({ amount: 200, checkStatus: 0, status: 0 })

  // Three minutes bring the withdrawal through its check, three more to being paid, and only then
  // is there an accounting time.
  server.clock.move(3 * minute)
  expect((await statement(3))[0]).toMatchObject({ checkStatus: 1, status: 1 })
  server.clock.move(3 * minute)
  expect((await statement(null))[0]).toMatchObject({ checkStatus: 1, status: 2, accountingTime: expect.any(String) })
})

test('nobody takes out more than they have, and everybody all of it', async () => {
  const answers = []
  // 586.30 less twice 200 leaves 186.30: the third attempt is too much, and the last takes exactly
  // the rest.
  for (const amount of ['200', '200', '200', '186.30']) {
    await sendCode()
    const { success, message } = await transfer(amount)
    answers.push(success || message)
  }
  expect(answers).toEqual([true, true, '提现金额不能超过可提现金额', true])
  expect(await balance()).toBe(0)
})

test('a code is good for the number that received it, and a wallet for its owner', async () => {
  await sendCode()
  const code = server.sms.last(phone)
  await sendCode('13911112222')
  // The first number's code is tried with a number that has a code of its own, then with one that
  // never received any.
  expect(await transfer('1', code, '13911112222')).toMatchObject({ success: false })
  expect(await transfer('1', code, '13933334444')).toMatchObject({ success: false })
  expect(await call(server, 'wallet/transfer/2', { type: 1, amount: '1', identity: phone, authCode: code }, me)).toMatchObject({ success: false }) // prettier-ignore
  expect(await call(server, 'walletInfo/list', { type: null, walletId: 2 }, me)).toMatchObject({ success: false })
  expect(await balance()).toBe(586.3)
})

test('money goes to no number with which somebody else is signed up', async () => {
  const friend = '13800138001'
  await sendCode(friend)
  // Accepted at first, and the amount leaves the balance at once; when the check fails three
  // minutes later it comes back.
  expect(await transfer('100', server.sms.last(friend), friend)).toMatchObject({ success: true })
  expect(await balance()).toBe(486.3)
  server.clock.move(3 * minute)
  expect((await statement(3))[0]).toMatchObject({ checkStatus: 2, checkMessage: '收款账户与实名信息不一致' })
  expect(await balance()).toBe(586.3)
})

test('a sale pays once, and the limit is that of a Beijing day', async () => {
  // The amount is in fen, so this is 5000 yuan. Booked twice for the same order it counts once:
  // 586.30 + 5000 = 5586.30.
  const sale = { userId: me, originType: moneySource.stallOrder, originId: 9001, originOrderNo: '9001', amount: 500000 }
  for (let told = 0; told < 2; told++) bookIncome(server, sale)
  expect(await balance()).toBe(5586.3)

  // Time left until midnight in Beijing, eight hours ahead of UTC: at 23:00 there it is one hour,
  // and at midnight itself a whole day.
  const midnight = () => 24 * 60 * minute - ((server.clock.now() + 8 * 60 * minute) % (24 * 60 * minute))
  // Starting at midnight keeps the ten withdrawals, each a minute apart, within one day. Together
  // they make exactly 2000 yuan, so one fen more is refused until the next midnight.
  server.clock.move(midnight())
  for (let count = 0; count < 10; count++) {
    await sendCode()
    expect(await transfer('200')).toMatchObject({ success: true })
  }
  await sendCode()
  expect(await transfer('0.01')).toMatchObject({ message: expect.stringContaining('每日累计最多提现2000元') })
  server.clock.move(midnight())
  await sendCode()
  expect(await transfer('0.01')).toMatchObject({ success: true })
})
