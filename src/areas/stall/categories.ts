import {
  addBoothGoodsType,
  deleteBoothGoodsType,
  selectBoothGoodsType,
  updateBoothGoodsType,
  updateIndexBoothGoodsType,
} from '@/api/boothGoodsType'
import type { Id } from '@/utils/sameId'

/** A stall has few categories: they are read in one go. */
export const selectCategories = (boothId: Id) => selectBoothGoodsType({ boothId, page: 1, size: 100 })

export const categoryCalls = (boothId: Id) => ({
  select: () => selectCategories(boothId),
  add: (name: string) => addBoothGoodsType({ boothId, name }),
  update: updateBoothGoodsType,
  remove: deleteBoothGoodsType,
  move: updateIndexBoothGoodsType,
})
