import type { Id } from '@/utils/sameId'
import { post } from './client'
import type { PageQuery } from './paging'

/** A stall in a feed or in search results. */
export interface BoothRow {
  id: Id
  title: string
  backgroundFile: string
  /** A value of the code table `StallStatus`; 2 is open now. */
  status: number
  ownerProfile: string
  ownerName: string
  likeNum: number
  isLiked: boolean
  content: string
}

export interface BoothQuery extends PageQuery {
  statusList?: number[]
  status?: number
  orderBy?: number
  title?: string
}

/** Answers the new stall's id. */
export const addBooth = (booth: object) => post<Id>('booth/add', booth)
export const updateBooth = (booth: object) => post('booth/update', booth)
export const selectBooth = (query: BoothQuery) => post<BoothRow[]>('booth/select', query)
export const selectMyAttentionBoothBooth = (query: BoothQuery) =>
  post<BoothRow[]>('booth/selectMyAttentionBooth', query)
/** Answers the copy's id. */
export const copyBooth = (id: Id) => post<Id>('booth/copy', undefined, [id])
export const deleteBooth = (id: Id) => post('booth/delete', undefined, [id])
/** `openNow` 1 opens the stall at once. */
export const publishBooth = (id: Id, openNow: 0 | 1) => post('booth/publish', undefined, [id, openNow])
export const getOneBooth = (id: Id) => post('booth/getOne', undefined, [id])
export const getBoothStatisticDataBooth = (id: Id) => post('booth/getBoothStatisticData', undefined, [id])
export const closeBooth = (id: Id) => post('booth/close', undefined, [id])
export const openBooth = (id: Id) => post('booth/open', undefined, [id])
export const scanQrCodeBooth = (payload: object) => post('booth/scanQrCode', payload)
