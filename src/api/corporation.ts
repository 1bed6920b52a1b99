import type { Id } from '@/utils/sameId'
import { get, post } from './client'
import type { PageQuery } from './paging'
import type { Tag } from './tag'

/** A society. */
export interface Corporation {
  id: Id
  name: string
  profileImageUrl: string
  backgroundImageUrl: string
  introduce: string
  tags: Tag[]
  /** 1 asks applicants the question. */
  joinMethod: number
  joinQuestion: string
  members: number
  hotNum: number
  totalNum: number
  /** A value of the code table `ClubApplicationStatus`; 2 is approved. */
  checkStatus: number
  /** The signed-in user's role: 0 owner, 1 vice owner, 2 member; missing for everybody else. */
  userRole?: number
  /** A value of the code table `ClubApplyStatus`. */
  joined: number
  attention: number
}

export interface CorporationQuery extends Partial<PageQuery> {
  pageSize?: number
  keyword?: string
  tagIds?: Id[]
  checkStatus: 2
}

export const selectCorporation = (query: CorporationQuery) => post<Corporation[]>('corporation/select', query)
export const getOneCorporation = (id: Id) => get<Corporation | null>('corporation/getOne', undefined, [id])
/** The user's own society; empty when there is none. */
export const getMyCorporation = () => get<Corporation | null>('corporation/myCorporation')
/** Hands a society over to one of its members. */
export const changeCorporation = (handover: { id: Id; createUserId: Id }) =>
  post('corporation/changeCorporation', handover)
