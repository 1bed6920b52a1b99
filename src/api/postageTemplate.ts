import type { Id } from '@/utils/sameId'
import { post } from './client'
import type { PageQuery } from './paging'

export const addPostageTemplate = (template: object) => post('postageTemplate/add', template)
export const selectPostageTemplate = (query: PageQuery) => post<unknown[]>('postageTemplate/select', query)
export const getOnePostageTemplate = (id: Id) => post('postageTemplate/getOne', undefined, [id])
export const updatePostageTemplate = (template: object) => post('postageTemplate/update', template)
export const deletePostageTemplate = (id: Id) => post('postageTemplate/delete', undefined, [id])
