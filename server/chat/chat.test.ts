import { afterEach, beforeEach, expect, test } from 'vitest'
import { io, type Socket } from 'socket.io-client'
import { startServer, type RunningServer } from '../index'
import { call } from '../testing'

let server: RunningServer
const sockets: Socket[] = []
beforeEach(async () => {
  server = await startServer({ quiet: true, world: 'people' })
})
afterEach(async () => {
  for (const socket of sockets.splice(0)) socket.disconnect()
  await server.close()
})

/** A raw client of this user that remembers what it was told. */
async function join(userId: number) {
  const socket = io(server.url, {
    path: '/app/socket.io',
    transports: ['websocket'],
    query: { token: server.sessions.signIn(userId).accessToken },
    forceNew: true,
  })
  sockets.push(socket)
  const heard: [event: string, payload: Record<string, unknown>][] = []
  socket.onAny((event, payload) => heard.push([event, payload]))
  await new Promise((resolve) => socket.once('connect', () => resolve(undefined)))
  const ask = (event: string, payload: object) =>
    new Promise<unknown[]>((resolve) => socket.emit(event, payload, (...answer: unknown[]) => resolve(answer)))
  return { heard, ask }
}

const content = JSON.stringify({ type: 'text', content: '你好' })

test('a private message reaches both sides, counts as unread and comes back after a deletion', async () => {
  const [mine, theirs] = [await join(1), await join(2)]
  const [answer, messageId, clientMsgId] = await mine.ask('send_message', {
    toUserId: '2',
    content,
    clientMsgId: 'p-1',
  })
  expect([answer, clientMsgId]).toEqual(['ok', 'p-1'])
  await expect.poll(() => theirs.heard).toHaveLength(1)
  expect(theirs.heard).toEqual(mine.heard)
  expect(theirs.heard[0]).toMatchObject(['new_message', { messageId, fromUserId: 1, toUserId: 2, content }])

  const row = (await call<{ id: number }[]>(server, 'chatFriend/select', {}, 2)).data[0]!
  expect(row).toMatchObject({ friendId: 1, type: 0, unreadCount: 1, content: '你好' })
  const list = { fromUserId: 1, receiveUserId: 2 }
  const received = { id: String(messageId), content, isRead: 0 }
  expect((await call(server, 'chatMessage/select', list, 2)).data).toMatchObject([received])

  await call(server, 'chatFriend/updateHidden', { ids: [row.id], hidden: true }, 2)
  expect((await call(server, 'chatFriend/select', { hidden: false }, 2)).data).toEqual([])
  // Another phone's catch-up would bring them back as unread.
  const deleted = { ...row, hidden: true, unreadCount: 0 }
  expect((await call(server, 'chatFriend/select', { chatGroupMessageParam: [] }, 2)).data).toEqual([deleted])
  // Who is looked for by name, to be mentioned, is still a friend.
  expect((await call(server, 'chatFriend/select', { username: '', type: 0 }, 2)).data).toEqual([deleted])
  await mine.ask('send_message', { toUserId: '2', content, clientMsgId: 'p-2' })
  expect((await call(server, 'chatFriend/select', { hidden: false }, 2)).data).toMatchObject([{ unreadCount: 2 }])
})

test('a picture on somebody’s own server is not passed on: it would tell who reads', async () => {
  const [mine, theirs] = [await join(1), await join(2)]
  const send = async (content: unknown) => {
    const message = { toUserId: 2, content: JSON.stringify({ type: 'image', content }) }
    return (await mine.ask('send_message', message))[0]
  }
  const own = `${server.url}/app/files/a.png#w=9&h=9`
  for (const address of ['https://foreign.example/a.png', '//foreign.example/app/files/a.png', undefined]) {
    expect(await send(address)).toMatch(/^图片/)
  }
  expect(await send(own)).toBe('ok')
  await expect.poll(() => theirs.heard).toHaveLength(1)
  expect(theirs.heard[0]![1].content).toContain(own)
})

test('groups answer members only, and owners rule', async () => {
  const owner = await join(1)
  const group = { groupName: '漫展小队', groupAvatarUrl: '', notice: '', memberUserIds: [2, 2, 1], clientMsgId: 'cg-1' }
  const [, groupId] = await owner.ask('create_group', group)
  const send = (from: typeof owner) => from.ask('send_group_message', { groupId, content, clientMsgId: 'g-1' })
  expect(await send(owner)).toEqual(['ok', expect.any(Number), 'g-1'])

  const stranger = await join(3)
  expect((await send(stranger))[0]).toBe('您已不在群聊中')
  expect(await call(server, 'chatGroupMessage/select', { groupId }, 3)).toMatchObject({ success: false })
  expect((await call(server, 'chatGroup/members', { groupId }, 1)).data).toHaveLength(2)
  for (const path of ['chatGroup/updateNotice', 'chatGroup/removeMember', `chatGroup/deleteChatGroup/${groupId}`]) {
    const body = { id: groupId, groupId, userId: 1, notice: '我的群了' }
    expect(await call(server, path, body, 2), path).toMatchObject({ success: false, message: '仅群主可操作' })
  }

  await call(server, 'chatGroup/removeMember', { groupId, userId: 2 }, 1)
  const cursors = { chatGroupMessageParam: [{ id: groupId }] }
  expect((await call(server, 'chatFriend/select', cursors, 2)).data).toMatchObject([{ memberRole: 3, unreadCount: 0 }])
  await call(server, `chatGroup/deleteChatGroup/${groupId}`, undefined, 1)
  expect((await send(owner))[0]).toBe('群聊已解散')
})

