import type { Id } from '@/utils/sameId'
import { post } from './client'
import type { PageQuery } from './paging'

export const selectBoothGoodsType = (query: PageQuery & { boothId: Id }) =>
  post<unknown[]>('boothGoodsType/select', query)
