import type { SignGetRewardRecord } from '../../src/api/signGetRewardRecord'
import { claimRecords, claimReward } from '../account/checkInRewards'
import { ok, route, signedIn } from '../core'

route('signGetRewardRecord/list', signedIn, (call) => ok<SignGetRewardRecord[]>(claimRecords(call, call.user)))

route('signGetRewardRecord/getRecord', signedIn, (call) => {
  claimReward(call, call.user, call.body)
  return ok(null, '领取成功')
})
