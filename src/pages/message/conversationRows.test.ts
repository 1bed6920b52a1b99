import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { useUserStore } from '@/stores/user'
import { chatStore, encodeMessageContent } from '@/utils/chatStorge'
import {
  buildConversationRow,
  conversationPreviewText,
  conversationTimeLabel,
  listConversations,
  mergeConversationRows,
  rowsOfMessages,
} from './conversationRows'

const myId = '1'
const noon = new Date(2026, 11, 23, 12).getTime()

beforeEach(() => {
  setActivePinia(createPinia())
  useUserStore().setUserInfo({ id: 1, name: '林小满' })
  vi.useFakeTimers({ now: noon })
})
afterEach(() => {
  vi.useRealTimers()
  chatStore.writeChatStore({})
})

const text = (said: string) => encodeMessageContent('text', said)
const listed = (rows: Parameters<typeof mergeConversationRows>[1]) =>
  listConversations(mergeConversationRows([], rows), myId)

it('keeps the group 12 and the user 12 apart, and lays newer rows over older ones', () => {
  const first = mergeConversationRows([], [{ friendId: 12, type: 0, remarkName: '阿圆', id: 5 }])
  const rows = mergeConversationRows(first, [
    { friendId: 12, type: 1, remarkName: '漫展小队' },
    { friendId: '12', type: 0, remarkName: '圆圆' },
    { friendId: 3, type: 2 },
  ])
  expect(rows.map(({ listRowKey, remarkName, id }) => [listRowKey, remarkName, id])).toEqual([
    ['u-12', '圆圆', 5],
    ['g-12', '漫展小队', undefined],
  ])
})

it('sorts pinned ones first, then by the time that each shows', () => {
  chatStore.appendPrivateMessage(myId, 2, { messageId: 1, fromUserId: 2, toUserId: 1, timestamp: noon - 9000 })
  chatStore.appendPrivateMessage(myId, 3, { messageId: 2, fromUserId: 3, toUserId: 1, timestamp: noon - 1000 })
  chatStore.appendSystemMessage(myId, { id: 9, messageOrigin: 0, content: '已发货', timestamp: noon - 5000 })
  const rows = listed([
    { friendId: 4, type: 0, content: '周六见', createTime: noon - 3000 },
    { friendId: 2, type: 0, isTop: 'true' },
    { friendId: 3, type: 0 },
  ])
  expect(rows.map(({ row }) => row.friendId)).toEqual(['2', '3', '4', '__qvn_system__'])
  expect(rows[2]).toMatchObject({ preview: '周六见', time: '11:59', unreadCount: 0 })
})

it('never puts words into another member’s mouth', () => {
  const row = { friendId: 7, type: 1, lastGroupUserName: '小鹿', content: '抢到了' }
  const preview = () => listed([row])[0]!.preview
  expect(preview()).toBe('小鹿: 抢到了')
  const say = (messageId: number, fromUserId: number, fromUserName: string, content: string) =>
    chatStore.appendGroupMessage(myId, 7, { messageId, fromUserId, fromUserName, content, timestamp: noon + messageId })
  say(1, 3, '阿圆', text('几点到'))
  expect(preview()).toBe('阿圆: 几点到')
  say(2, 4, '', encodeMessageContent('image', 'a.png'))
  expect(preview()).toBe('小鹿: [图片]')
  say(3, 1, '', text('九点'))
  expect(preview()).toBe('林小满: 九点')
})

it('takes nothing that people write for HTML, only what the system says', () => {
  chatStore.appendPrivateMessage(myId, 2, { messageId: 1, fromUserId: 2, toUserId: 1, content: text('<(￣︶￣)>') })
  chatStore.appendSystemMessage(myId, { id: 9, messageOrigin: 0, content: '<p>「&lt;3」已发货</p>' })
  const rows = listed([
    { friendId: 2, type: 0 },
    { friendId: 7, type: 1, lastGroupUserName: '<小鹿>', content: '>_<真的吗>_< &nbsp;' },
  ])
  const previews = Object.fromEntries(rows.map(({ row, preview }) => [row.friendId, preview]))
  expect(previews).toEqual({
    2: '<(￣︶￣)>',
    7: '<小鹿>: >_<真的吗>_< &nbsp;',
    __qvn_system__: '【拼团】 「<3」已发货',
  })
})

it('does not show the server’s last message of a conversation that was cleared here', () => {
  chatStore.appendPrivateMessage(myId, 2, { messageId: 1, fromUserId: 2, toUserId: 1, content: text('秘密') })
  chatStore.clearConversation('private_1_2', myId)
  expect(listed([{ friendId: 2, type: 0, content: '秘密' }])[0]!.preview).toBe('暂无消息')
})

it.each([
  ['<style>p{}</style><p>第一行</p><p>第二行&amp;</p>', '第一行 第二行&'],
  ['<p><br></p>', '暂无消息'],
  ['', '暂无消息'],
])('the preview of %s', (html, shown) => expect(conversationPreviewText(html)).toBe(shown))

it.each([
  [new Date(2026, 11, 23, 9, 5).getTime(), '09:05'],
  [String(new Date(2026, 0, 3).getTime() / 1000), '1月3日'],
  ['2025-12-31 12:00:00', '2025年12月31日'],
  [0, ''],
  ['0', ''],
  ['bald', ''],
  [undefined, ''],
])('the time %s', (value, shown) => expect(conversationTimeLabel(value)).toBe(shown))

it('makes a row of a message alone', () => {
  const message = { fromUserId: 5, fromUserName: '小明明', fromUserProfilePictureUrl: 'a.png', groupName: '' }
  expect(mergeConversationRows([], [buildConversationRow(message, '5', false)])).toMatchObject([
    { listRowKey: 'u-5', remarkName: '小明明', profileUrl: 'a.png' },
  ])
  expect(mergeConversationRows([], [buildConversationRow(message, '5', true)])).toMatchObject([
    { listRowKey: 'g-5', remarkName: '群聊', profileUrl: '/static/images/logo/102x102.png' },
  ])
})

it('finds my conversations among the messages on this phone, named by whom they are with', () => {
  const say = (from: string, to: string, fromUserName: string) => ({ fromUserId: from, toUserId: to, fromUserName })
  chatStore.appendPrivateMessage(myId, 5, say('5', '1', '小明明'))
  chatStore.appendPrivateMessage(myId, 5, say('1', '5', '林小满'))
  chatStore.appendPrivateMessage(3, 4, say('3', '4', '阿圆'))
  chatStore.appendGroupMessage(myId, 7, say('4', '1', '小鹿'))
  chatStore.appendGroupMessage(3, 8, say('4', '3', '小鹿'))
  chatStore.addGroupClearMarker(myId, 9)
  chatStore.appendSystemMessage(myId, { id: 9, messageOrigin: 0, content: '已发货' })
  expect(rowsOfMessages(myId).map(({ listRowKey, remarkName }) => [listRowKey, remarkName])).toEqual([
    ['u-5', '小明明'],
    ['g-7', '群聊'],
  ])
})
