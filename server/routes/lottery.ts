import type { Lottery } from '../../src/api/lottery'
import { ok, page, refuse, route, signedIn, whole, type Db } from '../core'
import { dateTime } from '../core/time'
import { announcementOf } from '../posts/rules'
import { sizeOf } from '../world/crowds'
import { lotteries, type LotteryRow } from '../world/lotteries'
import { people } from '../world/people'

const record = (town: Parameters<typeof announcementOf>[0], row: LotteryRow): Lottery => ({
  id: row.id,
  name: row.name,
  quantity: row.quantity,
  conditionList: row.conditionList,
  endTime: dateTime(row.endTime),
  joinNumbers: sizeOf(row.joined),
  haveArticle: Boolean(announcementOf(town, row.id)),
})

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
  return ok(
    page(rows, body).map((row) => record(town, row)),
    undefined,
    rows.length,
  )
})

route('lottery/getById/:id', signedIn, ({ params, ...town }) => {
  const row = town.db(lotteries).find(params.id)
  return row ? ok({ ...record(town, row), ...ownerOf(town.db, row), status: row.status }) : refuse('抽送不存在')
})

function ownerOf(db: Db, { userId, picture }: LotteryRow) {
  const owner = db(people).find(userId)
  return { userId, userName: owner?.name, profilePictureUrl: owner?.profilePictureUrl, picture }
}
