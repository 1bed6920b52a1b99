/*
 * Runs giveaways end to end: requests go through `call` to a server started for each test, and
 * some checks read its tables directly. Person 1 creates the giveaways made by `give`, and others
 * take part by their user id. Time is the server's own clock, moved by hand. Nothing is drawn at
 * the moment the clock moves; the next request that looks at giveaways sees to it, so the tests
 * move the clock first and ask afterwards.
 */
import { afterEach, beforeEach, expect, test } from 'vitest'
import type { Lottery } from '../../src/api/lottery'
import type { LotteryMember } from '../../src/api/lotteryMembers'
import { lotteryPart } from '../../src/utils/codes'
import { systemMessageRecords } from '../chat/chats'
import { dateTime } from '../core/time'
import { startServer, type RunningServer } from '../index'
import { call } from '../testing'
import { personNamed } from '../world/people'

let server: RunningServer
beforeEach(async () => void (server = await startServer({ quiet: true })))
afterEach(() => server.close())

const hour = 3600_000
const idOf = (name: string) => personNamed(server.db, name).id
/**
 * Counts from the last full hour: at 10:20 `nextHour()` is 11:00, and at exactly 10:00 it is 11:00
 * too. Moving the clock by one `hour` therefore reaches the draw time whenever the test starts.
 */
const nextHour = (hours = 1) => dateTime((Math.floor(server.clock.now() / hour) + hours) * hour)

/** 林小满 gives something away. */
async function give(prize: object = {}) {
  // `prize` is spread last, so a test replaces just the fields it is about, also with values that
  // the server has to refuse.
  const form = { name: '签名板', quantity: 3, type: 0, conditionList: [], endTime: nextHour(), ...prize }
  const answer = await call(server, 'lottery/create', form, 1)
  const { data } = await call<Lottery[]>(server, 'lottery/list', { selectType: 0 }, 1)
  // Relies on the list having the newest first. After a refusal the first row is not what was
  // asked for, so such tests look at the answer alone.
  return { ...answer, giveaway: data[0]! }
}
const join = (id: unknown, userId: number) => call(server, `lottery/join/${id}`, undefined, userId)
const leave = (id: unknown, userId: number) => call(server, `lotteryMembers/cancelJoin/${id}`, undefined, userId)
const members = async (lotteryId: unknown, status?: number) =>
  (await call<LotteryMember[]>(server, 'lotteryMembers/list', { lotteryId, status }, 1)).data

test('the draw is fair: only who takes part at the draw time, each once, and the same for everybody', async () => {
  const { giveaway } = await give({ quantity: 9 })
  // Eleven people join, one of them asks twice and one leaves again. Ten rows remain for nine
  // prizes, so exactly one person has to lose.
  for (let id = 2; id <= 12; id++) await join(giveaway.id, id)
  await join(giveaway.id, 2)
  await leave(giveaway.id, 12)
  expect(await members(giveaway.id)).toHaveLength(10)

  server.clock.move(hour)
  expect(await join(giveaway.id, 13)).toMatchObject({ success: false, message: '抽奖已结束' })
  expect(await leave(giveaway.id, 2)).toMatchObject({ success: false })
  const winners = await members(giveaway.id, lotteryPart.won)
  // Counts different people rather than rows: one person with two prizes would bring the set down
  // to eight.
  expect(new Set(winners.map(({ userId }) => userId)).size).toBe(9)
  expect(winners.every(({ userId }) => Number(userId) >= 2 && Number(userId) <= 11)).toBe(true)
  // Reading again must not draw again. The draw marks the giveaway as drawn before anything else,
  // which takes it out of those that are due; a second draw would leave out the same loser just
  // once in ten times.
  expect(await members(giveaway.id, lotteryPart.won)).toEqual(winners)

  const told = server.db(systemMessageRecords).filter(({ content = '' }) => content.includes('签名板'))
  // Losers are told as well, hence ten notices for nine winners, and one of the other kind for the
  // creator.
  expect(told.filter(({ title }) => title === 'D8')).toHaveLength(10)
  expect(told.filter(({ title }) => title === 'D7').map(({ userId }) => userId)).toEqual([1])
})

test('fewer participants than prizes: all of them win', async () => {
  const { giveaway } = await give()
  await join(giveaway.id, 2)
  // No request comes between this and the list, so the list itself has to bring about the draw.
  // With one participant and three prizes the loop in `draw` ends when nobody is left.
  server.clock.move(hour)
  expect(await members(giveaway.id)).toMatchObject([{ userId: 2, status: lotteryPart.won }])
})

