import { addBoothAdmin, deleteBoothAdmin, selectBoothAdmin } from '@/api/boothAdmin'
import type { AdminTexts } from '@/commerce/settings/adminTexts'
import { GroupAdminPermission } from '@/utils/codes'
import type { Id } from '@/utils/sameId'

export const adminCalls = (boothId: Id) => ({
  select: () => selectBoothAdmin({ boothId, page: 1, size: 10 }),
  add: (userId: Id, auths: number[]) => addBoothAdmin({ boothId, userId, auths }),
  remove: deleteBoothAdmin,
})

export const adminRights = [
  { code: GroupAdminPermission.settings, text: '编辑摊位资料、摊位设置' },
  { code: GroupAdminPermission.goods, text: '编辑商品' },
  { code: GroupAdminPermission.orders, text: '管理订单' },
]

export const adminTexts: AdminTexts = {
  added: '移除',
  removal: { title: '移除管理员', question: '确定要移除管理员吗？' },
  tooMany: '管理员已达上限',
  appointment: '管理员添加后无需保存会立即生效 是否确认设置为管理员',
}
