import type { SignUserRecord } from '../../src/api/signUserRecord'
import { findActivity } from '../account/checkInActivity'
import { monthRecord, signToday } from '../account/checkIns'
import { ok, route, signedIn } from '../core'

route('signUserRecord/getOne/:id', signedIn, (call) => {
  findActivity(call.db, call.params.id)
  return ok<SignUserRecord>(monthRecord(call, call.user))
})

route('signUserRecord/sign', signedIn, (call) => {
  findActivity(call.db, call.body.signId)
  signToday(call, call.user)
  return ok(null, '签到成功')
})
