import { beforeEach, expect, test, vi } from 'vitest'
import { isQuiet, quietly } from '@/api/quietly'
import { TransportError, transportCodes } from '@/platform/http'
import { encodeMessageContent } from '../chatStorge'
import { createNotificationCounts } from '../messageNotificationCount'
import { serverTimeText } from '../serverTime'
import { createChatStore } from '../chatStorge/store'
import { createNoDisturb } from '../socket/noDisturb'
import { readServerMessage, rowsOf } from './serverRows'
import type { ChatApi } from './deps'
import { createChatSync } from './sync'

const now = new Date(2026, 11, 23, 9).getTime()
const answer = (data: unknown) => vi.fn(async () => ({ data }))

function setUp(api: Partial<Record<keyof ChatApi, unknown>> = {}, [token, myId] = ['token', '1']) {
  const values = new Map<string, unknown>()
  const storage = {
    has: (key: string) => values.has(key),
    get: <T>(key: string) => values.get(key) as T | undefined,
    set: (key: string, value: unknown) => void values.set(key, value),
  }
  const calls = {
    selectChatFriends: answer([]),
    selectChatMessage: answer([]),
    updateReadChatMessage: answer(null),
    selectChatGroupMessage: answer([]),
    getUnreadCountSystemMessageRecord: answer(0),
    selectSystemMessageRecord: answer([]),
    markAsReadSystemMessageRecord: answer(null),
    ...api,
  } as Record<keyof ChatApi, ReturnType<typeof vi.fn>>
  const store = createChatStore(storage)
  const counts = createNotificationCounts({ storage, myId: () => myId!, changed: () => {} })
  const noDisturb = createNoDisturb(storage)
  const done = vi.fn()
  const after = vi.fn((_time: number, _retry: () => void) => () => {})
  const sync = createChatSync({
    store,
    storage,
    api: calls as unknown as ChatApi,
    getAccessToken: () => token!,
    myId: () => myId!,
    getNotificationCounts: counts.getNotificationCounts,
    setNotificationCount: counts.setNotificationCount,
    updateNoDisturbCache: noDisturb.updateNoDisturbCache,
    refreshTabBarUnread: vi.fn(),
    started: vi.fn(),
    done,
    now: () => now,
    after,
  })
  return { sync, store, counts, noDisturb, calls, done, after }
}

const rows = (count: number, first = 1) =>
  Array.from({ length: count }, (_, index) => ({
    id: String(first + index),
    fromUserId: 2,
    content: '你好',
    type: 0,
    createTime: now - first - index,
  }))

beforeEach(() => void vi.spyOn(console, 'error').mockImplementation(() => {}))

test('signed out, nothing is asked and nothing told', async () => {
  const { sync, calls, done } = setUp({}, ['', ''])
  expect(await sync.syncOfflineChat()).toEqual({ skipped: true, reason: 'not-login', savedCount: 0 })
  expect(calls.selectChatFriends).not.toHaveBeenCalled()
  // It would only ask a guest who leaves a chat to sign in.
  expect([await sync.syncPrivateRead(2), await sync.syncSystemRead()]).toEqual([false, false])
  expect(calls.updateReadChatMessage).not.toHaveBeenCalled()
  expect(done).not.toHaveBeenCalled()
})

test('pages are asked as far as the unread number reaches, or until one is short', async () => {
  const selectChatMessage = vi.fn(async ({ page }: { page: number }) => ({
    data: rows(page === 1 ? 20 : 7, page * 20),
  }))
  const { sync, store } = setUp({
    selectChatFriends: answer({ records: [{ friendId: 2, type: 0, noReadCount: '45' }] }),
    selectChatMessage,
  })
  expect(await sync.syncOfflineChat()).toEqual({ skipped: false, savedCount: 27 })
  expect(selectChatMessage.mock.calls.map(([query]) => query.page)).toEqual([1, 2])
  expect(store.countUnread('private_1_2', 1)).toBe(27)
})

