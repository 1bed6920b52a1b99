import type { Id } from '@/utils/sameId'
import { post } from './client'
import type { PageQuery } from './paging'
import type { Region } from './region'

/** Some provinces, and what it costs to send there; or those to which nothing is sent. */
export interface PostageEntry {
  /** A value of `postageEntry`. */
  type: number
  areaList: Region[]
  /** Yuan: of the parcel, or of each piece. */
  postage?: number | string | null
}

/** What somebody charges for sending things. Where no entry names a province, it costs nothing. */
export interface PostageTemplate {
  id: Id
  name: string
  /** A value of `postageRule`; as a number or a text. */
  rule: number | string
  postageTemplateListDto: PostageEntry[]
}

/** It is written whole: its entries take the place of the old ones. */
interface PostageTemplateForm {
  id?: Id
  name: string
  rule: string
  postageTemplateListParams: PostageEntry[]
}

export const addPostageTemplate = (template: PostageTemplateForm) => post('postageTemplate/add', template)
export const selectPostageTemplate = (query: PageQuery) => post<PostageTemplate[]>('postageTemplate/select', query)
export const getOnePostageTemplate = (id: Id) => post<PostageTemplate>('postageTemplate/getOne', undefined, [id])
export const updatePostageTemplate = (template: PostageTemplateForm) => post('postageTemplate/update', template)
export const deletePostageTemplate = (id: Id) => post('postageTemplate/delete', undefined, [id])
