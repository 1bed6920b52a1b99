import { ok, route, signedIn } from '../core'
import { findGroupBuy } from '../groupBuy/helpers'
import { helpersOf } from '../groupBuy/shares'

/** Each helper has given one position card. */
route('grouponLocant/countNum', signedIn, ({ db, user, body }) => {
  const { id, type } = findGroupBuy(db, body.grouponId)
  return ok<number>(type ? helpersOf(db, id, user.id) : 0)
})
