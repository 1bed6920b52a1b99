import { expect, it, test, vi } from 'vitest'
import {
  encodeMessageContent,
  formatChatDateTime,
  messagePreviewText,
  normalizeChatMessage,
  parseMessageContent,
  privateConversationKey,
} from './message'
import { messagesKey } from './parts'
import { createChatStore } from './store'
import { systemMessageText } from './systemMessage'

const key = privateConversationKey(1, 2)

/** A disk of JSON texts, as a restart finds it. */
function createDisk(texts = new Map<string, string>()) {
  return {
    texts,
    has: (name: string) => texts.has(name),
    get<T>(name: string): T | undefined {
      try {
        return JSON.parse(texts.get(name) ?? '') as T
      } catch {
        return undefined
      }
    },
    set: vi.fn((name: string, value: unknown) => void texts.set(name, JSON.stringify(value))),
  }
}

const message = (messageId: unknown, timestamp: number, more = {}) => ({
  messageId,
  fromUserId: 2,
  toUserId: 1,
  content: encodeMessageContent('text', `第${String(messageId)}条`),
  timestamp: 1.7e12 + timestamp,
  ...more,
})

test('a conversation key is the same from both sides', () => {
  expect([privateConversationKey(9, 10), privateConversationKey('10', 9)]).toEqual(['private_10_9', 'private_10_9'])
  expect(privateConversationKey(undefined, 9)).toBe('private_9')
})

test.each([
  [' ', { type: 'text', content: '' }],
  ['你好', { type: 'text', content: '你好' }],
  ['42', { type: 'text', content: '42' }],
  ['[1]', { type: 'text', content: '' }],
  ['{"type":"image","content":"a.png"}', { type: 'image', content: 'a.png' }],
])('content %s', (content, parsed) => expect(parseMessageContent(content)).toEqual(parsed))

test.each([
  [{ createTime: 1.7e9, timestamp: 5 }, 1.7e12],
  [{ timestamp: String(1.7e12) }, 1.7e12],
  [{ createTime: '2026-05-01 10:20:30' }, Date.parse('2026-05-01T10:20:30+08:00')],
  [{ createTime: '', timestamp: 1.7e12 }, 77],
  [{}, 77],
])('the time of %o', (record, timestamp) => expect(normalizeChatMessage(record, 77).timestamp).toBe(timestamp))

test('a card of an unknown kind has no preview to break a list with', () => {
  const card = normalizeChatMessage({ contentType: 'constructor', contentText: { id: 1 } })
  expect(messagePreviewText(card)).toBe('')
  expect(messagePreviewText(normalizeChatMessage({ contentType: 'image', contentText: 'a.png' }))).toBe('[图片]')
})

test.each([
  [{ messageOrigin: 1, content: '已取货 ' }, '【摊位】 已取货'],
  [{ messageOrigin: '0', content: '' }, '【拼团】'],
  [{ messageOrigin: 2, content: '【社团/圈子】' }, '【社团/圈子】'],
  [{ messageOrigin: 9, content: '你好' }, ' 你好'],
  [{ content: encodeMessageContent('text', '你好') }, '你好'],
  [{ content: { a: 1 } }, '{"a":1}'],
  [{ msg: '到货了' }, '到货了'],
  ['  ', '系统通知'],
  [undefined, '系统通知'],
])('the sentence of %o', (record, text) => expect(systemMessageText(record)).toBe(text))

it('stores a message once, whatever form its id comes in, and keeps the order of time', () => {
  const store = createChatStore(createDisk())
  for (const id of [3, '3', 1, 2]) store.appendChatMessage(key, message(id, Number(id)))
  store.appendChatMessage(key, message(4, 2))
  expect(store.readConversation(key).map(({ messageId }) => messageId)).toEqual(['1', '2', '4', '3'])
  expect(store.countUnread(key, 1)).toBe(4)
})

