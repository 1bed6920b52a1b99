import type { GrouponSettings } from '../../src/api/groupon'
import { storageFee } from '../../src/utils/codes'
import type { SampleListing } from '../world/listings'
import type { GroupBuyRow } from './groupBuys'

/** A group-buy as the town's tables write it. What is left out is as most leaders have it. */
export interface SampleGroupBuy
  extends
    SampleListing,
    Partial<Omit<GrouponSettings, 'title' | 'detail'>>,
    Partial<Pick<GroupBuyRow, 'published' | 'status' | 'progress' | 'stockpilePrice'>> {
  title: string
  /** The words of its description. */
  about?: string
  /** When it opens and closes, from now on; without a second one it never closes. */
  hours?: [opens?: number, closes?: number]
  /** The name of its group chat. */
  chat?: string
}

/** Goods wait a week for nothing, then cost 0.10 yuan a piece and day. */
export const weekOfStorage = { stockpileType: storageFee.afterDays, stockpileLimit: 7, stockpilePrice: 10 }
export const deposit = { payType: 1, payPercent: 30 }
export const draft = { published: false, paymentType: undefined }
/** What leaders of boxes start with: a set that comes back leaves a gap in the schedule. */
export const boxed = { type: 1, grouponMemberConfig: 1, preemptionType: 1 }
