import type { UserOperate } from '../../src/api/userOperate'
import { notifyUser } from '../chat/systemMessages'
import { ok, page, refuse, route, sameId, signedIn, type Db } from '../core'
import { people } from '../world/people'
import { follows, hasBlocked, relate, relations, unrelate, type Relation } from '../world/relations'

route('userOperate/attention/:id', signedIn, ({ user, params, db, clock, push }) => {
  const person = db(people).find(params.id)
  if (!person) return refuse('用户不存在')
  if (person === user) return refuse('不能关注自己')
  if (hasBlocked(db, person.id, user.id)) return refuse('由于对方设置，无法关注')
  if (hasBlocked(db, user.id, person.id)) return refuse('您已拉黑对方，请先移除拉黑')
  if (relate(db, 1, user.id, person.id)) {
    notifyUser({ db, clock, push }, person.id, 'system_message_attention', {
      messageOrigin: 5,
      content: '关注了你',
      fromUserId: user.id,
      fromUserName: user.name,
      fromUserAvatar: user.profilePictureUrl,
    })
  }
  return ok(null, '关注成功')
})

route('userOperate/cancelAttention/:id', signedIn, ({ user, params, db }) => {
  unrelate(db, 1, user.id, params.id)
  return ok(null, '取消关注成功')
})

/** Nobody follows the other any more. */
route('userOperate/blacklist', signedIn, ({ user, body, db }) => {
  const person = db(people).find(body.userId)
  if (!person) return refuse('用户不存在')
  if (person === user) return refuse('不能拉黑自己')
  relate(db, 0, user.id, person.id)
  unrelate(db, 1, user.id, person.id)
  unrelate(db, 1, person.id, user.id)
  return ok()
})

route('userOperate/cancelBlacklist/:id', signedIn, ({ user, params, db }) => {
  unrelate(db, 0, user.id, params.id)
  return ok()
})

/** Whom the caller follows or has blocked, or who follows the caller: nobody reads other people's lists. */
route('userOperate/select', signedIn, ({ user, body, db }) => {
  const side = body.userId === undefined ? 'operateUserId' : 'userId'
  const type = Number(body.type ?? 1)
  if (type === 0 && side === 'userId') return refuse('无权查看')
  const rows = db(relations)
    .filter((row) => row.type === type && sameId(row[side], user.id))
    .reverse()
  return ok<UserOperate[]>(page(rows, body).map((row) => relationRecord(db, row)))
})

function relationRecord(db: Db, row: Relation) {
  const person = db(people).find(row.userId)
  const operator = db(people).find(row.operateUserId)
  return {
    ...row,
    userName: person?.name ?? '',
    userPicUrl: person?.profilePictureUrl ?? '',
    userDescribe: person?.personDescribe ?? '',
    operateUserName: operator?.name ?? '',
    operatePicUrl: operator?.profilePictureUrl ?? '',
    operateDescribe: operator?.personDescribe ?? '',
    backAttention: follows(db, row.userId, row.operateUserId),
  }
}
