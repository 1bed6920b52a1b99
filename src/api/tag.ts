import type { Id } from '@/utils/sameId'
import { post } from './client'
import type { PageQuery } from './paging'

export interface Tag {
  id: Id
  name: string
  /** The figure beside the tag in the hot ranking; only in list answers. */
  count?: number
}

export const selectTag = (query: PageQuery & { name?: string; isDefault?: 1; level?: 0 }) =>
  post<Tag[]>('tag/select', query)
/** Creates a tag, or answers the one that already has the name. */
export const addTag = (tag: { name: string; status: 1; level: 0 }) => post<Tag>('tag/add', tag)
/** Tags that group-buys carry. */
export const selectForGrouponTag = (query: PageQuery & { belongTo: 1 }) => post<Tag[]>('tag/selectForGroupon', query)
