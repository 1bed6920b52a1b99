import type { Groupon } from '@/api/groupon'
import { openPage } from '@/platform/page'
import { GroupAdminPermission, memberRole } from '@/utils/codes'
import type { Id } from '@/utils/sameId'
import { hasAuth } from '@/utils/validate'

/** Its goods stand in boxes, and on the schedule. */
export const isPriceAdjusted = ({ type }: { type?: number } = {}) => type === 1

export const managesGoods = ({ role, auths }: Pick<Groupon, 'role' | 'auths'>) =>
  role === memberRole.owner || hasAuth(auths, GroupAdminPermission.goods)

/** The page on which the goods of a group-buy are looked after; whoever may not do that sees what buyers see. */
export function openGoods(groupId: Id, groupBuy: { type?: number } | undefined, manages: boolean) {
  if (!manages) return openPage('/pages/GroupOrderdetails/index', { groupId })
  const path = isPriceAdjusted(groupBuy) ? '/pages/gPriceAdjustedGoods/index' : '/pages/GroupCommodity/index'
  return openPage(path, { groupId, edit: 1 })
}
