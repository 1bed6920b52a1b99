import { afterEach, beforeEach, expect, test } from 'vitest'
import { startServer, type RunningServer } from '../index'
import { call } from '../testing'

const minute = 60_000
const day = 24 * 60 * minute

let server: RunningServer
beforeEach(async () => {
  server = await startServer({ quiet: true })
})
afterEach(() => server.close())

const readSelf = (token: string) => call(server, 'user/getUserInfo', undefined, token)
const renew = (refreshToken: string) =>
  call<{ accessToken: string; refreshToken: string }>(server, 'user/refreshToken', { refreshToken })

test('an access token ends after an hour and is renewed with the refresh token', async () => {
  const first = server.sessions.signIn(1)
  server.clock.move(30 * minute)
  expect(await readSelf(first.accessToken)).toMatchObject({ status: 200, data: { name: '林小满' } })
  server.clock.move(30 * minute)
  expect(await readSelf(first.accessToken)).toMatchObject({ status: 401, code: 401, success: false })

  const { data: second } = await renew(first.refreshToken)
  expect(await readSelf(second.accessToken)).toMatchObject({ status: 200, success: true })
})

test('a refresh token is good until its user has the next one', async () => {
  const { refreshToken } = server.sessions.signIn(1)
  server.faults.add({ path: 'user/refreshToken', drop: 'answer' })
  await expect(renew(refreshToken)).rejects.toThrow()
  server.clock.move(60 * minute)
  const { data: next } = await renew(refreshToken)
  await readSelf(next.accessToken)
  expect(await renew(refreshToken)).toMatchObject({ status: 401, success: false })
  expect(await renew(next.refreshToken)).toMatchObject({ success: true })
})

test('two tabs that renew at once both stay signed in', async () => {
  const { refreshToken } = server.sessions.signIn(1)
  const tabs = [await renew(refreshToken), await renew(refreshToken)].map(({ data }) => data)
  for (const { accessToken } of tabs) await readSelf(accessToken)
  for (const tab of tabs) expect(await renew(tab.refreshToken)).toMatchObject({ success: true })
})

test('a refresh token lives 30 days, and signing out ends the session at once', async () => {
  const { data: renewed } = await renew(server.sessions.signIn(1).refreshToken)
  server.clock.move(29 * day)
  const { data: later } = await renew(renewed.refreshToken)
  await call(server, 'user/logout', later)
  expect(await readSelf(later.accessToken)).toMatchObject({ status: 401 })
  expect(await renew(later.refreshToken)).toMatchObject({ status: 401 })

  const { refreshToken } = server.sessions.signIn(1)
  server.clock.move(31 * day)
  expect(await renew(refreshToken)).toMatchObject({ status: 401 })
})

test('a refused token is told in the form that the test asks for', async () => {
  const forms = { http401: [401, 401], http403: [403, 403], code401: [200, 401], code403text: [200, '403'] } as const
  for (const [form, [status, code]] of Object.entries(forms)) {
    const { accessToken } = server.sessions.signIn(1)
    server.faults.refuseTokens(form as keyof typeof forms)
    expect(await readSelf(accessToken), form).toMatchObject({ status, code, success: false })
  }
})
