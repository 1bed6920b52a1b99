import type { Id } from '@/utils/sameId'
import { post } from './client'

/** A reward on its way to whoever claimed it. */
export interface SignGetRewardRecord {
  id: Id
  rewardName: string
  rewardPicUrl: string
  /** A value of the code table `PrizeLogisticsStatus`. */
  status: number
  logisticsNo: string | null
  /** The carrier's name. */
  logisticsCompany: string | null
  /** Newest first. */
  logisticsInfoDto: { time: string; context: string }[] | null
}

export const getRecordSignGetRewardRecord = (record: { signId: Id; rewardId: Id; addressId: Id }) =>
  post('signGetRewardRecord/getRecord', record)
export const listSignGetRewardRecord = () => post<SignGetRewardRecord[]>('signGetRewardRecord/list')
