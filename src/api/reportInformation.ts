import type { Id } from '@/utils/sameId'
import { post } from './client'

export interface Report {
  /**
   * 0 a user, 1 a comment, 2 a post, 4 a society or a circle, 5 a group-buy or a store, 6 a stall, 7 a giveaway,
   * 8 a group chat.
   */
  reportType: number
  reportId: Id
  /** 0 advertising ... 7 anything else, as the report page lists them. */
  reportReason: number
  reportContent: string
  /** JSON text of the picture list. */
  fileUrl: string
}

export const insertReportInformation = (report: Report) => post('reportInformation/insert', report)
