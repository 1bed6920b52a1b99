import { stallState } from '../../src/utils/codes'
import { table, type Db } from '../core'
import { personNamed, type Person } from '../world/people'
import { stalls } from './stalls'

/** A stall that somebody keeps to find it again. */
interface StallFavouriteRow {
  id: number
  stallId: number
  userId: number
}

/** 林小满 keeps every other one that isn't hers, whatever has become of it. */
export const stallFavourites = table<StallFavouriteRow>('stallFavourites', ({ db }) => {
  const { id: userId } = personNamed(db, '林小满')
  return db(stalls)
    .filter(({ ownerId, status }) => ownerId !== userId && status !== stallState.draft)
    .filter((_, index) => index % 2)
    .map(({ id: stallId }) => ({ stallId, userId }))
})

export const favouriteOf = (db: Db, stallId: number, user: Person | undefined) =>
  db(stallFavourites).filter((row) => row.stallId === stallId && row.userId === user?.id)[0]
