import type { GrouponGoodsType } from '@/api/grouponGoodsType'
import type { Id } from '@/utils/sameId'
import { selectCategories } from '../categories'

const placeOf = ({ index }: GrouponGoodsType) => Number(index) || 0

/** The boxes of a group-buy in the order that its leader gave them. */
export async function selectBoxes(grouponId: Id) {
  const answer = await selectCategories(grouponId)
  return { ...answer, data: [...(answer.data ?? [])].sort((a, b) => placeOf(a) - placeOf(b)) }
}

export const boxName = ({ name }: Partial<GrouponGoodsType> = {}) => name || '默认盒'
