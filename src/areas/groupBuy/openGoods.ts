import type { Groupon } from '@/api/groupon'
import { openPage } from '@/platform/page'
import { GroupAdminPermission, memberRole } from '@/utils/codes'
import { hasAuth } from '@/utils/validate'

type GoodsPlace = Pick<Groupon, 'id' | 'type' | 'role' | 'auths'>

export const managesGoods = ({ role, auths }: Pick<GoodsPlace, 'role' | 'auths'>) =>
  role === memberRole.owner || hasAuth(auths, GroupAdminPermission.goods)

const priceAdjusted = 1

/** The page on which the goods of a group-buy are looked after; whoever may not do that sees what buyers see. */
export function openGoods({ id: groupId, type, ...caller }: GoodsPlace, manages = managesGoods(caller)) {
  if (!manages) return openPage('/pages/GroupOrderdetails/index', { groupId })
  const isAdjusted = Number(type) === priceAdjusted
  return openPage(isAdjusted ? '/pages/gPriceAdjustedGoods/index' : '/pages/GroupCommodity/index', { groupId, edit: 1 })
}
