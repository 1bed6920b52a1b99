import type { Id } from '@/utils/sameId'
import { post } from './client'

/** Offers an order, or with `transferType` 2 one goods of it, to somebody else; answers the record's id. */
export const transOrderGrouponSortChart = (transfer: {
  orderId: Id
  chartId: Id | null
  transferType: number
  grouponId?: Id
}) => post<Id>('grouponSortChart/transOrder', transfer)
