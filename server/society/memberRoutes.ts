import type { PlaceMember } from '../../src/api/place'
import { memberRole } from '../../src/utils/codes'
import { anyone, ok, page, pageOrAll, route, sameId, signedIn, TokenRefused, lookingFor, type Call } from '../core'
import { articles } from '../posts/articles'
import { people } from '../world/people'
import { blacken, expel, mute, pardon, setRole, unmute } from './memberModeration'
import { belongs, isMuted, type Member } from './members'
import { findPlace, knownIn, type PlaceKind } from './placeKinds'

const newest = 1
const mostActive = 2

/** Declares what is asked and done about the members of societies or circles. */
export function memberRoutes(family: string, kind: PlaceKind) {
  route(`${family}/toBanSpeak`, signedIn, mute(kind))
  route(`${family}/removeBanSpeak`, signedIn, unmute(kind))
  route(`${family}/toBlackList`, signedIn, blacken(kind))
  route(`${family}/removeBlackList`, signedIn, pardon(kind))
  route(`${family}/setAdministrator`, signedIn, setRole(kind, memberRole.helper, '添加成功'))
  route(`${family}/cancelAdministrator`, signedIn, setRole(kind, memberRole.member, '移除成功'))
  route(`${family}/delete`, signedIn, expel(kind), { method: 'DELETE' })

  route(`${family}/select`, anyone, (call) => {
    const { db, body, user } = call
    if ((body.isBlack || body.banSpeak) && !user) throw new TokenRefused()
    const place = findPlace(call, kind, body[kind.idField])
    const isWanted = lookingFor(body.name)
    const posts = db(articles).filter((post) => post.originType === kind.originType && sameId(post.originId, place.id))
    const activity = ({ userId }: Member) => posts.filter((post) => post.userId === userId).length * 20 + 5

    const rows = knownIn(db, kind, place.id)
      .filter((member) => isListed(call, member))
      .filter((member) => body.userRole === undefined || member.role === Number(body.userRole))
      .sort((a, b) => {
        if (Number(body.orderType) === newest) return b.joinTime - a.joinTime || b.id - a.id
        return Number(body.orderType) === mostActive ? activity(b) - activity(a) : a.role - b.role
      })
      .map((member): PlaceMember => {
        const person = db(people).find(member.userId)
        return {
          userId: member.userId,
          name: person?.name ?? '',
          profilePictureUrl: person?.profilePictureUrl ?? '',
          userRole: member.role,
          activePercent: activity(member),
          banSpeak: isMuted(call, member),
          banType: member.muteType,
          isBlack: member.isBlack,
        }
      })
      .filter((row) => isWanted(row.name))
    return ok<PlaceMember[]>((kind.idField === 'circleId' ? pageOrAll : page)(rows, body))
  })
}

/** `false` filters nothing; both flags list who is either. Only there the blacklisted show. */
function isListed(call: Call, member: Member) {
  const { isBlack, banSpeak } = call.body
  if (!isBlack && !banSpeak) return belongs(member)
  return (isBlack && member.isBlack) || (banSpeak && !member.hasLeft && isMuted(call, member))
}