it('writes only what changed, in parts that a restart joins again', () => {
  const disk = createDisk()
  const store = createChatStore(disk, { partSize: 3 })
  for (let id = 1; id <= 8; id++) store.appendChatMessage(key, message(id, id))
  expect([...disk.texts.keys()].sort()).toEqual([messagesKey, `${messagesKey}_1`, `${messagesKey}_2`])

  disk.set.mockClear()
  store.deleteChatMessage(key, store.readConversation(key)[1]!.localId)
  expect(disk.set.mock.calls.map(([name]) => name)).toEqual(['QVN_chat_removals', `${messagesKey}_1`])
  store.markConversationRead(key, 1)
  disk.set.mockClear()
  store.markConversationRead(key, 1)
  expect(disk.set).not.toHaveBeenCalled()

  const again = createChatStore(createDisk(disk.texts), { partSize: 3 })
  expect(again.readChatStore()).toEqual(store.readChatStore())
  again.appendChatMessage(key, message(2, 2))
  expect(again.hasMessageId(key, 2)).toBe(false)
})

it('takes over one large value of an earlier version, and a crash between two writes doubles nothing', () => {
  const old = Array.from({ length: 8 }, (_, index) => normalizeChatMessage(message(index + 1, index)))
  const disk = createDisk(new Map([[messagesKey, JSON.stringify({ [key]: old })]]))
  const store = createChatStore(disk, { partSize: 3 })
  expect(store.readConversation(key)).toEqual(old)
  expect(disk.set.mock.calls.map(([name]) => name)).toEqual([`${messagesKey}_1`, `${messagesKey}_2`, messagesKey])

  const halfDealtOut = createDisk(new Map(disk.texts))
  halfDealtOut.texts.delete(`${messagesKey}_2`)
  halfDealtOut.texts.set(messagesKey, JSON.stringify({ [key]: old }))
  expect(createChatStore(halfDealtOut, { partSize: 3 }).readConversation(key)).toEqual(old)
  expect(createChatStore(createDisk(halfDealtOut.texts), { partSize: 3 }).readConversation(key)).toEqual(old)

  disk.texts.set(messagesKey, disk.texts.get(`${messagesKey}_2`)!)
  const twice = createChatStore(disk, { partSize: 3 })
  expect(twice.readConversation(key)).toEqual(old.slice(0, 6))
  twice.deleteChatMessage(key, old[5]!.localId)
  expect(createChatStore(disk, { partSize: 3 }).readConversation(key)).toEqual(old.slice(0, 5))
})

it('never writes over a part that it cannot read', () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const disk = createDisk(
    new Map([
      [messagesKey, '{"private_1'],
      [`${messagesKey}_1`, '{"private_1'],
    ]),
  )
  const store = createChatStore(disk, { partSize: 2 })
  for (let id = 1; id <= 3; id++) store.appendChatMessage(key, message(id, id))
  expect([disk.texts.get(messagesKey), disk.texts.get(`${messagesKey}_1`)]).toEqual(['{"private_1', '{"private_1'])
  expect(createChatStore(disk, { partSize: 2 }).readConversation(key)).toHaveLength(3)
})

it('keeps both messages of two members who sent in the same moment', () => {
  const store = createChatStore(createDisk())
  const [mine, hers] = [1, 2].map((fromUserId) => ({ fromUserId, clientMsgId: 'g-1700000000000-1' }))
  store.appendGroupMessage(1, 7, { ...mine, sendStatus: 'sending' })
  for (let times = 2; times > 0; times--) store.appendGroupMessage(1, 7, { ...hers, messageId: 8 })
  store.updateMessageByClientMsgId('group_1_7', 'g-1700000000000-1', { messageId: 9, sendStatus: 'success' })
  expect(store.readGroupMessages(1, 7)).toMatchObject([
    { fromUserId: '1', messageId: '9' },
    { fromUserId: '2', messageId: '8' },
  ])
})

it('shows a send as failed when the app was closed in the middle of it', () => {
  const disk = createDisk()
  createChatStore(disk).appendChatMessage(key, {
    clientMsgId: 'p-1',
    fromUserId: 1,
    toUserId: 2,
    sendStatus: 'sending',
  })
  expect(createChatStore(disk).readConversation(key)).toMatchObject([{ clientMsgId: 'p-1', sendStatus: 'failed' }])
})

