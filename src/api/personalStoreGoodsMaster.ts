import { type GoodsMove } from '@/utils/codes'
import type { Id } from '@/utils/sameId'
import { post } from './client'
import type { Goods, GoodsBatch, GoodsFigures } from './goods'
import type { PageQuery } from './paging'
import { path } from './queryString'
import { uploadFile } from './upload'

/** A goods of a personal store. */
export interface PersonalStoreGoods extends Goods {
  storeId: Id
  /** Grams, and the range over its specifications. */
  weight?: number | string | null
  minWeight?: number
  maxWeight?: number
  /** 1 must be bought along with whatever else is ordered. */
  required?: number
  /** Sold only together with this one. */
  bundlingGoods?: PersonalStoreGoods[] | null
  isBundlingBundling?: boolean
  /** How far it has come: a value of `GroupCommodityGoodsStatus`. */
  goodsStatus?: number
}

interface PersonalStoreGoodsQuery extends PageQuery {
  storeId: Id
  status: number
  typeId?: Id
}

export const selectPersonalStoreGoodsMaster = (query: PersonalStoreGoodsQuery) =>
  post<PersonalStoreGoods[]>('personalStoreGoodsMaster/select', query)
export const selectAllPersonalStoreGoodsMaster = (query: PersonalStoreGoodsQuery) =>
  post<PersonalStoreGoods[]>('personalStoreGoodsMaster/selectAll', query)
export const selectPersonalStoreGoodsMasterById = (id: Id) =>
  post<PersonalStoreGoods>('personalStoreGoodsMaster/select', undefined, [id])
/** Creates a goods without anything in it. */
export const perAddPersonalStoreGoodsMaster = (goods: { storeId: Id; typeId: Id }) =>
  post<PersonalStoreGoods>('personalStoreGoodsMaster/perAdd', goods)
export const updatePersonalStoreGoodsMaster = (goods: PersonalStoreGoods) =>
  post('personalStoreGoodsMaster/update', goods)
export const batchUpdatePersonalStoreGoodsMaster = (batch: GoodsBatch & { storeId: Id }) =>
  post('personalStoreGoodsMaster/batchUpdate', batch)
export const copyPersonalStoreGoodsMaster = (id: Id) =>
  post<PersonalStoreGoods>('personalStoreGoodsMaster/copy', undefined, [id])
export const deletePersonalStoreGoodsMaster = (id: Id) => post('personalStoreGoodsMaster/delete', undefined, [id])
export const addUpPersonalStoreGoodsMaster = (id: Id) => post('personalStoreGoodsMaster/addUp', undefined, [id])
export const addDownPersonalStoreGoodsMaster = (id: Id) => post('personalStoreGoodsMaster/addDown', undefined, [id])
export const movePersonalStoreGoodsMaster = (goods: PersonalStoreGoods, move: GoodsMove) =>
  post('personalStoreGoodsMaster/move', goods, [move])
export const getStatisticDataPersonalStoreGoodsMaster = (storeId: Id) =>
  post<GoodsFigures>('personalStoreGoodsMaster/getStatisticData', undefined, [storeId])

/** Creates goods from a filled-in template. */
export const importDataPersonalStoreGoodsMaster = (storeId: Id, filePath: string) =>
  uploadFile({ url: `/v1/system/personalStoreGoodsMaster/importData/${path(storeId)}`, filePath, timeout: 60000 })

/** Where `downloadFile` finds the template. */
export const downloadTemplatePersonalStoreGoodsMaster = '/v1/system/personalStoreGoodsMaster/downloadTemplate'
