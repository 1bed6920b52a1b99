/*
 * Reads a group's messages by page, optionally with a start and an end time, as untyped rows.
 */
import type { Id } from '@/utils/sameId'
import type { ServerMessage } from './chatMessage'
import { post } from './client'
import type { PageQuery } from './paging'

export const selectChatGroupMessage = (query: PageQuery & { groupId: Id; startTime?: string; endTime?: string }) =>
  post<ServerMessage[]>('chatGroupMessage/select', query)
