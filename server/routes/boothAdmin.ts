import type { BoothAdmin } from '../../src/api/boothAdmin'
import { GroupAdminPermission } from '../../src/utils/codes'
import { ok, pageOrAll, refuse, route, signedIn } from '../core'
import { adminsOf, newAdmin, stallAdmins, stallFor } from '../stall/staff'
import { people } from '../world/people'

route('boothAdmin/select', signedIn, (call) => {
  const { db, body } = call
  const stall = stallFor(call, body.boothId, GroupAdminPermission.settings)
  const rows = adminsOf(db, stall.id).map(({ id, userId, auths }): BoothAdmin => {
    const person = db(people).find(userId)
    return {
      id,
      boothId: stall.id,
      userId,
      auths: auths.join(','),
      userName: person?.name ?? '',
      userProfile: person?.profilePictureUrl ?? '',
    }
  })
  return ok<BoothAdmin[]>(pageOrAll(rows, body))
})

route('boothAdmin/add', signedIn, (call) => {
  const stall = stallFor(call, call.body.boothId, GroupAdminPermission.settings)
  call.db(stallAdmins).add({ stallId: stall.id, ...newAdmin(call, stall) })
  return ok(null, '添加成功')
})

route('boothAdmin/delete/:id', signedIn, (call) => {
  const row = call.db(stallAdmins).find(call.params.id)
  if (!row) return refuse('该用户已被移除')
  stallFor(call, row.stallId, GroupAdminPermission.settings)
  call.db(stallAdmins).remove(row.id)
  return ok(null, '移除成功')
})
