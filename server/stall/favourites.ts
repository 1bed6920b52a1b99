import { table, type Db } from '../core'
import type { Person } from '../world/people'

/** A stall that somebody keeps to find it again. */
export interface StallFavouriteRow {
  id: number
  stallId: number
  userId: number
}

export const stallFavourites = table<StallFavouriteRow>('stallFavourites')

export const favouriteOf = (db: Db, stallId: number, user: Person | undefined) =>
  db(stallFavourites).filter((row) => row.stallId === stallId && row.userId === user?.id)[0]
