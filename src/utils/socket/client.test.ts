import { beforeEach, expect, test, vi } from 'vitest'
import { encodeMessageContent, privateConversationKey, SYSTEM_CHAT_USER_ID } from '../chatStorge'
import { createChatStore } from '../chatStorge/store'
import type { ChatSync } from '../chatSync/sync'
import { createSocketClient } from './client'
import type { Acknowledge, Connection } from './connection'
import { createNoDisturb } from './noDisturb'

/** `within` is set for a packet that is taken back when it doesn't leave in time. */
type Packet = { event: string; payload: Record<string, unknown>; acknowledge: Acknowledge; within?: number }

function createMemory() {
  const values = new Map<string, unknown>()
  return {
    has: (key: string) => values.has(key),
    get: <T>(key: string) => values.get(key) as T | undefined,
    set: (key: string, value: unknown) => void values.set(key, value),
  }
}

function setUp() {
  const memory = createMemory()
  const store = createChatStore(memory)
  const noDisturb = createNoDisturb(memory)
  const notify = vi.fn()
  const handlers = new Map<string, (payload?: unknown) => void>()
  const sent: Packet[] = []
  const timers: (() => void)[] = []
  const take = (event: string, payload: unknown, acknowledge: Acknowledge, within?: number) =>
    void sent.push({ event, payload: payload as Packet['payload'], acknowledge, within })
  const connection: Connection = {
    connected: true,
    on: (event, handler) => handlers.set(event, handler),
    emit: take,
    emitWithin: (milliseconds, ...packet) => take(...packet, milliseconds),
    connect: vi.fn(),
    disconnect: vi.fn(),
  }
  const openConnection = vi.fn(async () => connection)
  const startOfflineChatSync = vi.fn<ChatSync['startOfflineChatSync']>()
  const client = createSocketClient({
    store,
    sync: { startOfflineChatSync, connectionLost: vi.fn(), stop: vi.fn() } as unknown as ChatSync,
    getAccessToken: () => 'token',
    myId: () => '1',
    openConnection,
    readNoDisturbCache: noDisturb.readNoDisturbCache,
    increaseNotificationCount: vi.fn(),
    refreshTabBarUnread: vi.fn(),
    notify,
    isForSeller: ({ title }) => title === 'B6',
    openedAt: () => 1.7e12,
    htmlToPreviewText: (html) => html.replace(/<[^>]+>/g, ''),
    now: () => 1.7e12,
    after: (_, run) => (timers.push(run), () => {}),
  })
  const receive = (event: string, payload: unknown) => handlers.get(event)!(payload)
  /** The connection is back, and the server had all this. */
  function reconnect(...missed: Record<string, unknown>[]) {
    receive('connect', undefined)
    startOfflineChatSync.mock.lastCall![0]!(missed.map((one) => ({ key: '', timestamp: 1.7e12 + 1, ...one })))
  }
  return { store, noDisturb, notify, sent, timers, openConnection, client, receive, reconnect }
}

let phone: ReturnType<typeof setUp>
beforeEach(async () => {
  phone = setUp()
  phone.client.connectSocket()
  phone.client.connectSocket()
  await Promise.resolve()
  expect(phone.openConnection).toHaveBeenCalledTimes(1)
})

const from = (fromUserId: number, more = {}) => ({
  messageId: 7,
  fromUserId,
  toUserId: fromUserId === 1 ? 2 : 1,
  fromUserName: '青柠汽水',
  content: encodeMessageContent('text', '到了吗'),
  timestamp: 1.7e12,
  ...more,
})

