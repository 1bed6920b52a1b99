import { afterAll, beforeAll, expect, test } from 'vitest'
import { chatFriends, chatGroups } from '../chat/chats'
import { startServer, type RunningServer } from '../index'
import { call } from '../testing'
import { people } from '../world/people'

let server: RunningServer
beforeAll(async () => void (server = await startServer({ quiet: true })))
afterAll(() => server.close())

const me = 1

test('who begins with a capital, or pastes what has invisible signs around it, finds people all the same', async () => {
  const group = server.db(chatGroups).all()[0]!.id
  const friend = server.db(chatFriends).filter(({ ownerId, type }) => ownerId === me && type === 0)[0]!.friendId
  const searches: [path: string, query: object, found: number][] = [
    ['chatFriend/select', { username: '\u202DMika\u202C', type: 0 }, friend],
    ['chatFriend/selectChatFriendList', { remarkName: 'Mika' }, friend],
    ['chatGroup/members', { groupId: group, name: 'Mika' }, me],
    ['corporationMembers/select', { corporationId: 1, name: 'Mika' }, me],
    ['circleMembers/select', { circleId: 1, name: 'Mika' }, 2],
  ]
  for (const [path, query, found] of searches) {
    const person = server.db(people).find(found)!
    const { name } = person
    person.name = 'mika酱'
    const { data } = await call<{ userId?: number; friendId?: number }[]>(server, path, query, me)
    expect([path, ...data.map(({ friendId, userId }) => friendId ?? userId)]).toEqual([path, found])
    person.name = name
  }
})

test('whom a block keeps apart finds neither among their friends', async () => {
  const { friendId } = server.db(chatFriends).filter(({ ownerId, type }) => ownerId === me && type === 0)[0]!
  const found = async (userId: number) => {
    const paths = ['chatFriend/select', 'chatFriend/selectChatFriendList']
    const answers = paths.map((path) => call<{ friendId: number }[]>(server, path, { username: '', type: 0 }, userId))
    const other = userId === me ? friendId : me
    return (await Promise.all(answers)).map(({ data }) => data.some((row) => row.friendId === other))
  }
  expect([await found(me), await found(friendId)]).toEqual(Array(2).fill([true, true]))
  await call(server, 'userOperate/blacklist', { userId: friendId }, me)
  expect([await found(me), await found(friendId)]).toEqual(Array(2).fill([false, false]))
  await call(server, `userOperate/cancelBlacklist/${friendId}`, undefined, me)
})

test('a tag is found with its sign, in either width, and without', async () => {
  const { data: tag } = await call<{ id: number }>(server, 'tag/add', { name: 'mika应援' }, me)
  const { data: id } = await call(
    server,
    'article/pubArticle',
    { title: '来了', content: '一起', tagIds: [tag.id] },
    me,
  )
  for (const typed of ['mika应援', '#Mika应援', '＃mika应援']) {
    const posts = await call(server, 'article/selectArticleByLike', { keywords: typed })
    expect(posts.data, typed).toMatchObject([{ id }])
    expect((await call(server, 'tag/select', { name: typed })).data, typed).toMatchObject([tag])
  }
})
