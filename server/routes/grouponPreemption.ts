import { GroupAdminPermission, preemptionRole } from '../../src/utils/codes'
import type { GrouponPreemption } from '../../src/api/grouponPreemption'
import type { SignedInCall } from '../commerce/catalogue'
import { appointInChat, dismissInChat } from '../commerce/shopChat'
import { ok, pageOrAll, refuse, Refusal, route, signedIn, whole } from '../core'
import type { GroupBuyRow } from '../groupBuy/groupBuys'
import { groupBuyFor, groupHelpers, newAdmin } from '../groupBuy/staff'
import { people } from '../world/people'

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

/** Members who may order first are as many as their leader likes, and help with nothing. */
function newPriorityMember({ db, body }: SignedInCall, { id, ownerId }: GroupBuyRow) {
  const userId = db(people).find(body.userId)?.id
  const isThere = db(groupHelpers).filter(
    (row) => row.grouponId === id && row.userId === userId && row.role === preemptionRole.priorityMember,
  ).length
  if (!userId) throw new Refusal('用户不存在')
  if (userId === ownerId) throw new Refusal('团长已有权限，无需添加')
  if (isThere) throw new Refusal('请勿重复添加')
  return { userId, auths: [] }
}

route('grouponPreemption/add', signedIn, (call) => {
  const { db, body } = call
  const groupBuy = groupBuyFor(call, body.grouponId, GroupAdminPermission.settings)
  const role = whole(body.role, { name: '角色', most: 1 })
  const isAdmin = role === preemptionRole.admin
  const { userId, auths } = isAdmin ? newAdmin(call, groupBuy) : newPriorityMember(call, groupBuy)
  db(groupHelpers).add({ grouponId: groupBuy.id, userId, role, auths })
  if (isAdmin) appointInChat(call, groupBuy.groupChatId, userId)
  return ok(null, '添加成功')
})

route('grouponPreemption/delete/:id', signedIn, (call) => {
  const row = call.db(groupHelpers).find(call.params.id)
  if (!row) return refuse('该用户已被移除')
  const groupBuy = groupBuyFor(call, row.grouponId, GroupAdminPermission.settings)
  call.db(groupHelpers).remove(row.id)
  if (row.role === preemptionRole.admin) dismissInChat(call, groupBuy.groupChatId, row.userId)
  return ok(null, '移除成功')
})
