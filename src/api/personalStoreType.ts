import type { Id } from '@/utils/sameId'
import { post } from './client'
import type { PageQuery } from './paging'

export interface PersonalStoreType {
  id: Id
  name: string
}

export const selectPersonalStoreType = (query: PageQuery) =>
  post<PersonalStoreType[]>('personalStoreType/select', query)
