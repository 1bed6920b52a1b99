import type { Id } from '@/utils/sameId'
import { post } from './client'
import type { PageQuery } from './paging'

/** A group-buy in search results. */
export interface GrouponRow {
  id: Id
  title: string
  backgroundPictureUrl: string
  /** The leader's picture and name. */
  profilePictureUrl: string
  ownerName: string
  /** Progress in percent. */
  purchasedQuantity: number
  endTime: string
}

export interface GrouponQuery extends PageQuery {
  title?: string
  sortType?: number
  status?: number
  valid?: number
}

export interface AdditionalCharge {
  /** 3 says that no further final payment will come. */
  addType: number
  grouponId: Id
  amount?: number | string
  remark?: string
  orderIds?: Id[]
  isAll?: number | boolean
}

export const selectGroupon = (query: GrouponQuery) => post<GrouponRow[]>('groupon/select', query)
export const additionallyChargeGroupon = (charge: AdditionalCharge) => post('groupon/additionallyCharge', charge)