test('a failing conversation keeps no other from being pulled, and the user hears of it once until a run succeeds', async () => {
  const reason = new Error('网络中断')
  const heard: boolean[] = []
  const { sync, store, done, after } = setUp({
    selectChatFriends: answer([
      { friendId: 5, type: 1, unreadCount: 1 },
      { friendId: 6, type: 1, unreadCount: 1, memberRole: 3 },
      { friendId: 2, type: 0, unreadCount: 1 },
    ]),
    selectChatGroupMessage() {
      heard.push(!isQuiet())
      if (heard.length !== 4) throw reason
      return answer([])()
    },
    selectChatMessage: answer(rows(1)),
  })
  await sync.syncOfflineChat()
  expect(store.countUnread('private_1_2', 1)).toBe(1)
  expect(done).toHaveBeenCalledWith({ skipped: true, reason: 'request-error', savedCount: 0, error: reason })
  expect(after).toHaveBeenCalledTimes(1)
  after.mock.calls[0]![1]()
  await vi.waitFor(() => expect(done).toHaveBeenCalledTimes(2))
  for (const runs of [3, 4, 5]) {
    sync.startOfflineChatSync()
    await vi.waitFor(() => expect(done).toHaveBeenCalledTimes(runs))
  }
  expect(heard).toEqual([true, false, false, false, true])
})

test('a run that nobody waits for says nothing of its failure', async () => {
  const heard: boolean[] = []
  const { sync } = setUp({
    getUnreadCountSystemMessageRecord() {
      heard.push(!isQuiet())
      return Promise.reject('人太多了，稍后再试')
    },
  })
  await quietly(sync.syncOfflineChat)
  expect(heard).toEqual([false, false, false, false])
})

test('what the server refuses holds back no report of other chats, and is asked for again from where it was', async () => {
  const refuse = vi.fn(async () => Promise.reject('会话异常'))
  const { sync, store, calls, done, after } = setUp({
    selectChatFriends: answer([
      { friendId: 2, type: 0, unreadCount: 1 },
      { friendId: 3, type: 0, unreadCount: 1 },
      { friendId: 5, type: 1, unreadCount: 1 },
    ]),
    selectChatMessage: vi.fn((query) => (query.fromUserId === '3' ? refuse() : answer(rows(1))())),
    selectChatGroupMessage: refuse,
  })
  const live = (groupId: number, timestamp: number) =>
    store.appendGroupMessage(1, groupId, { messageId: timestamp, fromUserId: 2, toUserId: 1, timestamp })
  for (const groupId of [5, 6]) live(groupId, now - 60_000)
  sync.startOfflineChatSync()
  await vi.waitFor(() => expect(done).toHaveBeenCalledTimes(1))
  expect(await Promise.all([2, 3].map(sync.syncPrivateRead))).toEqual([true, false])

  for (const groupId of [5, 6]) live(groupId, now - 1000)
  after.mock.calls[0]![1]()
  await vi.waitFor(() => expect(done).toHaveBeenCalledTimes(2))
  expect(calls.selectChatFriends).toHaveBeenLastCalledWith(
    expect.objectContaining({
      chatGroupMessageParam: [
        { id: 5, startTime: serverTimeText(now - 60_000) },
        { id: 6, startTime: serverTimeText(now - 1000) },
      ],
    }),
  )
})

test('a server that tells nobody their own messages fails no run', async () => {
  const heard: boolean[] = []
  const { sync, store } = setUp({
    selectChatFriends: answer([{ friendId: 2, type: 0 }]),
    selectChatMessage() {
      heard.push(!isQuiet())
      return Promise.reject('无权查看')
    },
  })
  store.appendPrivateMessage(1, 2, { clientMsgId: 'p-1', fromUserId: 1, timestamp: now, sendStatus: 'failed' })
  expect(await sync.syncOfflineChat()).toEqual({ skipped: false, savedCount: 0 })
  expect(heard).toEqual([false])
})

test('while the line fails, no chat is marked read on the server', async () => {
  const selectChatMessage = () => Promise.reject(new TransportError(transportCodes.interrupted, ''))
  const { sync, done } = setUp({
    selectChatFriends: answer([{ friendId: 3, type: 0, unreadCount: 1 }]),
    selectChatMessage,
  })
  sync.startOfflineChatSync()
  await vi.waitFor(() => expect(done).toHaveBeenCalledTimes(1))
  expect(await sync.syncPrivateRead(2)).toBe(false)
})

