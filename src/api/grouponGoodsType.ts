import type { Id } from '@/utils/sameId'
import { post } from './client'
import type { GoodsCategory } from './goods'
import type { PageQuery } from './paging'

/** A category of a group-buy's goods; in a price-adjusted one a box. */
export interface GrouponGoodsType extends GoodsCategory {
  grouponId: Id
  /** Yuan: what one goods of the box costs on average. */
  averagePrice?: number | string | null
  /** Yuan: by how much its goods are dearer than that, all together. */
  adjustPrice?: number
}

export const selectGrouponGoodsType = (query: PageQuery & { grouponId: Id; required?: 1 }) =>
  post<GrouponGoodsType[]>('grouponGoodsType/select', query)
export const addGrouponGoodsType = (category: {
  grouponId: Id
  name: string
  isDefault?: number
  index?: number
  averagePrice?: number | string
  adjustPrice?: number
}) => post('grouponGoodsType/add', category)
export const updateGrouponGoodsType = (category: GrouponGoodsType) => post('grouponGoodsType/update', category)
/** Its goods go to the default category, those of a box with it. */
export const deleteGrouponGoodsType = (id: Id) => post('grouponGoodsType/delete', undefined, [id])
/** Moves it to its new `index`. */
export const updateIndexGrouponGoodsType = (category: GrouponGoodsType) =>
  post('grouponGoodsType/updateIndex', category)