test.each([
  ['a friend', 'new_message', from(2), { title: '青柠汽水', text: '到了吗', icon: undefined }],
  ['a card', 'new_message', from(2, { content: encodeMessageContent('transfer', {}) }), { text: '转单分享' }],
  [
    'a card in a group',
    'new_group_message',
    from(2, { groupId: 5, content: encodeMessageContent('transfer', {}) }),
    { text: '转单请求' },
  ],
  [
    'a card of an unknown kind',
    'new_message',
    from(2, { content: encodeMessageContent('constructor', {}) }),
    { text: '您有一条新消息' },
  ],
  ['a comment', 'system_message_comment', { content: '<p>求摊位号</p>' }, { title: 'Pellu', text: '求摊位号' }],
  ['the app itself', 'system_notice', { content: '<p>已发货</p>' }, { title: '系统通知', text: '已发货' }],
  ['myself on another phone', 'new_message', from(1), undefined],
  ['myself in a group', 'new_group_message', from(1, { groupId: 5 }), undefined],
  ['somebody muted', 'new_message', from(3), undefined],
  ['a muted group', 'new_group_message', from(2, { groupId: 6 }), undefined],
  ['the open chat', 'new_message', from(4), undefined],
])('the notification for a message from %s', (_, event, payload, expected) => {
  phone.noDisturb.updateNoDisturbCache([
    { friendId: 3, noDisturb: 1 },
    { friendId: 6, type: '1', noDisturb: 'true' },
    { friendId: 2, noDisturb: false },
  ])
  phone.client.setActiveChat({ route: '/pages/message/chat', userId: 4 })
  phone.receive(event, payload)
  if (expected) expect(phone.notify).toHaveBeenCalledWith(expect.objectContaining(expected))
  else expect(phone.notify).not.toHaveBeenCalled()
})

test('what came while the line was gone rings as each notice would have, else once, for the newest chat', () => {
  const { store, noDisturb, client, reconnect, notify } = phone
  noDisturb.updateNoDisturbCache([{ friendId: 3, noDisturb: 1 }])
  client.setActiveChat({ route: '/pages/message/chat', userId: 4 })
  const at = (seconds: number) => ({ timestamp: 1.7e12 + seconds * 1000 })
  const told = () => notify.mock.calls.splice(0).map(([{ text }]) => text)
  const older = from(2, { ...at(1), groupId: 5, content: encodeMessageContent('text', '在吗') })
  reconnect(older, from(2, at(2)), from(3, at(3)), from(4, at(4)))
  expect(told()).toEqual(['到了吗'])
  // What I have written bears this phone's clock, which may be fast.
  const answered = { key: privateConversationKey(1, 2) }
  store.appendPrivateMessage(1, 2, from(1, { ...at(9), messageId: 9 }))
  reconnect(from(2, { ...at(2), ...answered }))
  expect(told()).toEqual(['到了吗'])
  // Another one has come since, and has rung.
  store.appendPrivateMessage(1, 2, from(2, at(3)))
  reconnect(from(2, { ...at(2), ...answered }))
  expect(told()).toEqual([])

  const notice = (title: string, content: string, seconds: number) => ({
    fromUserId: SYSTEM_CHAT_USER_ID,
    title,
    content,
    ...at(seconds),
  })
  const turn = notice('C3', '轮到您的34号了', -60)
  reconnect(notice('A2', '已发货', 2), turn, notice('B6', '有新订单', 3), from(2, at(4)))
  expect(told()).toEqual(['轮到您的34号了', '已发货'])
  // Who has opened the app since finds the chat there, and what came hours ago.
  reconnect(notice('B6', '有新订单', 3), notice('A2', '已发货', -3600), from(2, at(-60)))
  expect(told()).toEqual([])
})

test('who reads the app’s own messages gets no notification of the next, which pages hear of all the same', () => {
  const heard = vi.fn()
  phone.client.onSocketEvent('system_message', heard)
  phone.client.setActiveChat({ route: '/pages/message/chat', userId: SYSTEM_CHAT_USER_ID })
  phone.receive('system_notice', { id: 5, content: '已发货' })
  expect(phone.notify).not.toHaveBeenCalled()
  expect(heard).toHaveBeenCalledTimes(1)
  expect(phone.store.countUnread('system_1', 1)).toBe(1)
})

test('a refused send fails with its sentence, an unanswered one after its time, and a late answer still counts', async () => {
  const refused = phone.client.sendPrivateMessage('在吗', 2, 'text', { entrance: 1 })
  const late = phone.client.sendPrivateMessage('在吗', 2)
  await Promise.resolve()
  const [first, second] = phone.sent
  expect(first!.payload).toMatchObject({ toUserId: '2', entrance: 1 })
  expect(second!.payload).not.toHaveProperty('entrance')

  first!.acknowledge('blocked', '', first!.payload.clientMsgId)
  await expect(refused).rejects.toThrow('消息发送失败')
  phone.timers[1]!()
  await expect(late).rejects.toThrow('消息发送超时')
  second!.acknowledge('ok', 9, second!.payload.clientMsgId)
  expect(phone.store.readConversation('private_1_2')).toMatchObject([
    { sendStatus: 'failed' },
    { sendStatus: 'success', messageId: '9' },
  ])
})