test('connections made during a run are followed by one more run for all that they missed, never by two at a time', async () => {
  const answers: ((answer: { data: never[] }) => void)[] = []
  const selectChatFriends = vi.fn(() => new Promise((resolve) => answers.push(resolve)))
  const { sync, store, done } = setUp({ selectChatFriends })
  for (const timestamp of [now - 3000, now - 2000, now - 1000]) {
    store.appendGroupMessage(1, 5, { messageId: timestamp, fromUserId: 2, toUserId: 1, timestamp })
    sync.startOfflineChatSync()
  }
  expect(answers).toHaveLength(1)
  answers[0]!({ data: [] })
  await vi.waitFor(() => expect(answers).toHaveLength(2))
  answers[1]!({ data: [] })
  await vi.waitFor(() => expect(done).toHaveBeenCalledTimes(2))
  expect(answers).toHaveLength(2)
  // Since the first of them: what came live after it says nothing of what was missed before.
  const chatGroupMessageParam = [{ id: 5, startTime: serverTimeText(now - 2000) }]
  expect(selectChatFriends).toHaveBeenLastCalledWith(expect.objectContaining({ chatGroupMessageParam }))
})

test('an emptied group is asked for what came after that moment', async () => {
  const { sync, store, calls } = setUp({ selectChatFriends: answer([{ friendId: 5, type: '1', unreadCount: 1 }]) })
  store.appendGroupMessage(1, 5, { messageId: 1, fromUserId: 2, toUserId: 1, timestamp: now - 60_000 })
  store.clearConversation('group_1_5', 1)
  store.addGroupClearMarker(1, 5)
  await sync.syncOfflineChat()
  const startTime = serverTimeText(now - 60_000)
  expect(calls.selectChatFriends).toHaveBeenCalledWith(
    expect.objectContaining({ chatGroupMessageParam: [{ id: 5, startTime }] }),
  )
  expect(calls.selectChatGroupMessage).toHaveBeenCalledWith(expect.objectContaining({ groupId: 5, startTime }))
})

test('what has come in a gap is told, once; what the first connection finds is not', async () => {
  let unread = 1
  const { sync, store, done } = setUp({
    selectChatFriends: async () => ({ data: [{ friendId: 2, type: 0, unreadCount: unread }] }),
    selectChatMessage: async () => ({ data: rows(unread) }),
    getUnreadCountSystemMessageRecord: async () =>
      unread === 1 ? Promise.reject(new TransportError(transportCodes.interrupted, '')) : { data: unread - 1 },
    selectSystemMessageRecord: async () => ({
      data: [{ id: 7, title: 'C3', content: '轮到您的34号了', createTime: now }],
    }),
  })
  const tell = vi.fn()
  for (const [runs, number] of [1, 3, 3].entries()) {
    unread = number
    sync.startOfflineChatSync(tell)
    // Live, while the server is asked.
    if (runs === 1) store.appendPrivateMessage(1, 2, { messageId: 3, fromUserId: 2, toUserId: 1, timestamp: now - 3 })
    await vi.waitFor(() => expect(done).toHaveBeenCalledTimes(runs + 1))
  }
  // After a block has ended: the line was there all the time.
  unread = 4
  await sync.syncOfflineChat()
  const missed = [
    { messageId: '2', fromUserId: '2' },
    { title: 'C3', content: '轮到您的34号了' },
  ]
  expect(tell.mock.calls).toMatchObject([[missed], [[]]])
})

test('what a busy server refused to tell after a gap is told once it comes', async () => {
  const tell = vi.fn()
  const { sync, done, after } = setUp({
    selectChatFriends: async () => ({ data: [{ friendId: 2, type: 0, unreadCount: done.mock.calls.length }] }),
    selectChatMessage: answer(rows(1)).mockRejectedValueOnce('系统繁忙'),
  })
  for (const runs of [1, 2]) {
    sync.startOfflineChatSync(tell)
    await vi.waitFor(() => expect(done).toHaveBeenCalledTimes(runs))
  }
  after.mock.calls[0]![1]()
  await vi.waitFor(() => expect(done).toHaveBeenCalledTimes(3))
  expect(tell.mock.calls).toMatchObject([[[]], [[{ messageId: '1' }]]])
})

test('one unread notice on a new phone gives a badge of one', async () => {
  const { sync, store } = setUp({
    getUnreadCountSystemMessageRecord: vi.fn(async ({ messageOrigins }) => ({
      data: messageOrigins.includes(0) ? 1 : 0,
    })),
    selectSystemMessageRecord: answer(rows(12).map((row) => ({ ...row, messageOrigin: 0 }))),
  })
  await sync.syncOfflineChat()
  expect(store.countAllUnread(1)).toBe(1)
  expect(store.readConversation('system_1')).toHaveLength(12)
})

