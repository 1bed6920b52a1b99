import { path } from './queryString'
import { request, type ApiResponse } from './request'

const root = '/v1/system/'

/** `post('article/getArticle', record)`; ids that belong to the path stand in `ids`. */
const call =
  (method: string) =>
  <Data = unknown>(action: string, data?: unknown, ids: (string | number)[] = []): Promise<ApiResponse<Data>> =>
    request<Data>({ url: root + action + (ids.length ? `/${path(...ids)}` : ''), method, data })

export const post = call('POST')
export const get = call('GET')
export const del = call('DELETE')
