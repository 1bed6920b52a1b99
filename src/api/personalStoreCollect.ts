import type { Id } from '@/utils/sameId'
import { del, post } from './client'
import type { PageQuery } from './paging'

/** A store that the user keeps to find it again. */
export interface PersonalStoreCollect {
  id: Id
  /** Where it is missing, `id` is the store's. */
  storeId?: Id | null
  name: string
  shopPic: string
  ownerName: string
  ownerProfile: string
}

export const selectPersonalStoreCollect = (query: PageQuery) =>
  post<PersonalStoreCollect[]>('personalStoreCollect/select', query)
export const insertPersonalStoreCollect = (storeId: Id) => post('personalStoreCollect/insert', { storeId })
export const deletePersonalStoreCollect = (storeId: Id) => del('personalStoreCollect/delete', undefined, [storeId])
