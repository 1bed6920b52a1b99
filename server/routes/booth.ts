import type { BoothRow } from '../../src/api/booth'
import { stallState } from '../../src/utils/codes'
import { anyone, ok, page, route, text, type Db } from '../core'
import { sizeOf } from '../world/crowds'
import { people, type Person } from '../world/people'
import { settleStall } from '../stall/settleStall'
import { stalls, type StallRow } from '../stall/stalls'
import { tagsOf } from '../world/tags'

const newestFirst = 2

route('booth/select', anyone, ({ user, body, db, clock }) => {
  const title = text(body.title, { name: '关键词', least: 0, most: 100 }).toLowerCase()
  const asked = Array.isArray(body.statusList) ? body.statusList : [body.status ?? []].flat()
  const statuses = asked.map(Number)
  // Drafts are their owners' business.
  const rows = db(stalls)
    .all()
    .map((stall) => settleStall(stall, clock.now()))
    .filter(
      (stall) =>
        stall.status !== stallState.draft &&
        (!statuses.length || statuses.includes(stall.status)) &&
        stall.title.toLowerCase().includes(title),
    )
  rows.sort((a, b) => (Number(body.orderBy) === newestFirst ? b.time - a.time : sizeOf(b.likes) - sizeOf(a.likes)))
  return ok<BoothRow[]>(page(rows, body).map((stall) => record(db, stall, user)))
})

function record(db: Db, stall: StallRow, reader: Person | undefined): BoothRow {
  const owner = db(people).find(stall.ownerId)
  return {
    id: stall.id,
    title: stall.title,
    type: stall.type,
    content: stall.notice.split('\n')[0] ?? '',
    backgroundFile: stall.files[0] ?? '',
    tagDto: tagsOf(db, stall.tagIds),
    status: stall.status,
    openType: stall.openType,
    openTime: stall.openTime,
    ownerProfile: owner?.profilePictureUrl ?? '',
    ownerName: owner?.name ?? '',
    likeNum: sizeOf(stall.likes),
    isLiked: stall.likes.known.has(reader?.id ?? 0),
  }
}
