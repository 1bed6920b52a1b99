import { storeState } from '../../src/utils/codes'
import { sameId, table, type Db } from '../core'
import { personNamed, type Person } from '../world/people'
import { stores } from './stores'

/** A store that somebody keeps to find it again. */
interface SavedStoreRow {
  id: number
  storeId: number
  userId: number
}

/** 林小满 keeps every store that she doesn't run, but for the one where she buys all the time. */
export const savedStores = table<SavedStoreRow>('savedStores', ({ db }) => {
  const { id: userId } = personNamed(db, '林小满')
  return db(stores)
    .filter(({ ownerId, status, name }) => ownerId !== userId && status === storeState.open && name !== '云朵杂货铺')
    .map(({ id: storeId }) => ({ storeId, userId }))
})

export const savedBy = (db: Db, user: Person | undefined, storeId: unknown) =>
  db(savedStores).filter((row) => sameId(row.storeId, storeId as number) && row.userId === user?.id)[0]
