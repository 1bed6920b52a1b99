import type { Id } from '@/utils/sameId'
import { post } from './client'
import type { GoodsSpecification, SpecificationBatch } from './goods'
import type { PageQuery } from './paging'

export const selectBoothGoodsSpec = (query: PageQuery & { masterId: Id }) =>
  post<GoodsSpecification[]>('boothGoodsSpec/select', query)
/** Creates a specification without anything in it. */
export const preAddBoothGoodsSpec = (masterId: Id) => post<GoodsSpecification>('boothGoodsSpec/preAdd', { masterId })
export const updateBoothGoodsSpec = (specification: GoodsSpecification) => post('boothGoodsSpec/update', specification)
export const batchUpdateBoothGoodsSpec = (batch: SpecificationBatch) => post('boothGoodsSpec/batchUpdate', batch)
export const copyBoothGoodsSpec = (id: Id) => post('boothGoodsSpec/copy', undefined, [id])
export const deleteBoothGoodsSpec = (id: Id) => post('boothGoodsSpec/delete', undefined, [id])
export const topBoothGoodsSpec = (id: Id) => post('boothGoodsSpec/top', undefined, [id])
export const bottomBoothGoodsSpec = (id: Id) => post('boothGoodsSpec/bottom', undefined, [id])
export const moveUpBoothGoodsSpec = (id: Id) => post('boothGoodsSpec/moveUp', undefined, [id])
export const moveDownBoothGoodsSpec = (id: Id) => post('boothGoodsSpec/moveDown', undefined, [id])
