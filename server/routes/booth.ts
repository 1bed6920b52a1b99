import type { BoothRow } from '../../src/api/booth'
import { anyone, ok, page, route, text, type Db } from '../core'
import { sizeOf } from '../world/crowds'
import { people, type Person } from '../world/people'
import { stalls, type StallRow } from '../stall/stalls'

const newestFirst = 2

route('booth/select', anyone, ({ user, body, db }) => {
  const title = text(body.title, { name: '关键词', least: 0, most: 100 }).toLowerCase()
  const asked = Array.isArray(body.statusList) ? body.statusList : [body.status ?? []].flat()
  const statuses = asked.map(Number)
  // Drafts are their owners' business.
  const rows = db(stalls).filter(
    (stall) =>
      stall.status !== 0 &&
      (!statuses.length || statuses.includes(stall.status)) &&
      stall.title.toLowerCase().includes(title),
  )
  rows.sort((a, b) => (Number(body.orderBy) === newestFirst ? b.time - a.time : sizeOf(b.likes) - sizeOf(a.likes)))
  return ok(
    page(rows, body).map((stall) => record(db, stall, user)),
    undefined,
    rows.length,
  )
})

function record(db: Db, stall: StallRow, reader: Person | undefined): BoothRow {
  const owner = db(people).find(stall.userId)
  return {
    id: stall.id,
    title: stall.title,
    content: stall.content,
    backgroundFile: stall.picture,
    status: stall.status,
    ownerProfile: owner?.profilePictureUrl ?? '',
    ownerName: owner?.name ?? '',
    likeNum: sizeOf(stall.likes),
    isLiked: stall.likes.known.has(reader?.id ?? 0),
  }
}
