import type { Id } from '@/utils/sameId'
import { post } from './client'

export interface Report {
  /** One of `reportKind`. */
  reportType: number
  reportId: Id
  /** 0 advertising ... 7 anything else, as the report page lists them. */
  reportReason: number
  reportContent: string
  /** JSON text of the picture list. */
  fileUrl: string
  clientMsgId?: string
}

export const insertReportInformation = (report: Report) => post('reportInformation/insert', report)
