import type { Lottery } from '../../src/api/lottery'
import { lotteryState } from '../../src/utils/codes'
import { ok, page, refuse, route, signedIn, whole, type Town } from '../core'
import { dateTime } from '../core/time'
import { announcementOf } from '../posts/rules'
import { sizeOf } from '../world/crowds'
import { lotteries, type LotteryRow } from '../world/lotteries'
import { people, type Person } from '../world/people'

const [takesPart, lost, won, isStranger] = [0, 1, 2, 3]

function statusFor({ id }: Person, { status, joined, winners }: LotteryRow) {
  if (!joined.known.has(id)) return isStranger
  if (status !== lotteryState.drawn) return takesPart
  return winners.includes(id) ? won : lost
}

function record(town: Town, row: LotteryRow, reader: Person): Lottery {
  const creator = town.db(people).find(row.userId)
  return {
    id: row.id,
    name: row.name,
    quantity: row.quantity,
    conditionList: row.conditionList,
    endTime: dateTime(row.endTime),
    status: row.status,
    memberStatus: statusFor(reader, row),
    joinNumbers: sizeOf(row.joined),
    userId: row.userId,
    userName: creator?.name ?? '',
    userProfile: creator?.profilePictureUrl ?? '',
    haveArticle: Boolean(announcementOf(town, row.id)),
  }
}

/** Which giveaways a person sees: their own, those they joined, those they won. */
const lists: ((row: LotteryRow, userId: number) => boolean)[] = [
  (row, userId) => row.userId === userId,
  (row, userId) => row.joined.known.has(userId),
  (row, userId) => row.winners.includes(userId),
]

route('lottery/list', signedIn, ({ user, body, ...town }) => {
  const isListed = lists[whole(body.selectType ?? 0, { name: '类型', most: 2 })]!
  const status = body.status === undefined || body.status === '' ? undefined : Number(body.status)
  const rows = town
    .db(lotteries)
    .filter((row) => isListed(row, user.id) && (status === undefined || row.status === status))
    .reverse()
  return ok<Lottery[]>(page(rows, body).map((row) => record(town, row, user)))
})

route('lottery/getById/:id', signedIn, ({ user, params, ...town }) => {
  const row = town.db(lotteries).find(params.id)
  return row ? ok<Lottery>(record(town, row, user)) : refuse('抽送不存在')
})
