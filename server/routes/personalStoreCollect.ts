import type { PersonalStoreCollect } from '../../src/api/personalStoreCollect'
import { ok, page, route, signedIn } from '../core'
import { findStore } from '../store/staff'
import { savedBy, savedStores } from '../store/savedStores'
import { storeRow } from '../store/storeRecord'

route('personalStoreCollect/select', signedIn, ({ db, user, body }) => {
  const rows = db(savedStores).filter(({ userId }) => userId === user.id)
  return ok<PersonalStoreCollect[]>(
    page(rows.reverse(), body).map(({ id, storeId }) => {
      const { name, shopPic, ownerName, ownerProfile } = storeRow(db, findStore(db, storeId))
      return { id, storeId, name, shopPic, ownerName, ownerProfile }
    }),
  )
})

route('personalStoreCollect/insert', signedIn, ({ db, user, body }) => {
  const { id: storeId } = findStore(db, body.storeId)
  if (!savedBy(db, user, storeId)) db(savedStores).add({ storeId, userId: user.id })
  return ok(null, '收藏成功')
})

/** Takes the store's id: that of a row would remove another store. */
route(
  'personalStoreCollect/delete/:id',
  signedIn,
  ({ db, user, params }) => {
    const saved = savedBy(db, user, params.id)
    if (saved) db(savedStores).remove(saved.id)
    return ok(null, '取消收藏成功')
  },
  { method: 'DELETE' },
)
