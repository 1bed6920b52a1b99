import type { Id } from '@/utils/sameId'
import { post } from './client'
import type { GoodsCategory } from './goods'
import type { PageQuery } from './paging'

interface PersonalStoreGoodsType extends GoodsCategory {
  storeId: Id
}

/** All of them, unless pages are asked for. Buyers ask with `required` 1. */
export const selectForStorePersonalStoreGoodsType = (storeId: Id, query?: PageQuery & { required?: 1 }) =>
  post<PersonalStoreGoodsType[]>('personalStoreGoodsType/selectForStore', { storeId, ...query })
export const insertPersonalStoreGoodsType = (category: { storeId: Id; name: string }) =>
  post('personalStoreGoodsType/insert', category)
export const updatePersonalStoreGoodsType = (category: PersonalStoreGoodsType) =>
  post('personalStoreGoodsType/update', category)
/** Its goods go to the default category. */
export const deletePersonalStoreGoodsType = (id: Id) => post('personalStoreGoodsType/delete', undefined, [id])
/** Moves it to its new `index`. */
export const updateIndexPersonalStoreGoodsType = (category: PersonalStoreGoodsType) =>
  post('personalStoreGoodsType/updateIndex', category)
