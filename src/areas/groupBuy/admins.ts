import { addGrouponPreemption, deleteGrouponPreemption, selectGrouponPreemption } from '@/api/grouponPreemption'
import { GroupAdminPermission, preemptionRole } from '@/utils/codes'
import type { Id } from '@/utils/sameId'

export const selectAdmins = (grouponId: Id) =>
  selectGrouponPreemption({ page: 1, size: 10, role: preemptionRole.admin, grouponId })

export const adminCalls = (grouponId: Id) => ({
  select: () => selectAdmins(grouponId),
  add: (userId: Id, auths: number[]) => addGrouponPreemption({ grouponId, userId, role: preemptionRole.admin, auths }),
  remove: deleteGrouponPreemption,
})

export const adminRights = [
  { code: GroupAdminPermission.settings, text: '编辑拼团资料、拼团设置' },
  { code: GroupAdminPermission.goods, text: '编辑商品' },
  { code: GroupAdminPermission.orders, text: '管理订单' },
]
