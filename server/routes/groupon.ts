import type { GrouponRow } from '../../src/api/groupon'
import { anyone, ok, page, route, text } from '../core'
import { dateTime } from '../core/time'
import { groupBuys } from '../groupBuy/groupBuys'
import { people } from '../world/people'

const soonestEnd = 0

route('groupon/select', anyone, ({ body, db, clock }) => {
  const title = text(body.title, { name: '关键词', least: 0, most: 100 }).toLowerCase()
  const now = clock.now()
  // One whose time has run out is closed, whatever was written down.
  const statusOf = ({ status, endTime }: { status: number; endTime: number }) =>
    status === 1 && endTime <= now ? 2 : status
  const rows = db(groupBuys).filter(
    (row) =>
      (body.status === undefined || statusOf(row) === Number(body.status)) && row.title.toLowerCase().includes(title),
  )
  rows.sort((a, b) => (Number(body.sortType) === soonestEnd ? a.endTime - b.endTime : b.progress - a.progress))
  const records = page(rows, body).map((row): GrouponRow => {
    const leader = db(people).find(row.userId)
    return {
      id: row.id,
      title: row.title,
      backgroundPictureUrl: row.picture,
      profilePictureUrl: leader?.profilePictureUrl ?? '',
      ownerName: leader?.name ?? '',
      purchasedQuantity: row.progress,
      endTime: dateTime(row.endTime),
    }
  })
  return ok(records, undefined, rows.length)
})
