/*
 * Opens the report page with the code that `reportKind` holds for the kind.
 */
import { openPage } from '@/platform/page'
import { reportKind } from './codes'
import type { Id } from './sameId'

export const openReport = (kind: keyof typeof reportKind, id: Id | undefined) =>
  openPage('/pages/Report/index', { reportType: reportKind[kind], reportId: id })
