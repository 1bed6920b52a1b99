/*
 * Handles how people ask to join a society, leave it and follow it, and the marks on its posts. A
 * request begins as a row that note adds to placeRecords; process finds that row by its id, marks
 * it answered and makes the person a member, while select lists it among the rest of the log. Both
 * process and select go through moderatedSociety, which lets only those who keep order pass.
 */
import type { CorporationApply } from '../../src/api/corporationApply'
import { articleOrigin, ClubActionType, memberRole } from '../../src/utils/codes'
import { notifyAbout } from '../chat/notifyAbout'
import { ok, page, refuse, Refusal, route, sameId, signedIn, text, type Call } from '../core'
import { dateTime } from '../core/time'
import { markPost } from '../posts/markPost'
import { keepsOrder } from '../society/members'
import { findPlace, knownIn, society } from '../society/placeKinds'
import { isLifted, logEntry, openRequests, placeRecords, recordsOf, type PlaceRecord } from '../society/placeLog'
import { joinPlace, leavePlace } from '../society/membership'
import { closeRequests } from '../society/requests'
import { membershipOf, membersOf, ofUser, societyFollows } from '../society/societies'

route('corporationApply/articleTop', signedIn, markPost(articleOrigin.society, 'isTop', true))
route('corporationApply/articleRemoveTop', signedIn, markPost(articleOrigin.society, 'isTop', false))
route('corporationApply/articleExcellent', signedIn, markPost(articleOrigin.society, 'isQuantity', true))
route('corporationApply/articleRemoveExcellent', signedIn, markPost(articleOrigin.society, 'isQuantity', false))
route('corporationApply/articleHidden', signedIn, markPost(articleOrigin.society, 'isHidden', true))
route('corporationApply/articleRemoveHidden', signedIn, markPost(articleOrigin.society, 'isHidden', false))

type SignedInCall = Call<string, typeof signedIn>

const societyOf = (call: SignedInCall) => findPlace(call, society, call.body.corporationId)

/**
 * A request carries the applicant's answer, a farewell none. The time is that of the call's clock,
 * so it agrees with other times taken from it even when a test has moved the clock.
 */
const note = ({ db, clock }: SignedInCall, placeId: number, userId: number, actionType: number, answer?: string) =>
  db(placeRecords).add({ originType: society.originType, placeId, userId, actionType, answer, time: clock.now() })

route('corporationApply/applyAdd', signedIn, (call) => {
  const { user, body, db } = call
  const { id: societyId, name } = societyOf(call)
  if (membershipOf(db, user)) return refuse('请先退出已加入的社团才可以进行申请')
  if (knownIn(db, society, societyId).some((row) => row.userId === user.id && row.isBlack))
    return refuse('您已被该社团拉黑')
  // One open request for each society is the limit; open requests to other societies do not stand
  // in the way.
  if (openRequests(call, user.id).some(({ placeId }) => placeId === societyId)) return refuse('申请已提交，等待审核')
  // The answer is read as an argument, so its check comes before note writes anything. It may be
  // empty but not longer than 500 characters.
  note(call, societyId, user.id, ClubActionType.join, text(body.answer, { name: '回答', least: 0, most: 500 }))
  for (const { userId } of membersOf(db, societyId).filter(keepsOrder)) {
    notifyAbout(call, 'society', societyId, { userId, side: 'seller' }, `${user.name}申请加入「${name}」`)
  }
  return ok()
})

/** The society, for those who keep order there. */
function moderatedSociety(call: SignedInCall) {
  const place = societyOf(call)
  if (!keepsOrder(membersOf(call.db, place.id).find(({ userId }) => userId === call.user.id))) {
    // Thrown, not returned as refuse, because the callers go on to use the result as a place.
    throw new Refusal('无操作权限')
  }
  return place
}

