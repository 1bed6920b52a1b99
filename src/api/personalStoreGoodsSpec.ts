import type { Id } from '@/utils/sameId'
import { post } from './client'
import type { GoodsSpecification, SpecificationBatch } from './goods'
import type { PageQuery } from './paging'

export interface PersonalStoreGoodsSpec extends GoodsSpecification {
  /** Grams. */
  weight?: number | string | null
}

export const selectPersonalStoreGoodsSpec = (query: PageQuery & { masterId: Id }) =>
  post<PersonalStoreGoodsSpec[]>('personalStoreGoodsSpec/select', query)
/** Creates a specification without anything in it. */
export const preAddPersonalStoreGoodsSpec = (masterId: Id) =>
  post<PersonalStoreGoodsSpec>('personalStoreGoodsSpec/preAdd', { masterId })
export const updatePersonalStoreGoodsSpec = (specification: PersonalStoreGoodsSpec) =>
  post('personalStoreGoodsSpec/update', specification)
export const batchUpdatePersonalStoreGoodsSpec = (batch: SpecificationBatch & { storeId: Id }) =>
  post('personalStoreGoodsSpec/batchUpdate', batch)
export const copyPersonalStoreGoodsSpec = (id: Id) => post('personalStoreGoodsSpec/copy', undefined, [id])
export const deletePersonalStoreGoodsSpec = (id: Id) => post('personalStoreGoodsSpec/delete', undefined, [id])
export const topPersonalStoreGoodsSpec = (id: Id) => post('personalStoreGoodsSpec/top', undefined, [id])
export const bottomPersonalStoreGoodsSpec = (id: Id) => post('personalStoreGoodsSpec/bottom', undefined, [id])
export const moveUpPersonalStoreGoodsSpec = (id: Id) => post('personalStoreGoodsSpec/moveUp', undefined, [id])
export const moveDownPersonalStoreGoodsSpec = (id: Id) => post('personalStoreGoodsSpec/moveDown', undefined, [id])
