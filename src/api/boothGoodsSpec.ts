import type { Id } from '@/utils/sameId'
import { post } from './client'
import type { PageQuery } from './paging'

export const selectBoothGoodsSpec = (query: PageQuery & { masterId: Id }) =>
  post<unknown[]>('boothGoodsSpec/select', query)
