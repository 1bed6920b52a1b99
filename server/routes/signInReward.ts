import type { SignInReward } from '../../src/api/signInReward'
import { findActivity } from '../account/checkInActivity'
import { hasClaimed } from '../account/checkInRewards'
import { ok, route, signedIn } from '../core'

route('signInReward/sign/:id', signedIn, (call) =>
  ok<SignInReward[]>(
    findActivity(call.db, call.params.id).stages.map(({ id, days, name, picture }) => ({
      id,
      rewardCondition: days,
      rewardName: name,
      rewardPicUrl: picture,
      isGet: hasClaimed(call, call.user, id),
    })),
  ),
)
