import { post } from './client'
import type { PageQuery } from './paging'

/** A carrier of parcels. */
export interface LogisticsCompany {
  companyName: string
  companyCode: string
}

/** `companyName`: a part of the name; empty for all. */
export const selectLogisticsCompany = (query: PageQuery & { companyName: string }) =>
  post<LogisticsCompany[]>('logisticsCompany/select', query)
