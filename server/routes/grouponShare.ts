import type { GrouponShare } from '../../src/api/grouponShare'
import { anyone, ok, page, route, signedIn, type Id } from '../core'
import { findGroupBuy } from '../groupBuy/staff'
import { groupShares, ranking, shareRecord } from '../groupBuy/shares'

route('grouponShare/select', anyone, ({ db, user, body }) =>
  ok<GrouponShare[]>(page(ranking(db, findGroupBuy(db, body.grouponId).id, user), body)),
)

route('grouponShare/getOne/:id', signedIn, ({ db, user, params }) => {
  const row = ranking(db, findGroupBuy(db, params.id).id, user).find(({ userId }) => userId === user.id)
  return ok<GrouponShare | null>(row ?? shareRecord(db, user.id, user))
})

route('grouponShare/share/:id', signedIn, ({ db, user, params }) =>
  ok<Id>(db(groupShares).add({ grouponId: findGroupBuy(db, params.id).id, userId: user.id }).id),
)
