import type { Id } from '@/utils/sameId'
import { post } from './client'

export interface Report {
  /** 1 a comment, 2 a post, 8 a group chat. */
  reportType: number
  reportId: Id
  reportReason: string
  reportContent: string
  /** JSON text of the picture list. */
  fileUrl: string
}

export const insertReportInformation = (report: Report) => post('reportInformation/insert', report)
