import type { Id } from '@/utils/sameId'
import { post } from './client'
import type { PageQuery } from './paging'

interface Direction {
  fromUserId: Id
  receiveUserId: Id
}

/** Rows come under several names; the catch-up reads them all. */
export type ServerMessage = Record<string, unknown>

export const selectChatMessage = (query: PageQuery & Direction) => post<ServerMessage[]>('chatMessage/select', query)
/** Marks everything read that the first user wrote to the second. */
export const updateReadChatMessage = (direction: Direction) => post('chatMessage/updateRead', direction)
