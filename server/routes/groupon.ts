import type { GrouponRow } from '../../src/api/groupon'
import { anyone, ok, page, route, text, type Db } from '../core'
import { dateTime } from '../core/time'
import { groupBuys, type GroupBuyRow } from '../groupBuy/groupBuys'
import { settleGroupBuy } from '../groupBuy/settleGroupBuy'
import { people } from '../world/people'
import { tagsOf } from '../world/tags'

const soonestEnd = 0
const never = Number.MAX_SAFE_INTEGER

route('groupon/select', anyone, ({ body, db, clock }) => {
  const title = text(body.title, { name: '关键词', least: 0, most: 100 }).toLowerCase()
  const now = clock.now()
  const rows = db(groupBuys)
    .filter((row) => row.published && row.title.toLowerCase().includes(title))
    .map((row) => settleGroupBuy(row, now))
    .filter(({ status }) => body.status === undefined || status === Number(body.status))
  rows.sort((a, b) =>
    Number(body.sortType) === soonestEnd ? (a.endTime ?? never) - (b.endTime ?? never) : b.progress - a.progress,
  )
  return ok<GrouponRow[]>(page(rows, body).map((row) => record(db, row)))
})

function record(db: Db, row: GroupBuyRow): GrouponRow {
  const leader = db(people).find(row.ownerId)
  return {
    id: row.id,
    title: row.title,
    backgroundPictureUrl: row.files[0] ?? '',
    tagDtos: tagsOf(db, row.tagIds),
    purchasedQuantity: row.progress,
    endTime: row.endTime ? dateTime(row.endTime) : null,
    status: row.status,
    ownerName: leader?.name ?? '',
    profilePictureUrl: leader?.profilePictureUrl ?? '',
    level: leader?.leaderLevel,
  }
}
