import type { Id } from '@/utils/sameId'
import { post } from './client'
import type { PageQuery } from './paging'

export const selectBoothQueue = (query: PageQuery & { boothId?: Id; statusList?: number[] }) =>
  post<unknown[]>('boothQueue/select', query)
export const cancelBoothQueue = (ticketId: Id) => post('boothQueue/cancel', undefined, [ticketId])
