import type { Id } from '@/utils/sameId'
import { post } from './client'
import type { PageQuery } from './paging'

export interface PersonalStoreAdmin {
  id: Id
  userId: Id
  userName?: string
  userProfile: string
}

/** Here and below `role` 0 means admins, not an owner. */
export const selectListPersonalStoreAdmin = (query: Partial<PageQuery> & { storeId: Id; role?: 0 }) =>
  post<PersonalStoreAdmin[]>('personalStoreAdmin/selectList', query)

interface NewPersonalStoreAdmin {
  storeId: Id
  userId: Id
  role: 0
  goodsManager: 0 | 1
  orderManager: 0 | 1
}

export const insertPersonalStoreAdmin = (admin: NewPersonalStoreAdmin) => post('personalStoreAdmin/insert', admin)
/** Takes the id of the admin record, not the user's. */
export const deletePersonalStoreAdmin = (id: Id) => post('personalStoreAdmin/delete', undefined, [id])
