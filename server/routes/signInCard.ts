import type { SignInCard } from '../../src/api/signInCard'
import { findActivity } from '../account/checkInActivity'
import { hasCardOf } from '../account/checkIns'
import { ok, route, signedIn } from '../core'

route('signInCard/sign/:id', signedIn, (call) =>
  ok<SignInCard[]>(
    findActivity(call.db, call.params.id).tasks.map(({ id, posts }) => ({
      id,
      signCondition: posts,
      isGet: hasCardOf(call, call.user, id),
    })),
  ),
)
