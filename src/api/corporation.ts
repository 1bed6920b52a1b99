import type { Id } from '@/utils/sameId'
import { get, post } from './client'
import type { PageQuery } from './paging'
import type { Place, PlaceForm } from './place'

/** A society. */
export interface Corporation extends Place {
  /** 1 asks applicants the question. */
  joinMethod: number
  joinQuestion: string
  /** A value of `joinState`. */
  joined: number
  attention: number
}

interface CorporationForm extends PlaceForm {
  joinMethod: number
  joinQuestion?: string
}

interface CorporationQuery extends Partial<PageQuery> {
  pageSize?: number
  keyword?: string
  tagIds?: Id[]
  checkStatus: 2
}

export const selectCorporation = (query: CorporationQuery) => post<Corporation[]>('corporation/select', query)
/** The societies that the user follows. */
export const selectMyAttentionCorporation = (query: PageQuery) =>
  post<Corporation[]>('corporation/selectMyAttention', query)
export const getOneCorporation = (id: Id) => get<Corporation | null>('corporation/getOne', undefined, [id])
/** The user's own society; empty when there is none. */
export const getMyCorporation = () => get<Corporation | null>('corporation/myCorporation')
export const createCorporation = (form: CorporationForm) => post<{ id: Id } | null>('corporation/create', form)
export const updateCorporation = (form: CorporationForm) => post('corporation/update', form)
/** Hands a society over to one of its members. */
export const changeCorporation = (handover: { id: Id; createUserId: Id }) =>
  post('corporation/changeCorporation', handover)
