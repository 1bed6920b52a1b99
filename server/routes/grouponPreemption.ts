import { GroupAdminPermission, preemptionRole } from '../../src/utils/codes'
import type { GrouponPreemption } from '../../src/api/grouponPreemption'
import { addMember, memberOf } from '../chat/rules'
import { noRight } from '../commerce/catalogue'
import { ok, pageOrAll, refuse, route, signedIn, whole } from '../core'
import { adminsOf, groupBuyFor, groupHelpers, roleIn } from '../groupBuy/helpers'
import { people } from '../world/people'

const mostAdmins = 3
const chatAdmin = 1

route('grouponPreemption/select', signedIn, (call) => {
  const { db, body } = call
  const groupBuy = groupBuyFor(call, body.grouponId, GroupAdminPermission.settings)
  const rows = db(groupHelpers)
    .filter((row) => row.grouponId === groupBuy.id)
    .filter((row) => body.role === undefined || row.role === Number(body.role))
    .map((row): GrouponPreemption => {
      const person = db(people).find(row.userId)
      return {
        ...row,
        auths: row.auths.join(','),
        userName: person?.name ?? '',
        profileUrl: person?.profilePictureUrl ?? '',
      }
    })
  return ok<GrouponPreemption[]>(pageOrAll(rows, body))
})

route('grouponPreemption/add', signedIn, (call) => {
  const { db, body, user } = call
  const groupBuy = groupBuyFor(call, body.grouponId, GroupAdminPermission.settings)
  const person = db(people).find(body.userId)
  const role = whole(body.role, { name: '角色', most: 1 })
  const auths = (Array.isArray(body.auths) ? body.auths : []).map((right) => whole(right, { name: '权限', most: 2 }))

  if (!person) return refuse('用户不存在')
  if (person.id === groupBuy.ownerId) return refuse('团长不需要添加')
  const isThere = db(groupHelpers).filter(
    (row) => row.grouponId === groupBuy.id && row.userId === person.id && row.role === role,
  ).length
  if (isThere) return refuse('请勿重复添加')
  if (role === preemptionRole.admin) {
    if (adminsOf(db, groupBuy.id).length >= mostAdmins) return refuse(`管理员数量不能超过${mostAdmins}个`)
    const own = roleIn(db, groupBuy, user).auths
    // Nobody hands out a right that they lack.
    if (auths.some((right) => !own.some((one) => one === right))) return refuse(noRight)
  }
  db(groupHelpers).add({ grouponId: groupBuy.id, userId: person.id, role, auths })

  if (role === preemptionRole.admin && groupBuy.groupChatId) {
    const member = memberOf(call, groupBuy.groupChatId, person.id)
    if (member) member.memberRole = chatAdmin
    else addMember(call, groupBuy.groupChatId, person.id, chatAdmin)
  }
  return ok(null, '添加成功')
})

route('grouponPreemption/delete/:id', signedIn, (call) => {
  const row = call.db(groupHelpers).find(call.params.id)
  if (!row) return refuse('该用户已被移除')
  const groupBuy = groupBuyFor(call, row.grouponId, GroupAdminPermission.settings)
  call.db(groupHelpers).remove(row.id)
  const member = groupBuy.groupChatId && memberOf(call, groupBuy.groupChatId, row.userId)
  if (member && row.role === preemptionRole.admin) member.memberRole = 2
  return ok(null, '移除成功')
})
