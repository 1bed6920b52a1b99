/*
 * Brings the differing answers about blocked users into one shape, with empty texts where a name
 * or picture is absent.
 */
import type { Id } from '@/utils/sameId'

export interface BlockedUser {
  id: Id
  userId: Id
  userPicUrl: string
  userName: string
}

type Row = Record<string, Id | undefined>

/**
 * The order of the fields is their priority. Empty texts and 0 are passed over like absent fields.
 */
const first = (row: Row, ...fields: string[]) => fields.map((field) => row[field]).find(Boolean) ?? ''

/** The server names the blocked user by several fields and wraps the rows in several ways. */
export function blockedUsers(data: unknown): BlockedUser[] {
  const { records, list, rows } = (data ?? {}) as Record<string, unknown>
  // The first array wins, a bare one before a wrapped one; without any the result is empty.
  const found = [data, records, list, rows].find(Array.isArray) as Row[] | undefined
  return (found ?? []).map((row) => {
    const userId = first(row, 'userId', 'operateUserId', 'id', 'blackUserId')
    return {
      id: `${userId || 'unknown'}_${row.id ?? ''}`,
      userId,
      userPicUrl: String(first(row, 'userPicUrl', 'profilePictureUrl', 'avatar')),
      userName: String(first(row, 'userName', 'name', 'nickName')),
    }
  })
}
