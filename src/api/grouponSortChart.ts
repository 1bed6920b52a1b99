import type { Id } from '@/utils/sameId'
import { post } from './client'

/** One set of a goods, held by an order. */
export interface GrouponSortChart {
  id: Id
  userId: Id
  userName: string
  userProfile: string
  orderId: Id
  orderGoodsId: Id
  goodsId: Id
  goodsName: string
  /** A value of `groupOrderState`. */
  orderStatus: number
  /** The row that it is sent back to, from 1. */
  index?: number
  /** Where it stood when it was read. A server that sends it refuses to move a set that stands elsewhere by now. */
  rowAsRead?: number
}

/** A set as its holder has it on screen. */
export interface ScheduleCell extends GrouponSortChart {
  key: Id
  productId: Id
  /** Its row, from 1. */
  rank: number
  status: number
  isSelf: boolean
  isEmpty: false
}

interface SortChartGoods {
  id: Id
  name: string
  filePath: string
  /** Yuan. */
  price: number
  /** All sets, and those that nobody has taken. */
  total: number
  residue: number
}

/** A goods of a box with its sets in their order; a free row between them is null. */
export interface SortChartColumn extends SortChartGoods {
  chartDtos: (GrouponSortChart | null)[]
}

/** The same on its way back: each set with its row. */
export interface SortedColumn extends SortChartGoods {
  chartDtos: Omit<GrouponSortChart, 'userName' | 'userProfile'>[]
}

/** From this row on the sets of a box are too many, and can be taken off. */
export interface SortChartSplitRecord {
  grouponId: Id
  typeId: Id
  serialNo: number
}

/** How many sets of each goods a member has, with an entry for each state of their orders. */
export interface SortChartUserRow {
  userId: Id
  userName: string
  userProfile: string
  orderStatus: number
  bodyDataDto: { id: Id; quantity: number; orderStatus: number }[]
}

export const selectGrouponSortChart = (grouponId: Id, typeId: Id) =>
  post<SortChartColumn[]>('grouponSortChart/select', undefined, [grouponId, typeId])
export const selectByUserHeadGrouponSortChart = (grouponId: Id, typeId: Id) =>
  post<SortChartGoods[]>('grouponSortChart/selectByUserHead', undefined, [grouponId, typeId])
export const selectByUserBodyGrouponSortChart = (grouponId: Id, typeId: Id) =>
  post<SortChartUserRow[]>('grouponSortChart/selectByUserBody', undefined, [grouponId, typeId])
export const getSplitRecordGrouponSortChart = (grouponId: Id, typeId: Id) =>
  post<SortChartSplitRecord | null>('grouponSortChart/getSplitRecord', undefined, [grouponId, typeId])
/** Says from which row on the sets are too many. */
export const preSplitGrouponSortChart = (split: SortChartSplitRecord) => post('grouponSortChart/preSplit', split)
/** Cancels the orders of those sets, and gives the money back. */
export const chartSplitGrouponSortChart = (split: SortChartSplitRecord) => post('grouponSortChart/chartSplit', split)
/** Takes a set out of its order. */
export const undoSortGrouponSortChart = (chartId: Id) => post('grouponSortChart/undoSort', undefined, [chartId])
export const reorderGrouponSortChart = (grouponId: Id, columns: readonly SortedColumn[]) =>
  post('grouponSortChart/reorder', columns, [grouponId])
/** One row up, for position cards. */
export const riseIndexGrouponSortChart = (cell: ScheduleCell) => post('grouponSortChart/riseIndex', cell)

/** Offers an order or one goods of it to somebody else; answers the record's id. */
export const transOrderGrouponSortChart = (transfer: {
  orderId: Id
  chartId: Id | null
  /** A value of `transferScope`. */
  transferType: number
  grouponId?: Id
}) => post<Id>('grouponSortChart/transOrder', transfer)
