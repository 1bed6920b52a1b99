import { createPinia, setActivePinia } from 'pinia'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { storage } from '../../src/platform/storage'
import { startServer, type RunningServer } from '../index'
import { people } from '../world/people'
import { notifyUser } from './systemMessages'

let server: RunningServer
beforeAll(async () => {
  server = await startServer({ quiet: true })
  vi.stubEnv('VITE_SERVER_ORIGIN', server.url)
})
afterAll(() => server.close())

test("the app's own modules catch up with the town's messages, send, and count each like once", async () => {
  storage.set('token', server.sessions.signIn(1).accessToken)
  storage.set('userInfo', server.db(people).find(1))
  setActivePinia(createPinia())
  const { onAppEvent } = await import('../../src/platform/events')
  const { connectSocket, disconnectSocket, sendPrivateMessage } = await import('../../src/utils/socket')
  const { readConversation } = await import('../../src/utils/chatStorge')
  const { getUnreadTotal } = await import('../../src/utils/unread')
  const { getNotificationCounts } = await import('../../src/utils/messageNotificationCount')
  const done = vi.fn()
  onAppEvent('chat-offline-sync-done', done)

  connectSocket()
  await expect.poll(() => done).toHaveBeenCalledTimes(1)
  expect(done.mock.calls[0]![0]).toMatchObject({ skipped: false })
  const counts = { likeCollect: 3, follow: 0, commentAt: 1 }
  expect(getNotificationCounts()).toEqual(counts)
  const total = getUnreadTotal()
  expect(total).toBeGreaterThan(10)

  expect(await sendPrivateMessage('到南门了', 2)).toMatchObject({ status: 'ok' })
  expect(readConversation('private_1_2').filter(({ contentText }) => contentText === '到南门了')).toMatchObject([
    { sendStatus: 'success' },
  ])

  server.cutSockets(1)
  await expect.poll(() => done).toHaveBeenCalledTimes(2)
  expect(getNotificationCounts()).toEqual(counts)
  expect(getUnreadTotal()).toBe(total)

  notifyUser(server, 1, 'system_message_like_collect', { messageOrigin: 4, content: '赞了你的动态' })
  await expect.poll(() => getNotificationCounts().likeCollect).toBe(4)
  disconnectSocket()
})
