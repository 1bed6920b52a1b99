import { ok, route, signedInAnyAccount } from '../core'

route('user/getUserInfo', signedInAnyAccount, ({ user }) => ok(user))
