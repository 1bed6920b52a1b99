import { type GoodsMove } from '@/utils/codes'
import type { Id } from '@/utils/sameId'
import { post } from './client'
import type { PageQuery } from './paging'

export interface BoothGoodsQuery extends PageQuery {
  boothId: Id
  status?: number
  typeId?: Id
  gift?: number | boolean
  systemDisable?: number | boolean
}

export const selectBoothGoodsMaster = (query: BoothGoodsQuery) => post<unknown[]>('boothGoodsMaster/select', query)
export const updateBoothGoodsMaster = (goods: object) => post('boothGoodsMaster/update', goods)
export const moveBoothGoodsMaster = (goods: object, move: GoodsMove) => post('boothGoodsMaster/move', goods, [move])
/** Puts the goods on sale. */
export const addUpBoothGoodsMaster = (id: Id) => post('boothGoodsMaster/addUp', undefined, [id])
