import type { CorporationMemberRow } from '../../src/api/corporationMembers'
import { articleOrigin } from '../../src/utils/codes'
import { ok, page, route, signedIn } from '../core'
import { mute, setBlack, unmute } from '../society/memberModeration'
import { findSociety, membersOf } from '../society/societies'
import { people } from '../world/people'

route('corporationMembers/toBanSpeak', signedIn, mute(articleOrigin.society))
route('corporationMembers/removeBanSpeak', signedIn, unmute(articleOrigin.society))
route('corporationMembers/toBlackList', signedIn, setBlack(true))
route('corporationMembers/removeBlackList', signedIn, setBlack(false))

route('corporationMembers/select', signedIn, ({ body, db }) => {
  const wanted = String(body.name ?? '').trim()
  const rows = membersOf(db, findSociety(db, body.corporationId).id)
    .map(({ id, userId, role }) => {
      const { name, profilePictureUrl } = db(people).find(userId)!
      return { id, userId, name, profilePictureUrl, userRole: role }
    })
    .filter(({ name }) => name.includes(wanted))
  return ok<CorporationMemberRow[]>(page(rows, body))
})
