import type { PersonalStore, PersonalStoreRow } from '../../src/api/personalStore'
import { GroupAdminPermission, memberRole } from '../../src/utils/codes'
import type { Db } from '../core'
import { people, type Person } from '../world/people'
import { follows } from '../world/relations'
import { tagsOf } from '../world/tags'
import { hasRight, roleIn, storeRoleOf } from './staff'
import { savedBy } from './savedStores'
import type { StoreRow } from './stores'

/** A store in a list. */
export function storeRow(db: Db, store: StoreRow): PersonalStoreRow {
  const owner = db(people).find(store.ownerId)
  const picture = owner?.profilePictureUrl ?? ''
  return {
    id: store.id,
    name: store.name,
    shopPic: store.files[0] ?? '',
    status: store.status,
    tagDtos: tagsOf(db, store.tagIds),
    ownerName: owner?.name ?? '',
    ownerProfile: picture,
    profilePictureUrl: picture,
  }
}

/** All of it, as this reader gets it. Whose codes collect the money is the owner's business until somebody orders. */
export function storeRecord(db: Db, store: StoreRow, reader: Person | undefined): PersonalStore {
  const { files, tagIds: _tagIds, payTypeOne, payTypeTwo, ...fields } = store
  const row = storeRow(db, store)
  return {
    ...fields,
    ...row,
    ...(roleIn(db, store, reader).role === memberRole.owner && { payTypeOne, payTypeTwo }),
    fileDto: files.map((filePath) => ({ filePath })),
    tagDto: row.tagDtos,
    backgroundPictureUrl: row.shopPic,
    isAttention: Boolean(reader && follows(db, reader.id, store.ownerId)),
    isCollected: Boolean(savedBy(db, reader, store.id)),
    role: storeRoleOf(db, store, reader),
    auth: hasRight(db, store, reader, GroupAdminPermission.orders) ? String(GroupAdminPermission.orders) : '',
  }
}
