import type { PersonalStoreAdmin } from '../../src/api/personalStoreAdmin'
import { appointInChat, dismissInChat } from '../commerce/shopChat'
import { ok, pageOrAll, refuse, route, signedIn } from '../core'
import { adminsOf, helpedStore, newAdmin, rightsFor, storeAdmins, storeFor } from '../store/staff'
import { people } from '../world/people'

route('personalStoreAdmin/selectList', signedIn, (call) => {
  const { db, body } = call
  const rows = adminsOf(db, helpedStore(call, body.storeId).id).map(({ id, userId }): PersonalStoreAdmin => {
    const person = db(people).find(userId)
    return { id, userId, userName: person?.name ?? '', userProfile: person?.profilePictureUrl ?? '' }
  })
  return ok<PersonalStoreAdmin[]>(pageOrAll(rows, body))
})

/** Admins help; who else does is the owner's decision alone. */
route('personalStoreAdmin/insert', signedIn, (call) => {
  const { db, body } = call
  const store = storeFor(call, body.storeId)
  const isGiven = (right: string) => Number(body[right]) === 1
  const rights = rightsFor({ goodsManager: isGiven('goodsManager'), orderManager: isGiven('orderManager') })
  const { userId } = db(storeAdmins).add({ storeId: store.id, ...newAdmin(call, store, rights) })
  appointInChat(call, store.shopChatGroupId, userId)
  return ok(null, '添加成功')
})

route('personalStoreAdmin/delete/:id', signedIn, (call) => {
  const row = call.db(storeAdmins).find(call.params.id)
  if (!row) return refuse('该用户已被移除')
  const store = storeFor(call, row.storeId)
  call.db(storeAdmins).remove(row.id)
  dismissInChat(call, store.shopChatGroupId, row.userId)
  return ok(null, '移除成功')
})
