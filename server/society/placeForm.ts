import { memberRole, placeReview } from '../../src/utils/codes'
import { notifyAbout } from '../chat/notifyAbout'
import { Refusal, text, whole, type Call, type signedIn } from '../core'
import { fileAddresses, idsOf } from '../posts/readArticle'
import { joinPlace } from './membership'
import { findPlace, membersIn, type PlaceKind } from './placeKinds'
import type { PlaceRow } from './places'

type SignedInCall = Call<string, typeof signedIn>

function readForm(call: SignedInCall, { noun }: PlaceKind): Omit<PlaceRow, 'id' | 'checkStatus' | 'valid'> {
  const { body } = call
  const picture = (value: unknown, name: string) => {
    const [address] = fileAddresses(call, value ? [value] : [], 1)
    if (!address) throw new Refusal(`请上传${noun}${name}`)
    return address
  }
  const joinMethod = whole(Number(body.joinMethod ?? 0), { name: '加入方式', most: 1 })
  const tagIds = idsOf(body.tagIds, '类型', 5)
  if (!tagIds.length) throw new Refusal(`请选择至少一个${noun}类型`)
  return {
    name: text(body.name, { name: `${noun}名称`, most: 10 }),
    introduction: text(body.introduce, { name: `${noun}简介`, most: 500 }),
    picture: picture(body.profileImageUrl, '头像'),
    background: picture(body.backgroundImageUrl, '背景图'),
    tagIds,
    joinMethod,
    question: text(body.joinQuestion, { name: '加入问题', least: joinMethod, most: 100 }),
  }
}

/** The founder is its owner; it waits for the platform's review. */
export function foundPlace(call: SignedInCall, kind: PlaceKind) {
  const { db, user, clock } = call
  const form = readForm(call, kind)
  const place = db(kind.places).add({ ...form, checkStatus: placeReview.waiting, valid: 0, submitted: clock.now() })
  joinPlace(call, kind, place.id, user.id, memberRole.owner)
  return place
}

function ownedPlace(call: SignedInCall, kind: PlaceKind, id: unknown) {
  const place = findPlace(call, kind, id)
  const owner = membersIn(call.db, kind, place.id).find(({ role }) => role === memberRole.owner)
  if (owner?.userId !== call.user.id) throw new Refusal('无操作权限')
  return { place, owner }
}

/** The name stays as it was founded. What was refused always goes back to the review. */
export function changePlace(call: SignedInCall, kind: PlaceKind) {
  const { place } = ownedPlace(call, kind, call.body.id)
  const { name: _name, ...form } = readForm(call, kind)
  Object.assign(place, form)
  if (place.checkStatus !== placeReview.refused && !kind.reviewsChanges) return
  Object.assign(place, { checkStatus: placeReview.waiting, submitted: call.clock.now() })
}

/** The owner steps back into the ranks of the members. Nobody could end the mute of the next one. */
export function handOver(call: SignedInCall, kind: PlaceKind) {
  const { place, owner } = ownedPlace(call, kind, call.body.id)
  const successor = membersIn(call.db, kind, place.id).find(
    (member) => member.userId === Number(call.body.createUserId) && member !== owner,
  )
  if (!successor) throw new Refusal(`只能转让给${kind.noun}成员`)
  owner.role = memberRole.member
  Object.assign(successor, { role: memberRole.owner, mutedUntil: 0 })
  const news = `${call.user.name}将${kind.noun}「${place.name}」转让给了你`
  notifyAbout(call, 'society', place.id, { userId: successor.userId, side: 'seller' }, news)
}