test('a group tells its members what was said since they joined, and everybody else nothing', async () => {
  const owner = await join(1)
  const group = { groupName: '漫展小队', notice: '南门集合', memberUserIds: [2], clientMsgId: 'cg-1' }
  const [, groupId] = await owner.ask('create_group', group)
  const say = (text: string) =>
    owner.ask('send_group_message', { groupId, content: JSON.stringify({ type: 'text', content: text }) })
  const enter = () => call(server, `chatGroup/joinGroup/${groupId}`, undefined, 3)
  /** Of a phone that was in the group before, too. */
  const seen = async () => {
    const window = { startTime: '2020-01-01 00:00:00', endTime: '2100-01-01 00:00:00' }
    const cursors = { chatGroupMessageParam: [{ id: groupId, startTime: window.startTime }] }
    const [row] = (await call<Record<string, unknown>[]>(server, 'chatFriend/select', cursors, 3)).data
    const messages = (await call<unknown[]>(server, 'chatGroupMessage/select', { groupId, ...window }, 3)).data
    const { notice } = (await (await fetch(...getOne())).json()).data
    const members = (await call<unknown[]>(server, 'chatGroup/members', { groupId }, 3)).data
    const [content, unread] = [row?.content, row?.unreadCount]
    return { content, unread, messages: messages?.length, notice, members: members?.length }
  }
  const getOne = () =>
    [
      `${server.url}/app/v1/system/chatGroup/getOne/${groupId}`,
      { headers: { Authorization: `Bearer ${server.sessions.signIn(3).accessToken}` } },
    ] as const

  await say('提取码是 pllu')
  expect(await seen()).toEqual({ notice: '' })
  await enter()
  expect(await seen()).toEqual({ content: '', unread: 0, messages: 0, notice: '南门集合', members: 3 })
  await say('欢迎')
  expect(await seen()).toMatchObject({ content: '欢迎', unread: 1, messages: 1 })

  await call(server, 'chatGroup/quit', { groupId }, 3)
  await say('她走了')
  expect(await seen()).toEqual({ content: '', unread: 0, notice: '' })
  await enter()
  expect(await seen()).toMatchObject({ content: '', unread: 0, messages: 0 })

  await call(server, 'chatGroup/removeMember', { groupId, userId: 3 }, 1)
  await say('别让她进来')
  expect(await enter()).toMatchObject({ success: false, message: '您已被移出群聊' })
  expect(await seen()).toEqual({ content: '', unread: 0, notice: '' })
})

test("nobody mutes or reads another person's conversation", async () => {
  const mine = await join(1)
  await mine.ask('send_message', { toUserId: '2', content, clientMsgId: 'p-1' })
  const row = (await call<{ id: number }[]>(server, 'chatFriend/select', {}, 2)).data[0]!
  for (const [path, body] of [
    ['chatFriend/updateNoDisturb', { ids: [row.id], noDisturb: true }],
    ['chatFriend/top', { id: row.id, isTop: true }],
    ['chatMessage/select', { fromUserId: 1, receiveUserId: 2 }],
    ['chatMessage/updateRead', { fromUserId: 1, receiveUserId: 2 }],
  ] as const) {
    expect(await call(server, path, body, 3), path).toMatchObject({ success: false })
  }
})

test('whoever has blocked somebody hears nothing of them, and tells them nothing', async () => {
  const [her, him, other] = [await join(1), await join(2), await join(3)]
  const { data: articleId } = await call<number>(server, 'article/pubArticle', { title: '返图', content: '光真好' }, 3)
  await call(server, 'userOperate/blacklist', { userId: 2 }, 1)
  await call(server, 'articleInteract/comment', { articleId, content: '在吗', atUserIds: [1] }, 2)
  await him.ask('create_group', { groupName: '出来聊聊', memberUserIds: [1, 3] })
  await expect.poll(() => other.heard.map(([event]) => event)).toEqual(['system_message_comment', 'group_created'])
  expect((await him.ask('send_message', { toUserId: 1, content }))[0]).toBe('对方拒绝接收您的消息')
  expect((await her.ask('send_message', { toUserId: 2, content }))[0]).toBe('您已拉黑对方，无法发送消息')
  expect(her.heard).toEqual([])
  expect((await call(server, 'chatFriend/select', {}, 1)).data).toEqual([])
})

test('a follow or a like that is taken back and given again is told once; each comment is told', async () => {
  const author = await join(1)
  const { data: articleId } = await call<number>(server, 'article/pubArticle', { title: '返图', content: '光真好' }, 1)
  const tries = ['articleInteract/likeArticle', 'articleInteract/collect', 'userOperate/attention']
  const takeBacks = [
    'articleInteract/cancelLikeArticle',
    'articleInteract/cancelCollect',
    'userOperate/cancelAttention',
  ]
  for (const _ of ['first', 'second time']) {
    for (const path of [...tries, ...takeBacks]) {
      await call(server, `${path}/${path.startsWith('user') ? 1 : articleId}`, undefined, 2)
    }
    await call(server, 'articleInteract/comment', { articleId, content: '好看' }, 2)
  }
  for (const id of [2, 1]) await call(server, `userOperate/attention/${id}`, undefined, 3)
  const told = () => author.heard.map(([, { content, fromUserId }]) => `${fromUserId} ${content}`)
  await expect.poll(told).toContain('3 关注了你')
  expect(told()).toEqual(['2 赞了你的动态', '2 收藏了你的动态', '2 关注了你', '2 好看', '2 好看', '3 关注了你'])
})
