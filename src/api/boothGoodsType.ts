import type { Id } from '@/utils/sameId'
import { post } from './client'
import type { GoodsCategory } from './goods'
import type { PageQuery } from './paging'

interface BoothGoodsType extends GoodsCategory {
  boothId: Id
}

export const selectBoothGoodsType = (query: PageQuery & { boothId: Id }) =>
  post<BoothGoodsType[]>('boothGoodsType/select', query)
export const addBoothGoodsType = (category: { boothId: Id; name: string }) => post('boothGoodsType/add', category)
export const updateBoothGoodsType = (category: BoothGoodsType) => post('boothGoodsType/update', category)
/** Its goods go to the default category. */
export const deleteBoothGoodsType = (id: Id) => post('boothGoodsType/delete', undefined, [id])
/** Moves it to its new `index`. */
export const updateIndexBoothGoodsType = (category: BoothGoodsType) => post('boothGoodsType/updateIndex', category)