test('on a phone whose clock is slow a message stands below those it answers', async () => {
  phone.receive('new_message', from(2, { timestamp: 1.7e12 + 90_000 }))
  void phone.client.sendPrivateMessage('马上', 2)
  await Promise.resolve()
  const last = () => phone.store.readConversation('private_1_2').pop()
  expect(last()).toMatchObject({ contentText: '马上', sendStatus: 'sending' })
  phone.sent[0]!.acknowledge('ok', 9, '')
  expect(last()).toMatchObject({ contentText: '马上', sendStatus: 'success' })
})

test('an echo settles a send, and its time stays when the answer comes after it', async () => {
  const sending = phone.client.sendPrivateMessage('到了吗', 2)
  await Promise.resolve()
  phone.receive('new_message', from(1, { messageId: 9, timestamp: 1.6e12 }))
  await expect(sending).resolves.toMatchObject({ status: 'ok', messageId: '9' })
  phone.sent[0]!.acknowledge('ok', 9, '')
  expect(phone.store.readConversation('private_1_2')).toMatchObject([
    { sendStatus: 'success', messageId: '9', timestamp: 1.6e12 },
  ])
})

test('a message that the catch-up found on the server has not failed, though nobody answered', async () => {
  const sending = phone.client.sendPrivateMessage('到了吗', 2)
  await Promise.resolve()
  const clientMsgId = String(phone.sent[0]!.payload.clientMsgId)
  phone.store.updateMessageByClientMsgId('private_1_2', clientMsgId, { messageId: 9, sendStatus: 'success' })
  phone.timers[0]!()
  await expect(sending).resolves.toMatchObject({ messageId: '9' })
  expect(phone.store.readConversation('private_1_2')).toMatchObject([{ sendStatus: 'success' }])
})

test('a refusal that gives its reason is told by it', async () => {
  const sending = phone.client.sendGroupMessage('在吗', 5)
  const creating = phone.client.createChatGroup({ groupName: '漫展小队', memberUserIds: [2] })
  await Promise.resolve()
  phone.sent[0]!.acknowledge('您已不在群聊中', '', '')
  phone.sent[1]!.acknowledge('群名称含有敏感词', '', '')
  await expect(sending).rejects.toThrow('您已不在群聊中')
  await expect(creating).rejects.toThrow('群名称含有敏感词')
})

test('a group that was not asked for in time is not made later', async () => {
  const creating = phone.client.createChatGroup({ groupName: ' 漫展小队 ', memberUserIds: ['2'] })
  await Promise.resolve()
  expect(phone.sent).toMatchObject([{ event: 'create_group', within: 12_000, payload: { groupName: '漫展小队' } }])
  phone.timers[0]!()
  await expect(creating).rejects.toThrow('创建群聊超时，请稍后重试')
})

test('signing out settles what was waiting', async () => {
  const sending = phone.client.sendGroupMessage('在吗', '5')
  phone.client.disconnectSocket()
  await expect(sending).rejects.toThrow('消息发送失败')
  expect(phone.store.readGroupMessages(1, 5)).toMatchObject([{ sendStatus: 'failed' }])
  await expect(phone.client.sendGroupMessage('在吗', '5')).rejects.toThrow('发送群消息所需参数不完整')
  expect(phone.store.readGroupMessages(1, 5)).toHaveLength(1)
})

test.each([
  [{ groupName: ' ', memberUserIds: [2] }, '群名称不能为空'],
  [{ groupName: '漫展小队', memberUserIds: [0, -2, 'x', 1.5] }, '至少选择一位好友'],
])('a group that cannot be made is not asked for: %o', async (group, reason) => {
  await expect(phone.client.createChatGroup(group)).rejects.toThrow(reason)
  expect(phone.sent).toEqual([])
})

test('a failing listener keeps no other from hearing, and a removed one hears nothing', () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const heard = vi.fn()
  phone.client.onSocketEvent('new_message', () => {
    throw new Error('broken page')
  })
  const off = phone.client.onSocketEvent('new_message', heard)
  phone.receive('new_message', from(2))
  off()
  phone.receive('new_message', from(2))
  expect(heard).toHaveBeenCalledTimes(1)
  expect(heard).toHaveBeenCalledWith(expect.objectContaining({ conversationKey: 'private_1_2', messageId: 7 }))
})
