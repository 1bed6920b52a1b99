import { afterAll, beforeAll, expect, test } from 'vitest'
import type { Article, ArticleRow } from '../../src/api/article'
import type { SystemMessageRecord } from '../../src/api/systemMessageRecord'
import { lotteryState } from '../../src/utils/codes'
import { dateTime } from '../core/time'
import { startServer, type RunningServer } from '../index'
import { call } from '../testing'
import { systemMessageRecords } from '../chat/chats'
import { articles } from '../posts/articles'
import { lotteries } from '../world/lotteries'
import { relate, unrelate } from '../world/relations'

let server: RunningServer
beforeAll(async () => {
  server = await startServer({ quiet: true })
})
afterAll(() => server.close())

const [xiaoman, qingning, stranger] = [1, 2, 24]
const hour = 3600_000

const post = (record: object, as = xiaoman) =>
  call<number>(server, 'article/pubArticle', { title: '标题', content: '正文', ...record }, as)
const read = (id: number, as?: number) => call<Article>(server, 'article/getArticle', { id, originType: 0 }, as)
const feed = async (query: object = {}, as?: number) => {
  const { data } = await call<ArticleRow[]>(server, 'article/selectArticleByLike', { size: 500, ...query }, as)
  return data.map(({ id }) => id)
}

test('a post is seen by those for whom it was written', async () => {
  const cases = [
    [0, [true, true, true, true]],
    [3, [true, true, false, false]],
    [4, [true, false, false, false]],
  ] as const
  for (const [visibleConfig, expected] of cases) {
    const { data: id } = await post({ visibleConfig })
    const readers = [xiaoman, qingning, stranger, undefined]
    const opened = await Promise.all(readers.map(async (reader) => (await read(id, reader)).success))
    const listed = await Promise.all(readers.map(async (reader) => (await feed({}, reader)).includes(id)))
    expect({ visibleConfig, opened, listed }).toEqual({ visibleConfig, opened: expected, listed: expected })
  }
})

test('who has blocked somebody and who was blocked meet no posts of each other, but moderators do', async () => {
  const blocked = 23
  const title = '各走各的'
  const { data: mine } = await post({ title })
  const { data: theirs } = await post({ title }, blocked)
  expect(await feed({ keywords: title }, xiaoman)).toEqual([mine])
  expect(await feed({ keywords: title }, blocked)).toEqual([theirs])

  relate(server.db, 0, qingning, xiaoman)
  const { data: id } = await post({ originType: 2, originId: 1 }, qingning)
  expect(await feed({ originType: 2 }, xiaoman)).toContain(id)
  expect(await read(id, xiaoman)).toMatchObject({ success: true })
  unrelate(server.db, 0, qingning, xiaoman)
})

test('when one has blocked the other, neither opens, likes and answers the other’s post, however they came to it', async () => {
  const write = (path: string, as: number) =>
    call(server, `articleInteract/${path}`, { articleId: id, content: '在吗' }, as)
  const collected = async (as: number) =>
    (await call<ArticleRow[]>(server, 'userPersonal/getUserInteractionArticle/2/0', { size: 99 }, as)).data.map(
      ({ id }) => id,
    )
  const { data: id } = await post({}, qingning)
  await write(`collect/${id}`, stranger)
  const { data: comment } = await write('comment', stranger)
  expect(await collected(stranger)).toContain(id)

  for (const [by, to, message] of [
    [stranger, qingning, '你已拉黑对方，无法查看对方的内容'],
    [qingning, stranger, '由于对方设置，您无法查看对方的内容'],
  ] as const) {
    unrelate(server.db, 0, to, by)
    relate(server.db, 0, by, to)
    const refused = { success: false, message }
    expect(await read(id, stranger)).toMatchObject(refused)
    for (const path of [`likeArticle/${id}`, `collect/${id}`, `like/${comment.id}`, 'select', 'comment'])
      expect(await write(path, stranger), path).toMatchObject(refused)
    expect(await collected(stranger)).not.toContain(id)
    const profile = await call(server, 'userPersonal/getUserArticleByUserId/0/0', { id: qingning }, stranger)
    expect(profile).toMatchObject(refused)
  }
  await call(server, 'articleInteract/comment', { articleId: id, content: '看', atUserIds: [stranger] }, xiaoman)
  expect(server.db(systemMessageRecords).filter((row) => row.userId === stranger && row.articleId === id)).toEqual([])
  expect(await read(id, xiaoman)).toMatchObject({ success: true })
  unrelate(server.db, 0, qingning, stranger)
})

