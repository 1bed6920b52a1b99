import type { CircleGroup } from '../../src/api/circleGroup'
import { memberRole } from '../../src/utils/codes'
import { keptText } from '../../src/utils/keptText'
import { anyone, ok, page, refuse, route, signedIn, type Id, type Town } from '../core'
import { belongs } from '../society/members'
import { circleMembers, circles } from '../society/circles'
import { listedPlaces } from '../society/listPlaces'
import { joinPlace, leavePlace } from '../society/membership'
import { changePlace, foundPlace, handOver } from '../society/placeForm'
import { circle, findPlace, knownIn, membersIn } from '../society/placeKinds'
import { placeRecord } from '../society/placeRecord'
import type { PlaceRow } from '../society/places'
import type { Person } from '../world/people'

const stranger = -1

function record(town: Town, row: PlaceRow, reader: Person | undefined): CircleGroup {
  const place = placeRecord(town, circle, row, reader)
  return { ...place, userRole: place.userRole ?? stranger, valid: row.valid }
}

route('circleGroup/myCircle', anyone, (call) => {
  const { db, user, body } = call
  const rows = db(circleMembers)
    .filter((member) => member.userId === user?.id && belongs(member))
    .flatMap((member) => db(circles).find(member.placeId) ?? [])
  return ok<CircleGroup[]>(page(rows, body).map((row) => record(call, row, user)))
})

route(
  'circleGroup/getOne/:id',
  anyone,
  (call) => ok<CircleGroup>(record(call, findPlace(call, circle, call.params.id), call.user)),
  { method: 'GET' },
)

route('circleGroup/select', anyone, (call) =>
  ok<CircleGroup[]>(listedPlaces(call, circle).map((row) => record(call, row, call.user))),
)

route('circleGroup/create', signedIn, (call) => {
  const { db, user, body } = call
  const owned = db(circleMembers).filter((row) => row.userId === user.id && row.role === memberRole.owner)
  const name = keptText(String(body.name ?? ''))
  if (owned.some(({ placeId }) => db(circles).find(placeId)?.name === name)) return refuse('您已创建过同名圈子')
  return ok<{ id: Id }>({ id: foundPlace(call, circle).id }, '创建成功')
})

route('circleGroup/update', signedIn, (call) => {
  changePlace(call, circle)
  return ok(null, '更新成功')
})

route('circleGroup/changeCircle', signedIn, (call) => {
  handOver(call, circle)
  return ok(null, '转让成功')
})

/** Joining takes effect at once; twice is one. */
route('circleOperate/applyAdd', signedIn, (call) => {
  const { db, user, body } = call
  const { id: placeId } = findPlace(call, circle, body.circleId)
  const known = knownIn(db, circle, placeId).find((row) => row.userId === user.id)
  if (known?.isBlack) return refuse('您已被该圈子拉黑')
  if (!belongs(known)) joinPlace(call, circle, placeId, user.id)
  return ok(null, '加入成功')
})

route('circleOperate/exit', signedIn, (call) => {
  const { id: placeId } = findPlace(call, circle, call.body.circleId)
  const member = membersIn(call.db, circle, placeId).find(({ userId }) => userId === call.user.id)
  if (member?.role === memberRole.owner) return refuse('请先转让圈子')
  if (member) leavePlace(call, circle, member)
  return ok(null, '已退出圈子')
})
