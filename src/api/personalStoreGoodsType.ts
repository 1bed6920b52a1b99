import type { Id } from '@/utils/sameId'
import { post } from './client'
import type { GoodsCategory } from './goods'

export interface PersonalStoreGoodsType extends GoodsCategory {
  storeId: Id
}

/** All of them: pages that show a store's categories show each. */
export const selectForStorePersonalStoreGoodsType = (storeId: Id) =>
  post<PersonalStoreGoodsType[]>('personalStoreGoodsType/selectForStore', { storeId })
export const insertPersonalStoreGoodsType = (category: { storeId: Id; name: string }) =>
  post('personalStoreGoodsType/insert', category)
export const updatePersonalStoreGoodsType = (category: PersonalStoreGoodsType) =>
  post('personalStoreGoodsType/update', category)
/** Its goods go to the default category. */
export const deletePersonalStoreGoodsType = (id: Id) => post('personalStoreGoodsType/delete', undefined, [id])
/** Moves it to its new `index`. */
export const updateIndexPersonalStoreGoodsType = (category: PersonalStoreGoodsType) =>
  post('personalStoreGoodsType/updateIndex', category)
