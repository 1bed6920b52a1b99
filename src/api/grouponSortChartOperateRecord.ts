import type { Id } from '@/utils/sameId'
import { post } from './client'
import type { PageQuery } from './paging'

/** Something that was done to the schedule of a group-buy. */
export interface SortChartOperateRecord {
  id: Id
  grouponId: Id
  goodsId?: Id
  orderId?: Id
  serialNo?: number
  /** A value of `scheduleDeed`. */
  operateType: number
  operateTime: string
  /** A value of `memberRole`. */
  operateUserRole: number
  operateUserName: string
  /** Whose set it was. */
  userName?: string
  goodsName?: string
  typeName?: string
  transferUserName?: string
  /** Sets that were added. */
  quantity?: number
  /** Rows, from 1. */
  originLocation?: number
  currLocation?: number
}

/** A set that a leader has dragged to another row. */
export interface ScheduleMove {
  id: Id
  orderId: Id
  goodsId: Id
  grouponId: Id
  typeId: Id
  userId: Id
  originLocation: number
  currLocation: number
}

export const selectGrouponSortChartOperateRecord = (query: PageQuery & { grouponId: Id }) =>
  post<SortChartOperateRecord[]>('grouponSortChartOperateRecord/select', query)
export const batchInsertGrouponSortChartOperateRecord = (grouponId: Id, typeId: Id, moves: readonly ScheduleMove[]) =>
  post('grouponSortChartOperateRecord/batchInsert', moves, [grouponId, typeId])
