import { ok, route, signedIn } from '../core'
import { findGroupBuy } from '../groupBuy/staff'
import { cardsOf } from '../groupBuy/schedule/cards'
import { helpersOf } from '../groupBuy/shares'

const unspent = 0

/** Position cards that somebody has got, or with a status those that are left. */
route('grouponLocant/countNum', signedIn, ({ db, user, body }) => {
  const { id, type } = findGroupBuy(db, body.grouponId)
  if (!type) return ok<number>(0)
  return ok<number>(body.status === unspent ? cardsOf(db, id, user.id) : helpersOf(db, id, user.id).length)
})
