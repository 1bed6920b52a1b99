import type { groupOrderState } from '../../src/utils/codes'
import type { ParcelName } from './sampleParcels'

export interface SampleOrder {
  buyer: string
  groupBuy: string
  /** "浪花立牌*2 月光底座". */
  goods: string
  state: keyof typeof groupOrderState
  /** Hours ago. */
  hours: number
  shareId?: number
  remark?: string
  /** "优先 !跑单": the second is none of the buyer's business. */
  marks?: string
  vouchers?: number
  /** Given along. */
  gift?: string
  /** No more will be charged. */
  isClosed?: boolean
  /** Yuan that are due beside the rest. */
  surcharge?: number
  /** Yuan that went back and didn't arrive. */
  lostRefund?: number
  isHandedOver?: boolean
  /** Days in its leader's stock. */
  stocked?: number
  parcel?: ParcelName
}