const system = '0,1,2,3,7'

/** A message, a notice and a follower that come live, each by what the server is asked for, and how many of each are new. */
const liveOn = ({ store, counts }: ReturnType<typeof setUp>) => ({
  receive: {
    chat: (messageId: number) =>
      store.appendPrivateMessage(1, 2, { messageId, fromUserId: 2, toUserId: 1, timestamp: now + messageId }),
    [system]: (id: number) => store.appendSystemMessage(1, { id, createTime: now + id }),
    5: () => counts.increaseNotificationCount('follow'),
  },
  shown: () => [
    store.countUnread('private_1_2', 1),
    store.countUnread('system_1', 1),
    counts.getNotificationCounts().follow,
  ],
})

test('what was read on another phone counts no more; what comes while the server answers does', async () => {
  const unread: Record<string, number> = {}
  const meanwhile: Record<string, () => void> = {}
  function answerFor(question: string) {
    const number = unread[question]
    meanwhile[question]?.()
    delete meanwhile[question]
    return number
  }
  const phone = setUp({
    selectChatFriends: async () => ({ data: [{ friendId: 2, type: 0, unreadCount: answerFor('chat') }] }),
    getUnreadCountSystemMessageRecord: async ({ messageOrigins }: { messageOrigins: number[] }) => ({
      data: answerFor(messageOrigins.join()),
    }),
  })
  const { receive, shown } = liveOn(phone)
  for (const come of Object.values(receive)) [1, 2].forEach(come)
  await phone.sync.syncOfflineChat()
  expect(shown(), 'where the server names no number').toEqual([2, 2, 2])

  for (const [question, come] of Object.entries(receive)) {
    unread[question] = 0
    meanwhile[question] = () => {
      come(3)
      unread[question] = 1
    }
  }
  await phone.sync.syncOfflineChat()
  expect(shown()).toEqual([1, 1, 1])
})

test('what comes while the server is told of a reading stays unread, though the server takes it for read', async () => {
  const read = (id: number) => ({ id, fromUserId: 2, content: '还有一件事', createTime: now + id, isRead: 1 })
  const phone = setUp({
    selectChatFriends: answer([{ friendId: 2, type: 0, unreadCount: 0 }]),
    // The line was dead for the first of them.
    selectChatMessage: answer([read(2), read(1)]),
    selectSystemMessageRecord: answer([read(2), read(1)]),
    updateReadChatMessage: async () => receive.chat(2),
    markAsReadSystemMessageRecord: async ({ messageOrigins }: { messageOrigins: number[] }) =>
      receive[messageOrigins.join() as keyof typeof receive](2),
  })
  const { receive, shown } = liveOn(phone)
  const { sync } = phone
  await Promise.all([sync.syncPrivateRead(2), sync.syncSystemRead(), sync.syncNoticesRead('follow')])
  for (const _ of [1, 2]) {
    await sync.syncOfflineChat()
    expect(shown()).toEqual([2, 2, 1])
  }
  // Who has read a later one on another phone has read these as well.
  receive.chat(3)
  receive[system](3)
  await sync.syncOfflineChat()
  expect(shown()).toEqual([0, 0, 1])
})

test('what was read on another phone comes as read, though its chat has been opened here since', async () => {
  const read = (id: number) => ({ id, fromUserId: 2, content: '几点到', createTime: now - 9 + id, isRead: 1 })
  const { sync, store, calls } = setUp({
    selectChatFriends: answer([{ friendId: 2, type: 0, unreadCount: 0, createTime: now - 7 }]),
    selectChatMessage: answer([read(2), read(1)]),
    selectSystemMessageRecord: answer([read(4), read(3)]),
  })
  store.appendPrivateMessage(1, 2, { ...read(1), messageId: 1, toUserId: 1 })
  store.appendSystemMessage(1, read(3), { isRead: true })
  await sync.syncOfflineChat()
  await Promise.all([sync.syncPrivateRead(2), sync.syncSystemRead()])
  await sync.syncOfflineChat()
  expect(store.readConversation('private_1_2')).toHaveLength(2)
  expect(store.countAllUnread(1)).toBe(0)

  // Nobody has seen what came over a dead line since, also where this phone's clock is fast.
  calls.selectChatMessage.mockImplementation(answer([read(3), read(2)]))
  await sync.syncPrivateRead(2)
  await sync.syncOfflineChat()
  expect(store.countAllUnread(1)).toBe(1)
})

