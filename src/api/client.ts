import { path } from './queryString'
import { request, type ApiResponse } from './request'
import { timeLimit as timeout } from './timeLimit'

const root = '/v1/system/'

/**
 * `post('article/getArticle', record)`; ids that belong to the path stand in `ids`. The record is the body; of `get` it
 * becomes the query, without what is null.
 */
const call =
  (method: string, field: 'data' | 'params' = 'data') =>
  <Data = unknown>(action: string, record?: unknown, ids: (string | number)[] = []): Promise<ApiResponse<Data>> =>
    request<Data>({ url: root + action + (ids.length ? `/${path(...ids)}` : ''), method, [field]: record, timeout })

export const post = call('POST')
export const get = call('GET', 'params')
export const del = call('DELETE')
