import type { Lottery } from '../../src/api/lottery'
import { articleOrigin, lotteryPart, lotteryState } from '../../src/utils/codes'
import { conditionRefusal, findGiveaway, giveawaysNow, memberOf, membersOf } from '../account/giveaways'
import { ok, page, refuse, Refusal, route, signedIn, text, whole, type Call, type Town } from '../core'
import { dateTime, readDateTime } from '../core/time'
import { announcementOf } from '../posts/rules'
import { lotteries, lotteryMembers, type LotteryRow } from '../world/lotteries'
import { people, type Person } from '../world/people'
import { blockBetween } from '../world/relations'

function record(town: Town, row: LotteryRow, reader: Person): Lottery {
  const creator = town.db(people).find(row.userId)
  return {
    ...row,
    endTime: dateTime(row.endTime),
    memberStatus:
      row.userId === reader.id ? undefined : (memberOf(town.db, row.id, reader.id)?.status ?? lotteryPart.stranger),
    joinNumbers: membersOf(town.db, row.id).length,
    userName: creator?.name ?? '',
    userProfile: creator?.profilePictureUrl ?? '',
    haveArticle: Boolean(announcementOf(town, row.id)),
  }
}

/** Which giveaways a person sees: their own, those they joined, those they won. */
const lists: ((town: Town, row: LotteryRow, userId: number) => boolean)[] = [
  (_, row, userId) => row.userId === userId,
  ({ db }, row, userId) => Boolean(memberOf(db, row.id, userId)),
  ({ db }, row, userId) => memberOf(db, row.id, userId)?.status === lotteryPart.won,
]

route('lottery/list', signedIn, (call) => {
  const { user, body } = call
  const isListed = lists[whole(body.selectType ?? 0, { name: '类型', most: 2 })]!
  const status = body.status === undefined || body.status === '' ? undefined : Number(body.status)
  const rows = giveawaysNow(call)
    .filter((row) => isListed(call, row, user.id) && (status === undefined || row.status === status))
    .reverse()
  return ok<Lottery[]>(page(rows, body).map((row) => record(call, row, user)))
})

route('lottery/getById/:id', signedIn, (call) =>
  ok<Lottery>(record(call, findGiveaway(call, call.params.id), call.user)),
)

const hour = 3600_000
const longestWait = 30 * 24 * hour

function drawTime(value: unknown, now: number) {
  const moment = readDateTime(value)
  if (!moment || moment % hour || moment <= now || moment > now + longestWait) {
    throw new Refusal('开奖时间需在未来30天内')
  }
  return moment
}

route('lottery/create', signedIn, ({ user, body, db, clock }) => {
  const conditions = Array.isArray(body.conditionList) ? body.conditionList : []
  db(lotteries).add({
    userId: user.id,
    name: text(body.name, { name: '奖品名称' }),
    quantity: whole(body.quantity, { name: '奖品数量', least: 1, most: 99999 }),
    type: whole(body.type, { name: '属性', most: 1 }),
    conditionList: [...new Set(conditions.map((code) => whole(code, { name: '参与条件', most: 2 })))],
    endTime: drawTime(body.endTime, clock.now()),
    status: lotteryState.open,
  })
  return ok(null, '发起成功')
})

route('lottery/join/:id', signedIn, (call) => {
  const { db, user, params } = call
  const giveaway = findGiveaway(call, params.id)
  if (giveaway.userId === user.id) return refuse('不能参与自己发起的抽奖')
  if (giveaway.status !== lotteryState.open) return refuse('抽奖已结束')
  if (memberOf(db, giveaway.id, user.id)) return ok()
  const refusal = blockBetween(db, user.id, giveaway.userId) ?? conditionRefusal(call, giveaway, user)
  if (refusal) return refuse(refusal)
  db(lotteryMembers).add({ lotteryId: giveaway.id, userId: user.id, status: lotteryPart.joined })
  return ok()
})

function findOwn(call: Call<'lottery/cancel/:id', typeof signedIn>) {
  const giveaway = findGiveaway(call, call.params.id)
  if (giveaway.userId !== call.user.id) throw new Refusal('只能操作自己发起的抽送')
  if (membersOf(call.db, giveaway.id).length) throw new Refusal('有参与用户无法删除')
  return giveaway
}

route('lottery/cancel/:id', signedIn, (call) => {
  const giveaway = findOwn(call)
  if (giveaway.status === lotteryState.drawn) return refuse('抽奖已结束')
  giveaway.status = lotteryState.cancelled
  return ok()
})

route('lottery/delete/:id', signedIn, (call) => {
  const giveaway = findOwn(call)
  if (giveaway.status !== lotteryState.cancelled) return refuse('请先取消抽送')
  // The post that announced it goes on as an ordinary one.
  const post = announcementOf(call, giveaway.id)
  if (post) Object.assign(post, { originType: articleOrigin.feed, originId: null })
  call.db(lotteries).remove(giveaway.id)
  return ok()
})