test('a message of mine that its addressee has read doesn’t make theirs read', async () => {
  const message = (id: number, from: number, isRead: number) => ({
    id,
    fromUserId: from,
    receiveUserId: 3 - from,
    content: '你好',
    createTime: now + id,
    isRead,
  })
  const { sync, store } = setUp({
    selectChatFriends: answer([{ friendId: 2, type: 0, unreadCount: 2 }]),
    // Some servers send both sides of a conversation.
    selectChatMessage: answer([message(3, 2, 0), message(2, 1, 1), message(1, 2, 0)]),
  })
  store.appendPrivateMessage(1, 2, { messageId: 1, fromUserId: 2, toUserId: 1, timestamp: now + 1 })
  await sync.syncOfflineChat()
  expect(store.countUnread('private_1_2', 1)).toBe(2)
})

test('a new phone knows who is muted once it has caught up, also of those whom the server leaves out the next time', async () => {
  const selectChatFriends = vi.fn(answer([{ friendId: 5, type: 1, noDisturb: 1 }]))
  const { sync, noDisturb } = setUp({ selectChatFriends })
  await sync.syncOfflineChat()
  selectChatFriends.mockImplementation(answer([]))
  await sync.syncOfflineChat()
  expect(noDisturb.readNoDisturbCache().groupIds).toEqual(['5'])
})

test('of thousands of notices that nobody has looked at, only those are asked for that this phone keeps', async () => {
  const notices = rows(3000).map((row) => ({ ...row, messageOrigin: 0 }))
  const { sync, store, calls } = setUp({
    getUnreadCountSystemMessageRecord: vi.fn(async ({ messageOrigins }) => ({
      data: messageOrigins.includes(0) ? notices.length : 0,
    })),
    selectSystemMessageRecord: vi.fn(async ({ page, size }) => ({
      data: notices.slice((page - 1) * size, page * size),
    })),
  })
  store.batchChatStoreWrites(() => notices.forEach((row) => store.appendSystemMessage(1, row)))
  const kept = store.readConversation('system_1')
  expect(await sync.syncOfflineChat()).toEqual({ skipped: false, savedCount: 0 })
  expect(calls.selectSystemMessageRecord.mock.calls.length).toBeLessThan(130)
  expect(store.readConversation('system_1')).toEqual(kept)
})

test('a chat that is open during the catch-up is marked read on the server at its end, not before', async () => {
  const { sync, calls, done } = setUp()
  expect(await sync.syncPrivateRead(2)).toBe(true)
  calls.updateReadChatMessage.mockClear()

  sync.connectionLost()
  expect(await sync.syncPrivateRead(2)).toBe(false)
  const marked = new Promise((resolve) => done.mockImplementation(() => resolve(sync.syncPrivateRead(2))))
  sync.startOfflineChatSync()
  expect(await sync.syncPrivateRead(2)).toBe(false)
  expect(await marked).toBe(true)
  expect(calls.updateReadChatMessage.mock.calls).toEqual([[{ fromUserId: '2', receiveUserId: '1' }]])
})

test.each([
  [{ type: '1', content: '你好' }, encodeMessageContent('text', '你好')],
  [{ messageType: 2, chatMessage: '你好' }, encodeMessageContent('text', '你好')],
  [{ contentType: 'image', text: 'a.png' }, encodeMessageContent('image', 'a.png')],
  [{ content: encodeMessageContent('image', 'a.png') }, encodeMessageContent('image', 'a.png')],
  [{ content: { type: 'transfer', content: { id: 1 } } }, encodeMessageContent('transfer', { id: 1 })],
])('the content of the row %o', (row, content) => expect(readServerMessage(row, '1', now).content).toBe(content))

test.each([[[{ id: 1 }]], [{ list: [{ id: 1 }] }], [{ rows: [{ id: 1 }] }]])('the rows of %o', (data) =>
  expect(rowsOf(data)).toEqual([{ id: 1 }]),
)
