import type { Id } from '@/utils/sameId'
import { post } from './client'
import type { GoodsSpecification, SpecificationBatch } from './goods'
import type { PageQuery } from './paging'

export interface GrouponGoodsSpec extends GoodsSpecification {
  /** Grams. */
  weight?: number | string | null
}

export const selectGrouponGoodsSpec = (query: PageQuery & { masterId: Id }) =>
  post<GrouponGoodsSpec[]>('grouponGoodsSpec/select', query)
/** Creates a specification without anything in it. */
export const preAddGrouponGoodsSpec = (masterId: Id) => post<GrouponGoodsSpec>('grouponGoodsSpec/preAdd', { masterId })
export const updateGrouponGoodsSpec = (specification: GrouponGoodsSpec) =>
  post('grouponGoodsSpec/update', specification)
export const batchUpdateGrouponGoodsSpec = (batch: SpecificationBatch & { grouponId: Id }) =>
  post('grouponGoodsSpec/batchUpdate', batch)
export const copyGrouponGoodsSpec = (id: Id) => post('grouponGoodsSpec/copy', undefined, [id])
export const deleteGrouponGoodsSpec = (id: Id) => post('grouponGoodsSpec/delete', undefined, [id])
export const topGrouponGoodsSpec = (id: Id) => post('grouponGoodsSpec/top', undefined, [id])
export const bottomGrouponGoodsSpec = (id: Id) => post('grouponGoodsSpec/bottom', undefined, [id])
export const moveUpGrouponGoodsSpec = (id: Id) => post('grouponGoodsSpec/moveUp', undefined, [id])
export const moveDownGrouponGoodsSpec = (id: Id) => post('grouponGoodsSpec/moveDown', undefined, [id])
