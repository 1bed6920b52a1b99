import type { CorporationMemberRow } from '../../src/api/corporationMembers'
import { ok, page, route, signedIn } from '../core'
import { mute, setBlack, society, unmute } from '../society/memberModeration'
import { membersOf, societyNamed } from '../society/societyRecord'
import { people } from '../world/people'

route('corporationMembers/toBanSpeak', signedIn, mute(society, 'corporationId'))
route('corporationMembers/removeBanSpeak', signedIn, unmute(society, 'corporationId'))
route('corporationMembers/toBlackList', signedIn, setBlack(true))
route('corporationMembers/removeBlackList', signedIn, setBlack(false))

route('corporationMembers/select', signedIn, ({ body, db }) => {
  const wanted = String(body.name ?? '').trim()
  const rows = membersOf(db, societyNamed(db, body.corporationId).id)
    .map(({ id, userId, role }) => {
      const { name, profilePictureUrl } = db(people).find(userId)!
      return { id, userId, name, profilePictureUrl, userRole: role }
    })
    .filter(({ name }) => name.includes(wanted))
  return ok<CorporationMemberRow[]>(page(rows, body))
})
