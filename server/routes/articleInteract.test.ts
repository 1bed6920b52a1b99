import { afterAll, beforeAll, expect, test } from 'vitest'
import type { Article } from '../../src/api/article'
import type { ArticleInteract } from '../../src/api/articleInteract'
import { ClubActionType } from '../../src/utils/codes'
import { startServer, type RunningServer } from '../index'
import { call } from '../testing'
import { articles } from '../posts/articles'
import { placeRecords } from '../society/placeLog'

let server: RunningServer
beforeAll(async () => {
  server = await startServer({ quiet: true })
})
afterAll(() => server.close())

// In the first society 1 is the owner, 21 the vice owner and 2 a member; 3 belongs to another one.
const [owner, vice, member, outsider] = [1, 21, 2, 3]
const day = 24 * 3600_000

const read = async (id: number, as: number) =>
  (await call<Article>(server, 'article/getArticle', { id, originType: 0 }, as)).data
const write = (articleId: number, as: number, more: object = {}) =>
  call<ArticleInteract>(server, 'articleInteract/comment', { articleId, content: '<p>你好</p>', ...more }, as)
const list = async (query: object, as?: number) =>
  (await call<ArticleInteract[]>(server, 'articleInteract/select', query, as)).data
const postIn = (originType: number, originId: number) =>
  server.db(articles).filter((post) => post.originType === originType && post.originId === originId)[0]!.id

test('a like and a collect count once a person', async () => {
  const { likeNum, collectNum } = await read(2, member)
  for (let time = 0; time < 2; time++) {
    await call(server, 'articleInteract/likeArticle/2', undefined, member)
    await call(server, 'articleInteract/collect/2', undefined, member)
  }
  const liked = { likeNum: likeNum + 1, isLiked: true, collectNum: collectNum + 1, isCollected: true }
  expect(await read(2, member)).toMatchObject(liked)
  for (let time = 0; time < 2; time++) await call(server, 'articleInteract/cancelLikeArticle/2', undefined, member)
  expect(await read(2, member)).toMatchObject({ likeNum, isLiked: false })
})

test('a root brings one reply along; the others come in pages, each once', async () => {
  const root = (await list({ articleId: 1 })).find(({ replyCount }) => replyCount! > 10)!
  const pages = [1, 2].map((page) => list({ articleId: 1, parentId: root.id, page, size: 10 }))
  const replies = (await Promise.all(pages)).flat()
  expect(root.articleInteractDtos).toEqual([replies[0]])
  expect(new Set(replies.map(({ id }) => id)).size).toBe(root.replyCount)
})

test('an answer to a reply stands under the same root and counts as a comment', async () => {
  const { commentNum } = await read(2, owner)
  const { data: root } = await write(2, member)
  const { data: reply } = await write(2, owner, { parentId: root.id, replyUser: member })
  const { data: answer } = await write(2, outsider, { parentId: reply.id, replyUser: owner })
  expect(answer).toMatchObject({ parentId: root.id, replyUserName: '林小满', createTime: '刚刚', isLiked: false })
  expect((await read(2, owner)).commentNum).toBe(commentNum + 3)
  expect(await write(1, outsider, { parentId: root.id })).toMatchObject({ success: false })
})

test('under a third one’s post two whom a block keeps apart read, like and answer nothing of each other', async () => {
  const [her, him, third] = [4, 5, 6]
  const { data: articleId } = await call<number>(server, 'article/pubArticle', { title: '返图', content: '光' }, third)
  const { data: hers } = await write(articleId, her)
  const { data: his } = await write(articleId, him)
  const { data: root } = await write(articleId, third)
  const mentionUnderHis = { parentId: his.id, replyUser: him, atUserIds: [her] }
  await write(articleId, third, mentionUnderHis)
  const { data: reply } = await write(articleId, him, { parentId: root.id, replyUser: third })
  await write(articleId, her, { parentId: root.id, replyUser: him })
  const seen = async (as: number) => {
    const roots = await list({ articleId }, as)
    const replies = await list({ articleId, parentId: root.id, page: 1, size: 10 }, as)
    expect(roots.find(({ id }) => id === root.id)!.replyCount).toBe(replies.length)
    return { ids: roots.map(({ id }) => id), replies: replies.length, count: (await read(articleId, as)).commentNum }
  }
  const notices = async (as: number) => {
    const query = { messageOrigins: [6], page: 1, size: 99 }
    const { data } = await call<{ articleId: number }[]>(server, 'systemMessageRecord/select', query, as)
    return data.filter((notice) => notice.articleId === articleId).length
  }
  const all = { ids: [root.id, his.id, hers.id], replies: 2, count: 6 }
  expect([await seen(her), await seen(him), await notices(her), await notices(him)]).toEqual([all, all, 1, 2])

  await call(server, 'userOperate/blacklist', { userId: him }, her)
  expect(await seen(third)).toEqual(all)
  expect(await seen(her)).toEqual({ ids: [root.id, hers.id], replies: 1, count: 3 })
  expect(await seen(him)).toEqual({ ids: [root.id, his.id], replies: 1, count: 4 })
  expect([await notices(her), await notices(him)]).toEqual([0, 1])
  for (const [as, theirs, writer, message] of [
    [him, hers.id, her, '由于对方设置，您无法查看对方的内容'],
    [her, reply.id, him, '你已拉黑对方，无法查看对方的内容'],
  ] as const) {
    const refused = { success: false, message }
    expect(await write(articleId, as, { parentId: theirs })).toMatchObject(refused)
    expect(await write(articleId, as, { parentId: root.id, replyUser: writer })).toMatchObject(refused)
    expect(await call(server, `articleInteract/like/${theirs}`, undefined, as)).toMatchObject(refused)
  }

  await write(articleId, third, mentionUnderHis)
  await call(server, `userOperate/cancelBlacklist/${him}`, undefined, her)
  const more = { ...all, count: 7 }
  expect([await seen(her), await seen(him), await notices(her), await notices(him)]).toEqual([more, more, 1, 3])
})

