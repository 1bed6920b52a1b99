import type { Corporation } from '../../src/api/corporation'
import { memberRole } from '../../src/utils/codes'
import { anyone, ok, refuse, route, signedIn } from '../core'
import { findSociety, membershipOf, membersOf } from '../society/societies'
import { societyRecord } from '../society/societyRecord'

route(
  'corporation/myCorporation',
  signedIn,
  ({ user, db }) => {
    const member = membershipOf(db, user)
    return ok<Corporation | null>(member ? societyRecord(db, findSociety(db, member.placeId), user) : null)
  },
  { method: 'GET' },
)

route(
  'corporation/getOne/:id',
  anyone,
  ({ user, params, db }) => ok<Corporation>(societyRecord(db, findSociety(db, params.id), user)),
  { method: 'GET' },
)

/** The owner steps back into the ranks of the members. */
route('corporation/changeCorporation', signedIn, ({ user, body, db }) => {
  const members = membersOf(db, findSociety(db, body.id).id)
  const owner = members.find((member) => member.userId === user.id && member.role === memberRole.owner)
  if (!owner) return refuse('没有操作权限')
  const successor = members.find((member) => member.userId === Number(body.createUserId) && member !== owner)
  if (!successor) return refuse('只能转让给社团成员')
  owner.role = memberRole.member
  successor.role = memberRole.owner
  return ok()
})
