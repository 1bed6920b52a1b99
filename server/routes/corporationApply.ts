import { articleOrigin, memberRole } from '../../src/utils/codes'
import { ok, refuse, route, signedIn, text } from '../core'
import { notifyAbout } from '../chat/notifyAbout'
import { markPost } from '../posts/markPost'
import { keepsOrder } from '../society/members'
import {
  findSociety,
  membershipOf,
  membersOf,
  ofUser,
  societyApplications,
  societyFollows,
  societyMembers,
} from '../society/societies'

route('corporationApply/articleTop', signedIn, markPost(articleOrigin.society, 'isTop', true))
route('corporationApply/articleRemoveTop', signedIn, markPost(articleOrigin.society, 'isTop', false))
route('corporationApply/articleExcellent', signedIn, markPost(articleOrigin.society, 'isQuantity', true))
route('corporationApply/articleRemoveExcellent', signedIn, markPost(articleOrigin.society, 'isQuantity', false))
route('corporationApply/articleHidden', signedIn, markPost(articleOrigin.society, 'isHidden', true))
route('corporationApply/articleRemoveHidden', signedIn, markPost(articleOrigin.society, 'isHidden', false))

route('corporationApply/applyAdd', signedIn, (call) => {
  const { user, body, db } = call
  const { id: societyId, name } = findSociety(db, body.corporationId)
  if (membershipOf(db, user)) return refuse('请先退出已加入的社团才可以进行申请')
  const isKnown = db(societyMembers).filter((row) => row.placeId === societyId && row.userId === user.id).length
  if (isKnown) return refuse('你已被该社团拉黑')
  const waiting = db(societyApplications)
  if (waiting.filter(ofUser(societyId, user)).length) return refuse('申请已提交，等待审核')
  waiting.add({ societyId, userId: user.id, answer: text(body.answer, { name: '回答', least: 0, most: 500 }) })
  for (const { userId } of membersOf(db, societyId).filter(keepsOrder)) {
    notifyAbout(call, 'society', societyId, { userId, side: 'seller' }, `${user.name}申请加入「${name}」`)
  }
  return ok()
})

route('corporationApply/exit', signedIn, ({ user, body, db }) => {
  const member = membershipOf(db, user)
  if (member?.placeId !== findSociety(db, body.corporationId).id) return refuse('你不是该社团的成员')
  if (member.role === memberRole.owner) return refuse('请先转让社团')
  db(societyMembers).remove(member.id)
  return ok()
})

route('corporationApply/attention', signedIn, ({ user, body, db }) => {
  const { id: societyId } = findSociety(db, body.corporationId)
  const follows = db(societyFollows)
  if (!follows.filter(ofUser(societyId, user)).length) follows.add({ societyId, userId: user.id })
  return ok()
})

route('corporationApply/cancelAttention', signedIn, ({ user, body, db }) => {
  const { id: societyId } = findSociety(db, body.corporationId)
  const follows = db(societyFollows)
  for (const { id } of follows.filter(ofUser(societyId, user))) follows.remove(id)
  return ok()
})