test('only moderators of its society pin, praise and hide a post, and only they read it then', async () => {
  const articleId = postIn(1, 1)
  for (const user of [member, outsider]) {
    expect(await call(server, 'corporationApply/articleHidden', { articleId }, user)).toMatchObject({ success: false })
  }
  expect(await call(server, 'circleOperate/articleHidden', { articleId }, owner)).toMatchObject({ success: false })
  for (const step of ['Top', 'Excellent', 'Hidden']) {
    for (const time of ['first', 'after a lost answer']) {
      const answer = await call(server, `corporationApply/article${step}`, { articleId }, vice)
      expect(answer, `${step} ${time}`).toMatchObject({ success: true })
    }
  }
  // It was pinned before.
  const steps = server.db(placeRecords).filter((row) => row.articleId === articleId)
  expect(steps.map(({ actionType }) => actionType)).toEqual([ClubActionType.excellent, ClubActionType.hidePost])
  expect(await read(articleId, vice)).toMatchObject({ isTop: 1, isQuantity: 1, isVisible: 1, userRole: 1 })
  expect(await read(articleId, member)).toBeNull()
  const listed = async (query: object, as: number) => {
    const rows = await call<Article[]>(server, 'article/selectArticleByLike', { size: 500, originId: 1, ...query }, as)
    return rows.data.some(({ id }) => id === articleId)
  }
  const hidden = { originType: 1, isVisible: 1 }
  expect([await listed(hidden, vice), await listed(hidden, member), await listed({}, vice)]).toEqual([
    true,
    false,
    false,
  ])
  await call(server, 'corporationApply/articleRemoveHidden', { articleId }, vice)
  expect(await read(articleId, member)).toMatchObject({ isVisible: 0, userRole: 2 })
})

test('a hidden comment is left to those who moderate the place, and counts no more, nor do its answers', async () => {
  const articleId = postIn(1, 1)
  const { commentNum } = await read(articleId, member)
  const { data: comment } = await write(articleId, outsider)
  await write(articleId, member, { parentId: comment.id })
  const place = { articleId, originId: 1, entrance: 0 }
  expect(await call(server, 'articleInteract/hiddenComment', { id: comment.id, ...place }, member)).toMatchObject({
    success: false,
  })
  // Nobody escapes them by a block.
  await call(server, 'userOperate/blacklist', { userId: owner }, outsider)
  await call(server, 'articleInteract/hiddenComment', { id: comment.id, ...place }, owner)
  await call(server, `userOperate/cancelBlacklist/${owner}`, undefined, outsider)
  const seen = async (as: number) => (await list(place, as)).find(({ id }) => id === comment.id)?.hidden
  expect([await seen(owner), await seen(member), await seen(outsider)]).toEqual([1, undefined, undefined])
  expect((await read(articleId, member)).commentNum).toBe(commentNum)
})

test('a muted member writes again when the time is over; a blacklisted one does not', async () => {
  const articleId = postIn(1, 1)
  const about = { userId: member, corporationId: 1, banType: 0 }
  expect(await call(server, 'corporationMembers/toBanSpeak', about, outsider)).toMatchObject({ success: false })
  expect(await call(server, 'corporationMembers/toBanSpeak', { ...about, userId: owner }, vice)).toMatchObject({
    success: false,
  })
  await call(server, 'corporationMembers/toBanSpeak', about, vice)
  expect(await write(articleId, member)).toMatchObject({ success: false, message: '您已被禁言' })
  server.clock.move(day)
  expect(await write(articleId, member)).toMatchObject({ success: true })
  expect(await call(server, 'corporationMembers/toBlackList', about, vice)).toMatchObject({ success: true, code: 200 })
  expect(await write(articleId, member)).toMatchObject({ success: false })
})

test('a circle’s posts are for its members to comment on', async () => {
  const cases = [
    [1, owner, { userRole: 0, isMuted: false }, true],
    [2, owner, { userRole: 2, isMuted: false }, true],
    [4, owner, { userRole: -1, isMuted: false }, false],
  ] as const
  for (const [circle, user, record, mayWrite] of cases) {
    const articleId = postIn(2, circle)
    expect(await read(articleId, user), `circle ${circle}`).toMatchObject(record)
    expect((await write(articleId, user)).success, `circle ${circle}`).toBe(mayWrite)
  }
})
