import { ok, route, signedIn } from '../core'
import { findGroupBuy } from '../groupBuy/staff'
import { cardsOf } from '../groupBuy/schedule/cards'
import { helpersOf } from '../groupBuy/shares'

const unspent = 0

/** Position cards that somebody has got, or with a status those that are left. */
route('grouponLocant/countNum', signedIn, ({ db, user, body }) => {
  const { id, type } = findGroupBuy(db, body.grouponId)
  const count = body.status === unspent ? cardsOf : helpersOf
  return ok<number>(type ? count(db, id, user.id) : 0)
})
