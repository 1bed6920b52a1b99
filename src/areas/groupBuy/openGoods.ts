import { openPage } from '@/platform/page'
import type { Id } from '@/utils/sameId'

/** Its goods stand in boxes, and on the schedule. */
export const isPriceAdjusted = ({ type }: { type?: number } = {}) => type === 1

/** The page on which the goods of a group-buy are looked after; whoever may not do that sees what buyers see. */
export function openGoods(groupId: Id, groupBuy: { type?: number } | undefined, manages: boolean) {
  if (!manages) return openPage('/pages/GroupOrderdetails/index', { groupId })
  const path = isPriceAdjusted(groupBuy) ? '/pages/gPriceAdjustedGoods/index' : '/pages/GroupCommodity/index'
  return openPage(path, { groupId, edit: 1 })
}
