import type { Id } from '@/utils/sameId'
import { post } from './client'
import type { PageQuery } from './paging'

export const selectBoothAdmin = (query: PageQuery & { boothId: Id }) => post<unknown[]>('boothAdmin/select', query)
/** Takes the id of the admin record, not the user's. */
export const deleteBoothAdmin = (id: Id) => post('boothAdmin/delete', undefined, [id])
