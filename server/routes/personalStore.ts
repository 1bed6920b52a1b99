import type { PersonalStoreRow } from '../../src/api/personalStore'
import { storeState } from '../../src/utils/codes'
import { anyone, ok, page, route, sameId, type Id } from '../core'
import { stores } from '../personalStore/stores'
import { praiseFor } from '../posts/praise'
import { people } from '../world/people'
import { tagsOf } from '../world/tags'

const newest = 2
const popular = 1

route('personalStore/selectBusinessList', anyone, ({ body, db }) => {
  const open = db(stores).filter(({ status, systemDisable }) => status === storeState.open && !systemDisable)
  const rows = open.filter((store) => !body.typeId || sameId(store.typeId, body.typeId as Id))
  if (Number(body.orderBy) === popular) {
    rows.sort((a, b) => praiseFor(db, b.ownerId) - praiseFor(db, a.ownerId))
  }
  if (Number(body.orderBy) === newest) rows.reverse()
  return ok<PersonalStoreRow[]>(
    page(rows, body).map((store) => {
      const owner = db(people).find(store.ownerId)
      return {
        id: store.id,
        name: store.name,
        shopPic: store.files[0] ?? '',
        tagDtos: tagsOf(db, store.tagIds),
        ownerProfile: owner?.profilePictureUrl ?? '',
        ownerName: owner?.name ?? '',
      }
    }),
  )
})
