import type { Id } from '@/utils/sameId'
import { post } from './client'
import type { PageQuery } from './paging'

export interface BoothAdmin {
  id: Id
  boothId: Id
  userId: Id
  userName: string
  userProfile: string
  /** "0,1,2" at most. */
  auths: string
}

export const selectBoothAdmin = (query: PageQuery & { boothId: Id }) => post<BoothAdmin[]>('boothAdmin/select', query)
/** `auths`: values of `GroupAdminPermission`. */
export const addBoothAdmin = (admin: { boothId: Id; userId: Id; auths: number[] }) => post('boothAdmin/add', admin)
/** Takes the id of the admin record, not the user's. */
export const deleteBoothAdmin = (id: Id) => post('boothAdmin/delete', undefined, [id])
