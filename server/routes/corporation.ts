import type { Corporation } from '../../src/api/corporation'
import { ok, route, signedIn } from '../core'
import { belongs } from '../posts/rules'
import { societies, societyMembers } from '../world/societies'

route(
  'corporation/myCorporation',
  signedIn,
  ({ user, db }) => {
    const member = db(societyMembers).filter((row) => row.userId === user.id && belongs(row))[0]
    const society = member && db(societies).find(member.placeId)
    return ok(society ? ({ ...society, userRole: member.role } satisfies Corporation) : null)
  },
  { method: 'GET' },
)
