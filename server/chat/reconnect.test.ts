import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { storage } from '../../src/platform/storage'
import { startServer, type RunningServer } from '../index'
import { call } from '../testing'

let server: RunningServer
beforeAll(async () => {
  server = await startServer({ quiet: true, world: 'people' })
  vi.stubEnv('VITE_SERVER_ORIGIN', server.url)
})
afterAll(() => server.close())

test('a connection goes on with a new token: after a drop by itself, after a refusal too when there is one by then, else and after a sign-out when it is told to', async () => {
  const { openConnection } = await import('../../src/utils/socket/connection')
  const heard: string[] = []
  storage.set('token', server.sessions.signIn(1).accessToken)
  const connection = await openConnection()
  for (const event of ['connect', 'disconnect', 'connect_error']) connection.on(event, () => heard.push(event))
  // A heartbeat or a renewal may wake it at any moment of its way.
  while (!connection.connected) {
    connection.connect()
    await new Promise(setImmediate)
  }
  const greeted = vi.fn()
  connection.emit('create_group', {}, greeted)
  await expect.poll(() => greeted).toHaveBeenCalled()
  expect(heard).toEqual(['connect'])

  server.sessions.endAccess()
  storage.set('token', server.sessions.signIn(1).accessToken)
  server.cutSockets(1)
  await expect.poll(() => heard).toEqual(['connect', 'disconnect', 'connect'])
  heard.length = 1

  server.faults.refuseTokens('http401')
  server.cutSockets(1)
  await expect.poll(() => heard).toEqual(['connect', 'disconnect', 'connect_error'])

  const answer = vi.fn()
  connection.emit('send_message', { toUserId: '2', content: '{"type":"text","content":"在吗"}' }, answer)
  const withdrawn = vi.fn()
  connection.emitWithin(20, 'create_group', { groupName: '漫展小队', memberUserIds: [2] }, withdrawn)
  await new Promise((resolve) => setTimeout(resolve, 40))

  const tokens = server.sessions.signIn(1)
  storage.set('token', tokens.accessToken)
  connection.connect()
  await expect.poll(() => answer).toHaveBeenCalledWith('ok', expect.any(Number), '')
  expect(withdrawn).not.toHaveBeenCalled()
  const { chatGroups } = await import('./chats')
  expect(server.db(chatGroups).all()).toEqual([])

  // The first call of a morning renews the token while the connection still shows the old one.
  connection.disconnect()
  heard.length = 0
  server.sessions.endAccess()
  connection.connect()
  const renewed = server.sessions.renew(tokens.refreshToken)!
  storage.set('token', renewed.accessToken)
  await expect.poll(() => heard).toEqual(['connect_error', 'connect'])

  heard.length = 0
  await call(server, 'user/logout', renewed)
  await expect.poll(() => heard).toEqual(['disconnect'])
  storage.set('token', server.sessions.signIn(1).accessToken)
  connection.connect()
  await expect.poll(() => heard).toEqual(['disconnect', 'connect'])
  connection.disconnect()
})
