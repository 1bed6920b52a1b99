import {
  addGrouponGoodsType,
  deleteGrouponGoodsType,
  selectGrouponGoodsType,
  updateGrouponGoodsType,
  updateIndexGrouponGoodsType,
} from '@/api/grouponGoodsType'
import type { Id } from '@/utils/sameId'

/** A group-buy has few categories: they are read in one go. */
export const selectCategories = (grouponId: Id) => selectGrouponGoodsType({ grouponId, page: 1, size: 100 })

export const categoryCalls = (grouponId: Id) => ({
  select: () => selectCategories(grouponId),
  add: (name: string) => addGrouponGoodsType({ grouponId, name }),
  update: updateGrouponGoodsType,
  remove: deleteGrouponGoodsType,
  move: updateIndexGrouponGoodsType,
})
