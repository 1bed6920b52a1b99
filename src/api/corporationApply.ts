import type { Id } from '@/utils/sameId'
import { post } from './client'
import type { PageQuery } from './paging'
import type { PlaceLogEntry } from './place'

interface CorporationApplyQuery extends PageQuery {
  corporationId: Id
  actionTypes?: number[]
  /** 0 lists the requests that wait for an answer. */
  processed?: number
}

/** A request to join, a farewell, or a step of the moderators. */
export interface CorporationApply extends PlaceLogEntry {
  id: Id
  corporationId: Id
  /** Tells that there is an answer to show. */
  message?: string
  questionAnswer?: string
  createTime: string
  /** Approved, or lifted. */
  processed?: boolean | number | null
}

interface SocietyPost {
  articleId: Id
  /** The post's society, sent when pinning from the post itself. */
  originId?: Id | null
  /** Sent when a step is undone from the society's log. */
  corporationId?: Id
}

export const articleTopCorporationApply = (article: SocietyPost) => post('corporationApply/articleTop', article)
export const articleRemoveTopCorporationApply = (article: SocietyPost) =>
  post('corporationApply/articleRemoveTop', article)
export const articleExcellentCorporationApply = (article: SocietyPost) =>
  post('corporationApply/articleExcellent', article)
export const articleRemoveExcellentCorporationApply = (article: SocietyPost) =>
  post('corporationApply/articleRemoveExcellent', article)
export const articleHiddenCorporationApply = (article: SocietyPost) => post('corporationApply/articleHidden', article)
export const articleRemoveHiddenCorporationApply = (article: SocietyPost) =>
  post('corporationApply/articleRemoveHidden', article)
export const selectCorporationApply = (query: CorporationApplyQuery) =>
  post<CorporationApply[]>('corporationApply/select', query)
/** Lets an applicant in. */
export const processCorporationApply = (request: { corporationId: Id; id: Id }) =>
  post('corporationApply/process', request)

interface SocietyId {
  corporationId: Id
}

/** `answer` belongs to the society's question; empty when none is asked. */
export const applyAddCorporationApply = (application: SocietyId & { answer: string }) =>
  post('corporationApply/applyAdd', application)
export const exitCorporationApply = (society: SocietyId) => post('corporationApply/exit', society)
export const attentionCorporationApply = (society: SocietyId) => post('corporationApply/attention', society)
export const cancelAttentionCorporationApply = (society: SocietyId) => post('corporationApply/cancelAttention', society)