test('a draw needs nobody to look at it, and its notices bear the draw time', async () => {
  const { giveaway } = await give()
  await join(giveaway.id, 2)
  // Goes past the draw time on purpose. From 10:20 the clock reaches 11:25, yet both notices, one
  // to the participant and one to the creator, have to say 11:00. The heartbeat comes from
  // somebody who has no part in the giveaway.
  server.clock.move(hour + 5 * 60_000)
  await call(server, 'user/userOnlineHeartbeat', {}, 3)
  const told = server.db(systemMessageRecords).filter(({ content = '' }) => content.includes('签名板'))
  expect(told.map(({ createTime }) => dateTime(Number(createTime)))).toEqual([giveaway.endTime, giveaway.endTime])
})

test('joining names the condition that is missing', async () => {
  const { giveaway } = await give({ conditionList: [1, 0, 2] })
  const stranger = idOf('阿澈')
  expect(await join(giveaway.id, stranger)).toMatchObject({ success: false, message: '请先关注发起者' })
  await call(server, 'userOperate/attention/1', undefined, stranger)
  // No post announces it: there is nothing to like.
  expect(await join(giveaway.id, stranger)).toMatchObject({ success: true })
  expect(await join(giveaway.id, 1)).toMatchObject({ success: false })

  const { data } = await call<Lottery[]>(server, 'lottery/list', { selectType: 0 }, 1)
  // This giveaway has a post that the stranger can see, so `conditionRefusal` goes on to ask for
  // the like instead of stopping as it did above.
  const announced = data.find(({ name }) => name === '谷子收纳册三本')!
  expect(await join(announced.id, stranger)).toMatchObject({ success: false, message: '请先点赞抽送动态' })
})

test('nobody joins the giveaway of somebody whom a block keeps apart from them; who has joined before stays', async () => {
  const { giveaway } = await give({ conditionList: [1] })
  const [before, him, her] = ['小鹿', '阿澈', '山茶花开了'].map(idOf) as [number, number, number]
  await call(server, 'userOperate/attention/1', undefined, before)
  await join(giveaway.id, before)
  // The creator blocks two people, one of whom has already joined; the next line tests the other
  // direction, a participant who blocks the creator.
  for (const userId of [before, him]) await call(server, 'userOperate/blacklist', { userId }, 1)
  await call(server, 'userOperate/blacklist', { userId: 1 }, her)
  // Neither of the first two follows the creator, which this giveaway asks for. That they hear
  // about the block shows that it is tested before the conditions. Joining again is accepted for
  // the third and adds no second row.
  expect([await join(giveaway.id, him), await join(giveaway.id, her), await join(giveaway.id, before)]).toMatchObject([
    { success: false, message: '由于对方设置，您无法查看对方的内容' },
    { success: false, message: '你已拉黑对方，无法查看对方的内容' },
    { success: true },
  ])
  expect(await members(giveaway.id)).toMatchObject([{ userId: before }])
})

test.each([
  [{ name: ' ' }, '奖品名称不能为空'],
  [{ quantity: '1.5' }, '奖品数量格式错误'],
  [{ quantity: -3 }, '奖品数量格式错误'],
  [{ conditionList: [3] }, '参与条件格式错误'],
  [{ endTime: '2020-01-01 10:00:00' }, '开奖时间需在未来30天内'],
])('a giveaway with %j is refused', async (prize, message) => {
  expect(await give(prize)).toMatchObject({ success: false, message })
})

test('only its creator cancels a giveaway, while nobody takes part, and deletes it only then', async () => {
  const { giveaway } = await give({ endTime: nextHour(29 * 24) })
  const step = (name: string, userId = 1) => call(server, `lottery/${name}/${giveaway.id}`, undefined, userId)
  expect(await step('cancel', 2)).toMatchObject({ success: false })
  expect(await step('delete')).toMatchObject({ success: false })
  await join(giveaway.id, 2)
  expect(await step('cancel')).toMatchObject({ success: false, message: '有参与用户无法删除' })
  await leave(giveaway.id, 2)
  // Cancelling twice is accepted both times, so a repeated tap does no harm; deleting has to come
  // after it, as the refusal above shows.
  for (const name of ['cancel', 'cancel', 'delete']) expect(await step(name)).toMatchObject({ success: true })
  expect(await join(giveaway.id, 2)).toMatchObject({ success: false, message: '抽送不存在' })
})
