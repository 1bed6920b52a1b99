import { type GoodsMove } from '@/utils/codes'
import type { Id } from '@/utils/sameId'
import { post } from './client'
import type { Goods, GoodsBatch, GoodsFigures } from './goods'
import type { PageQuery } from './paging'
import { path } from './queryString'
import { uploadFile } from './upload'

/** A goods of a stall. */
export interface BoothGoods extends Goods {
  boothId: Id
  /** 1 must be bought along with whatever else is ordered. */
  required?: number
}

interface BoothGoodsQuery extends PageQuery {
  boothId: Id
  status?: number
  typeId?: Id | null
  gift?: number
  systemDisable?: number
}

export const selectBoothGoodsMaster = (query: BoothGoodsQuery) => post<BoothGoods[]>('boothGoodsMaster/select', query)
export const selectAllBoothGoodsMaster = (
  query: Pick<BoothGoodsQuery, 'boothId' | 'typeId' | 'status' | 'page' | 'size'>,
) => post<BoothGoods[]>('boothGoodsMaster/selectAll', query)
export const getOneBoothGoodsMaster = (id: Id) => post<BoothGoods>('boothGoodsMaster/getOne', undefined, [id])
/** Creates a goods without anything in it. */
export const perAddBoothGoodsMaster = (goods: { boothId: Id; typeId: Id }) =>
  post<BoothGoods>('boothGoodsMaster/perAdd', goods)
export const updateBoothGoodsMaster = (goods: BoothGoods) => post('boothGoodsMaster/update', goods)
export const batchUpdateBoothGoodsMaster = (batch: GoodsBatch & { boothId: Id }) =>
  post('boothGoodsMaster/batchUpdate', batch)
export const copyBoothGoodsMaster = (id: Id) => post<BoothGoods>('boothGoodsMaster/copy', undefined, [id])
export const deleteBoothGoodsMaster = (id: Id) => post('boothGoodsMaster/delete', undefined, [id])
export const addUpBoothGoodsMaster = (id: Id) => post('boothGoodsMaster/addUp', undefined, [id])
export const addDownBoothGoodsMaster = (id: Id) => post('boothGoodsMaster/addDown', undefined, [id])
export const moveBoothGoodsMaster = (goods: BoothGoods, move: GoodsMove) => post('boothGoodsMaster/move', goods, [move])

/** Creates goods from a filled-in template. */
export const importDataBoothGoodsMaster = (boothId: Id, filePath: string) =>
  uploadFile({ url: `/v1/system/boothGoodsMaster/importData/${path(boothId)}`, filePath, timeout: 60000 })

/** Where `downloadFile` finds the template. */
export const downloadTemplateBoothGoodsMaster = '/v1/system/boothGoodsMaster/downloadTemplate'

export const getStatisticDataBoothGoodsMaster = (boothId: Id) =>
  post<GoodsFigures>('boothGoodsMaster/getStatisticData', undefined, [boothId])
