import type { ReceiveAddress } from '../../src/api/receiveAddress'
import { addAddress, addresses, addressesOf, keepOneDefault, ownAddress, readAddress } from '../account/addresses'
import { ok, page, refuse, route, signedIn } from '../core'

route('receiveAddress/select', signedIn, ({ db, user, body }) =>
  ok<ReceiveAddress[]>(page(addressesOf(db, user), body).map(({ userId: _userId, ...address }) => address)),
)

route('receiveAddress/add', signedIn, ({ db, user, body }) => {
  keepOneDefault(db, addAddress(db, user, readAddress(body)))
  return ok(null, '添加成功')
})

route('receiveAddress/update', signedIn, ({ db, user, body }) => {
  keepOneDefault(db, Object.assign(ownAddress(db, user, body.id), readAddress(body)))
  return ok(null, '更新成功')
})

route('receiveAddress/delete', signedIn, ({ db, user, sent }) => {
  if (!Array.isArray(sent) || !sent.length) return refuse('请选择要删除的地址')
  for (const { id } of sent.map((id) => ownAddress(db, user, id))) db(addresses).remove(id)
  return ok(null, '删除成功')
})
