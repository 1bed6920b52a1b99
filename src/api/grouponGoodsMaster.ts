import { type GoodsMove } from '@/utils/codes'
import type { Id } from '@/utils/sameId'
import { post } from './client'
import type { Goods, GoodsBatch, GoodsFigures, TieredPrice } from './goods'
import type { PageQuery } from './paging'
import { path } from './queryString'
import { uploadFile } from './upload'

export interface GrouponGoods extends Goods {
  grouponId: Id
  /** Grams. */
  weight?: number | string | null
  minWeight?: number | string
  maxWeight?: number | string
  /** How far it has come: a value of the code table `GroupCommodityGoodsStatus`. */
  goodsStatus?: number
  /** 1 must be bought along with whatever else is ordered. */
  required?: number
  freeShip?: number
  /** Bound to this one, they sell only together. */
  bundlingGoods?: GrouponGoods[] | null
  isBundlingMaster?: boolean
  isBundlingBundling?: boolean
  grouponGoodsTieredPriceDtos?: TieredPrice[] | null
}

interface GrouponGoodsQuery extends PageQuery {
  grouponId: Id
  typeId?: Id | null
  status?: number
  gift?: 0 | 1
  required?: 0 | 1
  isSpec?: false
  isBundlingMaster?: false
  isBundlingBundling?: false
  systemDisable?: 0
}

/** Bound goods stand within their main goods. */
export const selectGrouponGoodsMaster = (query: GrouponGoodsQuery) =>
  post<GrouponGoods[]>('grouponGoodsMaster/select', query)
/** Bound goods stand in the list like the others. */
export const selectAllGrouponGoodsMaster = (
  query: Pick<GrouponGoodsQuery, 'grouponId' | 'typeId' | 'status' | 'page' | 'size'>,
) => post<GrouponGoods[]>('grouponGoodsMaster/selectAll', query)
export const getOneGrouponGoodsMaster = (id: Id) => post<GrouponGoods>('grouponGoodsMaster/getOne', undefined, [id])
/** Creates a goods without anything in it. */
export const perAddGrouponGoodsMaster = (goods: { grouponId: Id; typeId: Id }) =>
  post<GrouponGoods>('grouponGoodsMaster/perAdd', goods)
export const updateGrouponGoodsMaster = (goods: GrouponGoods) => post('grouponGoodsMaster/update', goods)
export const batchUpdateGrouponGoodsMaster = (batch: GoodsBatch & { grouponId: Id }) =>
  post('grouponGoodsMaster/batchUpdate', batch)
export const batchUpdateGoodsStatusGrouponGoodsMaster = (batch: { ids: Id[]; goodsStatus: number; grouponId: Id }) =>
  post('grouponGoodsMaster/batchUpdateGoodsStatus', batch)
export const copyGrouponGoodsMaster = (id: Id) => post<GrouponGoods>('grouponGoodsMaster/copy', undefined, [id])
export const deleteGrouponGoodsMaster = (id: Id) => post('grouponGoodsMaster/delete', undefined, [id])
export const addUpGrouponGoodsMaster = (id: Id) => post('grouponGoodsMaster/addUp', undefined, [id])
/** Takes its bundle off sale with it. */
export const addDownGrouponGoodsMaster = (id: Id) => post('grouponGoodsMaster/addDown', undefined, [id])
/** False when a bundle would go with it. */
export const canAddDownGrouponGoodsMaster = (id: Id) => post<boolean>('grouponGoodsMaster/canAddDown', undefined, [id])
export const moveGrouponGoodsMaster = (goods: GrouponGoods, direction: GoodsMove) =>
  post('grouponGoodsMaster/move', goods, [direction])
export const getStatisticDataGrouponGoodsMaster = (grouponId: Id) =>
  post<GoodsFigures>('grouponGoodsMaster/getStatisticData', undefined, [grouponId])

/** Creates goods from a filled-in template. */
export const importDataGrouponGoodsMaster = (grouponId: Id, filePath: string) =>
  uploadFile({
    url: `/v1/system/grouponGoodsMaster/importData/${path(grouponId)}`,
    filePath,
    timeout: 60000,
  })

/** Where `downloadFile` finds the template. */
export const downloadTemplateGrouponGoodsMaster = '/v1/system/grouponGoodsMaster/downloadTemplate'

/** Where `downloadFile` finds the orders of a group-buy. */
export const exportGrouponGoodsMaster = (grouponId: Id) => `/v1/system/grouponGoodsMaster/export/${path(grouponId)}`
/** More sets of every goods of a box. */
export const batchUpdateStockByTypeIdGrouponGoodsMaster = (change: {
  grouponId: Id
  typeId: Id
  totalOperator: 0
  residue: number
}) => post('grouponGoodsMaster/batchUpdateStockByTypeId', change)
