/*
 * Answers questions about societies and lets signed-in users found, change and hand them over.
 * Records go out through societyRecord, which also gets the person asking, who may be missing on
 * the routes open to anyone. The work of founding, changing and handing over is done by the
 * placeForm functions, so the routes here add only what concerns the person's own membership and
 * the words of success.
 */
import type { Corporation } from '../../src/api/corporation'
import { anyone, ok, page, refuse, route, signedIn, type Id } from '../core'
import { listedPlaces } from '../society/listPlaces'
import { changePlace, foundPlace, handOver } from '../society/placeForm'
import { findPlace, society } from '../society/placeKinds'
import { closeRequests } from '../society/requests'
import { membershipOf, societies, societyFollows } from '../society/societies'
import { societyRecord } from '../society/societyRecord'

route(
  'corporation/myCorporation',
  signedIn,
  (call) => {
    // Someone who is in no society gets a successful answer with null, not a refusal.
    const member = membershipOf(call.db, call.user)
    return ok<Corporation | null>(
      member ? societyRecord(call, findPlace(call, society, member.placeId), call.user) : null,
    )
  },
  { method: 'GET' },
)

route(
  'corporation/getOne/:id',
  anyone,
  (call) => ok<Corporation>(societyRecord(call, findPlace(call, society, call.params.id), call.user)),
  { method: 'GET' },
)

route('corporation/select', anyone, (call) =>
  ok<Corporation[]>(listedPlaces(call, society).map((row) => societyRecord(call, row, call.user))),
)

route('corporation/selectMyAttention', anyone, (call) => {
  const { db, user, body } = call
  // A guest has no id, so no follow matches and the list is empty.
  const followed = db(societyFollows).filter(({ userId }) => userId === user?.id)
  // A follow whose society is not found drops out, since flatMap flattens the empty array away.
  const rows = followed.flatMap(({ societyId }) => db(societies).find(societyId) ?? [])
  return ok<Corporation[]>(page(rows.reverse(), body).map((row) => societyRecord(call, row, user)))
})

route('corporation/create', signedIn, (call) => {
  // A person belongs to one society at a time, so this has to be asked before foundPlace makes
  // another.
  if (membershipOf(call.db, call.user)) return refuse('请先退出已加入的社团')
  const { id } = foundPlace(call, society)
  // Runs after the founding: if foundPlace throws, the person's open requests stay as they were.
  closeRequests(call, call.user.id)
  return ok<{ id: Id }>({ id }, '创建成功')
})

route('corporation/update', signedIn, (call) => {
  changePlace(call, society)
  return ok(null, '更新成功')
})

route('corporation/changeCorporation', signedIn, (call) => {
  handOver(call, society)
  return ok(null, '转让成功')
})
