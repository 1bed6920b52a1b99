import type { CircleGroup } from '../../src/api/circleGroup'
import { ok, page, route, signedIn } from '../core'
import { belongs } from '../society/members'
import { circleMembers, circles } from '../society/circles'

route('circleGroup/myCircle', signedIn, ({ user, body, db }) => {
  const rows = db(circleMembers)
    .filter((member) => member.userId === user.id && belongs(member))
    .flatMap((member) => {
      const circle = db(circles).find(member.placeId)
      return circle ? { ...circle, userRole: member.role } : []
    })
  return ok<CircleGroup[]>(page(rows, body))
})