test('nobody has commented on the first post of a new town', async () => {
  const town = await startServer({ quiet: true })
  const { data: id } = await call<number>(town, 'article/pubArticle', { title: '标题', content: '正文' }, xiaoman)
  const { data } = await call<Article>(town, 'article/getArticle', { id, originType: 0 }, xiaoman)
  await town.close()
  expect(data.commentNum).toBe(0)
})

test('a post with a time comes out at that time; one whose time has passed, at once', async () => {
  const due = Math.ceil((server.clock.now() + hour) / 60_000) * 60_000
  const { data: id } = await post({ scheduled: 1, scheduledPut: dateTime(due) })
  const { data: late } = await post({ scheduled: 1, scheduledPut: dateTime(due - 5 * hour) })
  expect(await read(id, xiaoman)).toMatchObject({ success: true, data: { scheduled: 1 } })
  expect(await read(late, xiaoman)).toMatchObject({ data: { scheduled: 0, scheduledPut: '' } })
  expect(await read(id, qingning)).toMatchObject({ success: false, data: null })
  expect(await feed({}, xiaoman)).not.toContain(id)
  expect((await feed())[0]).toBe(late)

  server.clock.move(hour + 60_000)
  expect((await feed())[0]).toBe(id)
  const again = { id, scheduled: 1, scheduledPut: dateTime(due + 5 * hour) }
  expect(await post(again)).toMatchObject({ success: false, message: '动态已发布，不能再定时发布' })
  expect((await post({ scheduled: 1, scheduledPut: '2026-13-01 00:00:00' })).success).toBe(false)
})

test('whom a post names hears of it once, when it comes out, if they may see it', async () => {
  const mentions = async (as: number) => {
    await call(server, 'user/userOnlineHeartbeat', {}, qingning)
    const { data } = await call<SystemMessageRecord[]>(
      server,
      'systemMessageRecord/select',
      { messageOrigins: [6], size: 99 },
      as,
    )
    return data.filter(({ title }) => title === 'F3')
  }
  const due = Math.ceil((server.clock.now() + hour) / 60_000) * 60_000
  const timed = { content: '<3', visibleConfig: 3, scheduled: 1, scheduledPut: dateTime(due) }
  const { data: id } = await post({ ...timed, atUserIds: [xiaoman, qingning, stranger] })
  expect(await mentions(qingning)).toEqual([])
  server.clock.move(hour + 60_000)
  expect(await mentions(qingning)).toMatchObject([{ articleId: id, fromUserId: xiaoman, content: '&lt;3' }])
  expect([...(await mentions(stranger)), ...(await mentions(xiaoman))]).toEqual([])

  await post({ id, atUserIds: [qingning, stranger] })
  expect([await mentions(qingning), await mentions(stranger)]).toMatchObject([[{ articleId: id }], [{ articleId: id }]])
})

test('a draft is saved once, belongs to its writer and becomes the post', async () => {
  const { data: id } = await call<number>(server, 'article/preArticleCreate', { title: 'a' }, xiaoman)
  const drafts = async () => (await call<ArticleRow[]>(server, 'article/getDraftList', { page: 1 }, xiaoman)).data
  const count = (await drafts()).length
  await call(server, 'article/updateArticle', { id, title: 'b', content: '正文' }, xiaoman)
  expect((await drafts())[0]).toMatchObject({ id, title: 'b' })
  expect(await drafts()).toHaveLength(count)
  for (const path of ['article/updateArticle', 'article/pubArticle', `article/getDraftData/${id}`]) {
    expect(await call(server, path, { id, title: 'c', content: 'c' }, qingning), path).toMatchObject({ success: false })
  }

  const { data: record } = await call(server, `article/getDraftData/${id}`, {}, xiaoman)
  expect((await post(record)).data).toBe(id)
  expect((await drafts()).some((draft) => draft.id === id)).toBe(false)
  expect((await read(id)).data).toMatchObject({ title: 'b', userName: '林小满' })
  expect(await call(server, 'article/updateArticle', { id, title: 'd' }, xiaoman)).toMatchObject({ success: false })
})

test('a draft is kept as typed wherever it is to stand; only publishing asks whether it may', async () => {
  // 林小满 is muted in the third circle, a stranger to the fourth, and her second giveaway is announced already.
  const places = [
    { originType: 2, originId: 3 },
    { originType: 2, originId: 4 },
    { originType: 3, originId: 2 },
  ]
  const content = '　　第一段\n\n　　第二段'
  for (const place of places) {
    const { data: id } = await call<number>(
      server,
      'article/preArticleCreate',
      { title: 'a', content, ...place },
      xiaoman,
    )
    const { data: draft } = await call(server, `article/getDraftData/${id}`, {}, xiaoman)
    expect(draft).toMatchObject({ content, ...place })
    expect(await post(draft), JSON.stringify(place)).toMatchObject({ success: false })
  }
})

