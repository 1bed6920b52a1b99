import type { SignIn } from '../../src/api/signInActivity'
import { currentActivity } from '../account/checkInActivity'
import { ok, route, signedIn } from '../core'

route('signIn/getOne', signedIn, ({ db }) => {
  const activity = currentActivity(db)
  return ok<SignIn | null>(activity ? { id: activity.id, content: activity.rules, rewardUrl: activity.rewards } : null)
})
