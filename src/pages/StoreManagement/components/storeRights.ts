import type { PersonalStore } from '@/api/personalStore'
import { toast } from '@/platform/messages'
import { storeRole } from '@/utils/codes'
import { roleOf } from '@/utils/roleOf'

const { owner, goodsAdmin, orderAdmin, admin } = storeRole

export const everybody: number[] = Object.values(storeRole)
export const ownerOnly: number[] = [owner]
export const forGoods: number[] = [owner, goodsAdmin, admin]
export const forOrders: number[] = [owner, orderAdmin, admin]

/**
 * A tap on an entry that not everybody may use. They all stand there for everybody, so a refusal says why; while nobody
 * knows yet who the reader is, it says that.
 */
export function withRight(store: PersonalStore | undefined, roles: readonly number[], go: () => unknown) {
  if (!store) return toast('店铺信息加载中，请稍后再试')
  return roles.includes(roleOf(store.role) ?? storeRole.buyer) ? go() : toast('无操作权限')
}
