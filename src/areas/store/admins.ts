import {
  deletePersonalStoreAdmin,
  insertPersonalStoreAdmin,
  selectListPersonalStoreAdmin,
} from '@/api/personalStoreAdmin'
import { storeAdminRight } from '@/utils/codes'
import type { Id } from '@/utils/sameId'

export async function selectAdmins(storeId: Id) {
  const answer = await selectListPersonalStoreAdmin({ storeId, role: 0, page: 1, size: 10 })
  return { ...answer, data: (answer.data ?? []).map((admin) => ({ ...admin, profileUrl: admin.userProfile })) }
}

export const adminCalls = (storeId: Id) => ({
  select: () => selectAdmins(storeId),
  add: (userId: Id, rights: number[]) =>
    insertPersonalStoreAdmin({
      storeId,
      userId,
      role: 0,
      goodsManager: rights.includes(storeAdminRight.goods) ? 1 : 0,
      orderManager: rights.includes(storeAdminRight.orders) ? 1 : 0,
    }),
  remove: deletePersonalStoreAdmin,
})

export const adminRights = [
  { code: storeAdminRight.goods, text: '商品管理' },
  { code: storeAdminRight.orders, text: '订单管理' },
]
