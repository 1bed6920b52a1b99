import type { Corporation } from '../../src/api/corporation'
import { anyone, ok, refuse, route, signedIn } from '../core'
import { corporationFor, membership, membersOf, societyNamed } from '../society/societyRecord'

route(
  'corporation/myCorporation',
  signedIn,
  ({ user, db }) => {
    const member = membership(db, user)
    return ok<Corporation | null>(member ? corporationFor(db, societyNamed(db, member.placeId), user) : null)
  },
  { method: 'GET' },
)

route(
  'corporation/getOne/:id',
  anyone,
  ({ user, params, db }) => ok<Corporation>(corporationFor(db, societyNamed(db, params.id), user)),
  { method: 'GET' },
)

/** The owner steps back into the ranks of the members. */
route('corporation/changeCorporation', signedIn, ({ user, body, db }) => {
  const members = membersOf(db, societyNamed(db, body.id).id)
  const owner = members.find((member) => member.userId === user.id && member.role === 0)
  if (!owner) return refuse('没有操作权限')
  const successor = members.find((member) => member.userId === Number(body.createUserId) && member !== owner)
  if (!successor) return refuse('只能转让给社团成员')
  owner.role = 2
  successor.role = 0
  return ok()
})
