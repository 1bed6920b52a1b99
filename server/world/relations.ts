import { blockedText } from '../../src/utils/blockedText'
import { sameId, table, type Db, type Id } from '../core'
import { townspeople } from './people'

/** One person stands to another: 1 follows, 0 has blocked. */
export interface Relation {
  id: number
  type: 0 | 1
  /** Who is followed or blocked. */
  userId: Id
  /** Who follows or blocks. */
  operateUserId: Id
}

/** 林小满 has friends on both sides and one person she would rather not meet. */
const given: Pick<Relation, 'type' | 'operateUserId' | 'userId'>[] = [
  ...[2, 3, 4, 5, 7, 11].map((userId) => ({ type: 1 as const, operateUserId: 1, userId })),
  ...[2, 4, 5, 6, 8, 9, 15].map((operateUserId) => ({ type: 1 as const, operateUserId, userId: 1 })),
  { type: 0, operateUserId: 1, userId: 23 },
]

export const relations = table<Relation>('relations', ({ db, random }) => {
  const ids = townspeople(db).map(({ id }) => id)
  const others = ids.filter((id) => id !== 1)
  const strangers = others.flatMap((operateUserId) =>
    others
      .filter((userId) => userId !== operateUserId && random() < 0.25)
      .map((userId) => ({ type: 1 as const, operateUserId, userId })),
  )
  return [...given, ...strangers]
})

const between = (db: Db, type: Relation['type'], by: Id | undefined, to: Id | undefined) =>
  db(relations).filter((row) => row.type === type && sameId(row.operateUserId, by) && sameId(row.userId, to))[0]

export const follows = (db: Db, by: Id | undefined, to: Id) => Boolean(between(db, 1, by, to))
export const hasBlocked = (db: Db, by: Id | undefined, to: Id | undefined) => Boolean(between(db, 0, by, to))

/** Why a reader gets nothing of what somebody writes; nothing where neither has blocked the other. */
export function blockBetween(db: Db, reader: Id | undefined, writer: Id | undefined) {
  if (hasBlocked(db, reader, writer)) return blockedText.byReader
  return hasBlocked(db, writer, reader) ? blockedText.byWriter : undefined
}

/** Ids of those whom a person follows. */
export const followedBy = (db: Db, id: Id) =>
  db(relations)
    .filter((row) => row.type === 1 && sameId(row.operateUserId, id))
    .map(({ userId }) => userId)

export const followersOf = (db: Db, id: Id) =>
  db(relations)
    .filter((row) => row.type === 1 && sameId(row.userId, id))
    .map(({ operateUserId }) => operateUserId)

/** Whether the relation is new. */
export function relate(db: Db, type: Relation['type'], by: Id, to: Id) {
  if (between(db, type, by, to)) return false
  db(relations).add({ type, operateUserId: by, userId: to })
  return true
}

export function unrelate(db: Db, type: Relation['type'], by: Id, to: Id) {
  const row = between(db, type, by, to)
  if (row) db(relations).remove(row.id)
}
