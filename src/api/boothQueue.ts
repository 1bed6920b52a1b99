import type { Id } from '@/utils/sameId'
import { get, post } from './client'
import type { PageQuery } from './paging'

/** Somebody's place in the line of a stall. */
export interface BoothQueue {
  id: Id
  serialNo: number
  /** A value of `queueState`. */
  status: number
  /** There once its holder has ordered, for them and for who runs the stall. */
  orderId?: Id | null
  /** Since when it is their turn to order. */
  orderTime?: string | null
}

export const selectBoothQueue = (query: PageQuery & { boothId: Id; statusList: number[] }) =>
  post<BoothQueue[]>('boothQueue/select', query)
export const cancelBoothQueue = (ticketId: Id) => post('boothQueue/cancel', undefined, [ticketId])
/** The one after it has the turn. */
export const passQueueBoothQueue = (ticketId: Id) => post('boothQueue/passQueue', undefined, [ticketId])
/** Nothing when the user stands in no line there. */
export const selectMyQueueBoothQueue = (boothId: Id) =>
  get<BoothQueue | null>('boothQueue/selectMyQueue', undefined, [boothId])
