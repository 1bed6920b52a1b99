import {
  deletePersonalStoreGoodsType,
  insertPersonalStoreGoodsType,
  selectForStorePersonalStoreGoodsType,
  updateIndexPersonalStoreGoodsType,
  updatePersonalStoreGoodsType,
} from '@/api/personalStoreGoodsType'
import type { Id } from '@/utils/sameId'

export const categoryCalls = (storeId: Id) => ({
  select: () => selectForStorePersonalStoreGoodsType(storeId),
  add: (name: string) => insertPersonalStoreGoodsType({ storeId, name }),
  update: updatePersonalStoreGoodsType,
  remove: deletePersonalStoreGoodsType,
  move: updateIndexPersonalStoreGoodsType,
})