it('leaves only a marker of an emptied group, which shows nothing', () => {
  const store = createChatStore(createDisk())
  store.appendGroupMessage(1, 7, message(1, 5))
  store.clearConversation('group_1_7', 1)
  store.addGroupClearMarker(1, 7)
  store.appendGroupMessage(1, 7, message(1, 5))
  expect(store.summarizeConversation('group_1_7', 1)).toMatchObject({
    unreadCount: 0,
    latestContent: '',
    latestTime: formatChatDateTime(1.7e12 + 5),
    lastMessage: { sendStatus: 'hidden' },
  })
  expect(store.readConversationWindow('group_1_7', 20)).toEqual({ messages: [], hasMore: false })
  expect(store.countAllUnread(1)).toBe(0)
})

it('takes what is written after a clearing, also when this phone’s clock is minutes fast', () => {
  const store = createChatStore(createDisk(), { now: () => 1.7e12 + 120_000 })
  const mine = { clientMsgId: 'p-1', messageId: 6, fromUserId: 1, toUserId: 2, timestamp: 1.7e12 + 120_000 }
  store.appendPrivateMessage(1, 2, message(1, 5))
  store.appendPrivateMessage(1, 2, mine)
  store.clearConversation(key, 1)
  store.clearConversation('group_1_7', 1)
  for (const old of [message(1, 5), mine, message(2, 10)]) store.appendPrivateMessage(1, 2, old)
  store.appendGroupMessage(1, 7, message(3, 10))
  expect(store.readConversation(key).map(({ messageId }) => messageId)).toEqual(['2'])
  expect(store.readGroupMessages(1, 7)).toHaveLength(1)
})

it('stores pulled system messages with their own time, once', () => {
  const store = createChatStore(createDisk())
  const record = { id: 5, messageOrigin: 0, title: 'A2', content: '已发货', createTime: '2026-05-01 10:20:30' }
  const stored = store.appendSystemMessage(1, { ...record, extraData: '{"id":88}' })
  expect(stored).toMatchObject({
    title: 'A2',
    extraData: { id: 88 },
    timestamp: Date.parse('2026-05-01T10:20:30+08:00'),
    contentText: '【拼团】 已发货',
  })
  expect(store.appendSystemMessage(1, record)).toBeUndefined()
  expect(store.appendSystemMessage('', record)).toBeUndefined()
})

it('keeps the newest notices only, also of a long list that an earlier version left, and counts no others', () => {
  const disk = createDisk()
  const before = createChatStore(disk, { partSize: 3, keptNotices: 100 })
  const notice = (id: number) => ({ id, messageOrigin: 0, content: '有新订单', createTime: 1.7e12 + id })
  before.appendPrivateMessage(1, 2, message(1, 1))
  for (let id = 1; id <= 30; id++) before.appendSystemMessage(1, notice(id))

  const store = createChatStore(disk, { partSize: 3, keptNotices: 4 })
  const ids = () => store.readConversation('system_1').map(({ messageId }) => Number(messageId))
  store.appendSystemMessage(1, notice(31))
  expect(ids()).toEqual([28, 29, 30, 31])
  expect(store.countAllUnread(1)).toBe(5)
  store.appendSystemMessage(1, notice(32))
  store.appendSystemMessage(1, notice(7))
  expect(ids()).toEqual([28, 29, 30, 31, 32])
  store.appendSystemMessage(1, notice(33))
  expect(ids()).toEqual([30, 31, 32, 33])

  const again = createChatStore(createDisk(disk.texts), { partSize: 3, keptNotices: 4 })
  expect(again.readChatStore()).toEqual(store.readChatStore())
  expect(again.countAllUnread(1)).toBe(5)
})

it('takes a whole history from outside', () => {
  const store = createChatStore(createDisk(), { partSize: 2 })
  store.appendChatMessage('private_1_3', message(9, 9))
  store.writeChatStore({ [key]: [3, 1, 2].map((id) => normalizeChatMessage(message(id, id))) })
  expect(Object.keys(store.readChatStore())).toEqual([key])
  expect(store.readConversation(key).map(({ messageId }) => messageId)).toEqual(['1', '2', '3'])
  expect(store.countAllUnread(1)).toBe(3)
})