route('corporationApply/process', signedIn, (call) => {
  const { db, body } = call
  const { id: placeId, name } = moderatedSociety(call)
  const request = db(placeRecords).find(body.id)
  // An id alone could name a request to some other society, so the row must belong to the place
  // whose order the caller keeps. An unknown id ends here too, as undefined differs from placeId.
  if (request?.placeId !== placeId || request.actionType !== ClubActionType.join) return refuse('申请不存在')
  const { userId } = request
  const present = membershipOf(db, { id: userId })
  // Kept before the next line overwrites it. The request counts as answered from here on even if
  // the approval is refused below, so one from a person who has joined elsewhere no longer shows
  // up as open.
  const isLate = request.isAnswered
  request.isAnswered = true
  // Approving somebody who is already a member succeeds without a second joining or a second
  // notice.
  if (sameId(present?.placeId, placeId)) return ok(null, '处理成功')
  if (present) return refuse('该用户已加入其他社团')
  // Reached by people in no society, such as one who was let in and has left since: the used
  // request does not let them in again, they need a new one.
  if (isLate) return refuse('申请已处理')
  joinPlace(call, society, placeId, userId)
  // The person now has their one society, so what they asked of others is closed as well.
  closeRequests(call, userId)
  notifyAbout(call, 'society', placeId, { userId, side: 'member' }, `「${name}」通过了你的申请，欢迎加入`)
  return ok(null, '处理成功')
})

/** Requests still open and farewells, or the moderators' log with what has been lifted since. */
route('corporationApply/select', signedIn, (call) => {
  const { id } = moderatedSociety(call)
  // Leaving processed out gives the whole log. Sent as 0, '0' or false, it becomes 0 through
  // Number and asks for what is open; then only answered requests to join drop out, while rows of
  // other kinds stay.
  const asksOpen = call.body.processed !== undefined && !Number(call.body.processed)
  const rows = recordsOf(call, society.originType, id, call.body.actionTypes).filter(
    (row) => !asksOpen || row.actionType !== ClubActionType.join || !row.isAnswered,
  )
  return ok<CorporationApply[]>(page(rows, call.body).map((row) => record(call, row)))
})

/**
 * The fields named here win over those of logEntry, which is spread first. What processed means
 * depends on the row: for a request to join, that it was answered; for the others, that the action
 * has been lifted since.
 */
const record = (call: SignedInCall, row: PlaceRecord): CorporationApply => ({
  ...logEntry(call, row),
  id: row.id,
  corporationId: row.placeId,
  message: row.answer ? '申请加入社团' : '',
  questionAnswer: row.answer ?? '',
  createTime: dateTime(row.time),
  processed: row.actionType === ClubActionType.join ? Boolean(row.isAnswered) : isLifted(call, row),
})

route('corporationApply/exit', signedIn, (call) => {
  const { user, db } = call
  const { id: placeId } = societyOf(call)
  const member = membershipOf(db, user)
  // Covers both people without a society and members of a different one.
  if (member?.placeId !== placeId) return refuse('您不是该社团的成员')
  // An owner who left would leave the society without one, so corporation/changeCorporation has to
  // come first.
  if (member.role === memberRole.owner) return refuse('请先转让社团')
  leavePlace(call, society, member)
  note(call, placeId, user.id, ClubActionType.leave)
  return ok()
})

route('corporationApply/attention', signedIn, (call) => {
  const { id: societyId } = societyOf(call)
  const follows = call.db(societyFollows)
  // Following twice keeps a single row and answers the same.
  if (!follows.filter(ofUser(societyId, call.user)).length) follows.add({ societyId, userId: call.user.id })
  return ok()
})

route('corporationApply/cancelAttention', signedIn, (call) => {
  const { id: societyId } = societyOf(call)
  const follows = call.db(societyFollows)
  // Removes whatever matches, so ending a follow that does not exist succeeds too.
  for (const { id } of follows.filter(ofUser(societyId, call.user))) follows.remove(id)
  return ok()
})
