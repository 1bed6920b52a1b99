import { afterEach, beforeEach, expect, test } from 'vitest'
import { timeLimit } from '../../src/api/timeLimit'
import { startServer, type RunningServer } from '../index'
import { call } from '../testing'
import { samplePassword } from '../world/accounts'
import { people } from '../world/people'
import { readPhone, receiverOf } from '../world/phoneNumbers'

const minute = 60_000
const phone = '13912345678'

let server: RunningServer
beforeEach(async () => {
  server = await startServer({ quiet: true })
})
afterEach(() => server.close())

const send = (number = phone) => call(server, 'user/sendVerificationCode', { phone: number, phoneCode: '86' })
const signIn = (verificationCode?: string) =>
  call<{ accessToken: string } | null>(server, 'user/phoneLogin', { phone, phoneCode: '86', verificationCode })

test('a code opens an account once', async () => {
  await send()
  const code = server.sms.last(phone)
  expect(code).toMatch(/^\d{6}$/)
  server.clock.move(5 * minute - 10_000)
  const { data } = await signIn(code)
  expect(await call(server, 'user/getUserInfo', {}, data?.accessToken)).toMatchObject({ data: { phone } })
  // The answer may have been lost on its way.
  server.clock.move(timeLimit + 1000)
  expect(await signIn(code)).toMatchObject({ success: true })
  server.clock.move(timeLimit)
  expect(await signIn(code)).toMatchObject({ status: 200, success: false, code: 400 })
})

test('codes end after five minutes or five guesses, and are not sent twice in a minute', async () => {
  await send()
  expect(await send()).toMatchObject({ success: false, message: '验证码发送过于频繁，请稍后再试' })
  const wrong = server.sms.last(phone) === '000000' ? '000001' : '000000'
  for (let guess = 0; guess < 5; guess++) expect(await signIn(wrong)).toMatchObject({ message: '验证码错误' })
  expect(await signIn(server.sms.last(phone))).toMatchObject({ success: false })

  server.clock.move(minute)
  expect(await send()).toMatchObject({ success: true })
  server.clock.move(5 * minute)
  expect(await signIn(server.sms.last(phone))).toMatchObject({ success: false })
})

test('a code that somebody gives away for a payout signs nobody in', async () => {
  const payee = '13800138001'
  await call(server, 'wallet/sendVerifyCode/1', Number(payee), 1)
  const login = { phone: payee, phoneCode: '86', verificationCode: server.sms.last(payee) }
  expect(await call(server, 'user/phoneLogin', login)).toMatchObject({ success: false })
})

test('wrong numbers and passwords are ordinary refusals, never a refused login', async () => {
  const attempt = (body: object) => call(server, 'user/userLogin', { phoneCode: '86', ...body })
  for (const body of [
    { phone: '13800138000', password: 'pellu12' },
    { phone: '13999999999', password: 'pellu123' },
    { phone: '12800138000', password: 'pellu123' },
    { phone: { $ne: '' }, password: 'pellu123' },
  ]) {
    expect(await attempt(body)).toMatchObject({ status: 200, code: 400, success: false })
  }
  expect(await attempt({ phone: '13800138000', password: 'pellu123' })).toMatchObject({ success: true })
})

test('a WeChat account binds a free number and goes on with it', async () => {
  const wechat = { openId: 'someone-new', accessToken: 'token' }
  const { data } = await call<{ accessToken: string }>(server, 'user/wxOneKeyLogin', wechat)
  const bind = (path: string, body: object) => call<{ accessToken: string }>(server, path, body, data.accessToken)

  expect(await bind('user/sendBindPhoneVerificationCode', { phone: '13800138000' })).toMatchObject({ success: false })
  await bind('user/sendBindPhoneVerificationCode', { phone })
  const record = { phone, verificationCode: server.sms.last(phone) }
  const bound = await bind('user/bindPhone', record)
  expect(await call(server, 'wallet/getByUserId', {}, bound.data.accessToken)).toMatchObject({ status: 200 })

  // The answer may have been lost; whoever else holds the phone gets neither a login for later nor another number.
  expect(await bind('user/bindPhone', record)).toMatchObject({ success: true, data: {} })
  for (const path of ['user/sendBindPhoneVerificationCode', 'user/bindPhone']) {
    const other = { phone: '13912345679', verificationCode: '123456' }
    expect(await bind(path, other)).toMatchObject({ message: '账号已绑定手机号，请到账号与安全中更换' })
  }
})

test('other people see no phone number', async () => {
  const { data } = await call(server, 'user/getOtherUserInfo/2', undefined, 1)
  expect(data).toMatchObject({ name: '青柠汽水', operateAttention: true })
  expect(JSON.stringify(data)).not.toContain('1380013')
})

test('a phone number changes only after the old one was proved, and signs everybody out', async () => {
  const mine = server.sessions.signIn(1)
  const otherPhone = server.sessions.signIn(1)
  const send = (path: string, body = {}) => call(server, `user/${path}`, body, mine.accessToken)
  const change = () => send('changePhone', { phone, phoneCode: '86', verificationCode: server.sms.last(phone) })

  await send('sendChangePhoneVerificationCode', { phone, phoneCode: '86' })
  expect(await change()).toMatchObject({ success: false, message: '身份验证已过期，请返回重新验证' })
  await send('sendChangeInfoVerificationCode')
  await send('validateChangeInfoCode', { verificationCode: server.sms.last('13800138000') })
  const foreign = { phone, phoneCode: '86', verificationCode: server.sms.last(phone) }
  expect(await call(server, 'user/changePhone', foreign, otherPhone.accessToken)).toMatchObject({ success: false })
  expect(await change()).toMatchObject({ success: true })
  expect(server.sessions.renew(otherPhone.refreshToken)).toBeUndefined()
  expect(await send('getUserInfo')).toMatchObject({ status: 401 })
})

async function changePhone(as: number, record: { phone: string; phoneCode: string }) {
  const { accessToken } = server.sessions.signIn(as)
  const send = (path: string, body = {}) => call(server, `user/${path}`, body, accessToken)
  const oldNumber = receiverOf(server.db, server.db(people).find(as)!)
  await send('sendChangeInfoVerificationCode')
  await send('validateChangeInfoCode', { verificationCode: server.sms.last(oldNumber) })
  await send('sendChangePhoneVerificationCode', record)
  return send('changePhone', { ...record, verificationCode: server.sms.last(readPhone(record).receiver) })
}

test('whatever number an account changes to, it signs in there, and nobody else has it', async () => {
  for (const [phoneCode, typed, later] of [
    ['852', '61234567', '61234567'],
    ['853', '61234567', '61234567'],
    ['886', '0912345678', '912345678'],
    ['86', phone, phone],
  ] as const) {
    expect(await changePhone(1, { phone: typed, phoneCode })).toMatchObject({ success: true })
    expect(await changePhone(2, { phone: later, phoneCode })).toMatchObject({ message: '该手机号已绑定其他账号' })
    const login = { phone: later, phoneCode, password: samplePassword }
    const { data } = await call<{ accessToken: string }>(server, 'user/userLogin', login)
    expect(await call(server, 'user/getUserInfo', {}, data.accessToken)).toMatchObject({ data: { id: 1 } })
  }
})