test('an edited post keeps its place, its likes and what a reader got along with it', async () => {
  const { data: before } = await read(1, xiaoman)
  await post({ ...before, title: '新标题', likeNum: 99999, isTop: 1, userId: 2 })
  expect((await read(1, xiaoman)).data).toEqual({ ...before, title: '新标题' })
  await post(before)
})

test('a post takes no honours of one circle to another, and a hidden one stays where it was hidden', async () => {
  const [home, big] = [1, 2].map((originId) => ({ originType: 2, originId }))
  const { data: id } = await post(home!)
  await call(server, 'circleOperate/articleTop', { articleId: id }, xiaoman)
  await post({ id, ...home, title: '改过' })
  expect(server.db(articles).find(id)).toMatchObject({ isTop: true })
  await post({ id, ...big })
  expect(server.db(articles).find(id)).toMatchObject({ ...big, isTop: false })

  server.db(articles).find(id)!.isHidden = true
  expect(await post({ id, ...home })).toMatchObject({ success: false })
  expect(await post({ id, ...big, title: '改过' })).toMatchObject({ success: true })
  expect(server.db(articles).find(id)).toMatchObject({ ...big, isHidden: true })
})

test('a giveaway is announced by one post, its owner’s, until that lets it go', async () => {
  const lottery = async () =>
    (await call<{ id: number; haveArticle: boolean }[]>(server, 'lottery/list', { selectType: 0 }, xiaoman)).data[0]!
  const { id: originId, haveArticle } = await lottery()
  expect(haveArticle).toBe(false)
  expect(await post({ originType: 3, originId }, qingning)).toMatchObject({ success: false })
  const giveaway = server.db(lotteries).find(originId)!
  const afterDraw = { originType: 3, originId, scheduled: 1, scheduledPut: dateTime(giveaway.endTime) }
  expect(await post(afterDraw)).toMatchObject({ success: false, message: '开奖时间需晚于发布时间' })
  const { data: id } = await post({ originType: 3, originId })
  expect((await lottery()).haveArticle).toBe(true)
  expect(await post({ originType: 3, originId })).toMatchObject({ success: false })
  giveaway.status = lotteryState.cancelled
  expect(await post({ id, originType: 3, originId })).toMatchObject({ success: true })
  await post({ id, originType: 0, originId: null })
  expect((await lottery()).haveArticle).toBe(false)
  expect(await post({ originType: 3, originId })).toMatchObject({ success: false, message: '该抽送已结束' })
  giveaway.status = lotteryState.open
})

test('the cover of an uploaded picture tells its size', async () => {
  const form = new FormData()
  const picture = await fetch(`${server.url}/app/pictures/post-04.webp`).then((answer) => answer.blob())
  form.append('file', new File([picture], 'a.webp'))
  const headers = { Authorization: `Bearer ${server.sessions.signIn(xiaoman).accessToken}` }
  const upload = await fetch(`${server.url}/app/v1/system/file/upload/0`, { method: 'POST', headers, body: form })
  const { data: address } = await upload.json()
  const { data: id } = await post({ files: [address], title: '有图' })
  const { data: cards } = await call<ArticleRow[]>(server, 'article/selectArticleByLike', { keywords: '有图' })
  expect(cards.find((card) => card.id === id)?.coverImgUrl).toBe(`${address}?w=720&h=540`)
})

test('a search takes every sign as it is, and ranks as asked', async () => {
  const { data: id } = await post({ title: '50%&?汉服' })
  expect(await feed({ keywords: '50%&?汉服' })).toEqual([id])
  for (const query of [{ orderType: 1 }, { activityId: 1, type: 0 }, { originType: 1 }]) {
    const { data } = await call<ArticleRow[]>(server, 'article/selectArticleByLike', { ...query, size: 100 })
    const likes = data.map((card) => card.likeNum)
    expect(likes.length).toBeGreaterThan(2)
    expect(likes).toEqual([...likes].sort((a, b) => b - a))
  }
})

test('only its author deletes a post', async () => {
  const { data: id } = await post({})
  const remove = (as: number) => call(server, `article/deleteArticle/${id}`, undefined, as, 'DELETE')
  expect(await remove(qingning)).toMatchObject({ success: false })
  expect(server.db(articles).find(id)).toBeDefined()
  expect(await remove(xiaoman)).toMatchObject({ success: true })
  expect((await read(id, xiaoman)).success).toBe(false)
})
