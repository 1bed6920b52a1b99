import { ok, route, signedIn } from '../core'
import { collectOf, groupCollects } from '../groupBuy/collects'
import { findGroupBuy } from '../groupBuy/staff'

route('grouponCollect/insert', signedIn, ({ db, user, body }) => {
  const { id: grouponId } = findGroupBuy(db, body.grouponId)
  if (!collectOf(db, grouponId, user)) db(groupCollects).add({ grouponId, userId: user.id })
  return ok(null, '收藏成功')
})

route(
  'grouponCollect/delete/:id',
  signedIn,
  ({ db, user, params }) => {
    const collect = collectOf(db, Number(params.id), user)
    if (collect) db(groupCollects).remove(collect.id)
    return ok(null, '取消收藏成功')
  },
  { method: 'DELETE' },
)
