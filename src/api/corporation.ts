import type { Id } from '@/utils/sameId'
import { get, post } from './client'
import type { PageQuery } from './paging'

/** A society. */
export interface Corporation {
  id: Id
  name: string
  /** The signed-in user's role: 0 owner, 1 vice owner, 2 member. */
  userRole?: number
}

export interface CorporationQuery extends Partial<PageQuery> {
  pageSize?: number
  keyword?: string
  tagIds?: Id[]
  checkStatus: 2
}

export const selectCorporation = (query: CorporationQuery) => post<Corporation[]>('corporation/select', query)
export const getOneCorporation = (id: Id) => get<Corporation>('corporation/getOne', undefined, [id])
/** The user's own society; empty when there is none. */
export const getMyCorporation = () => get<Corporation | null>('corporation/myCorporation')
