import type { Wallet } from '../../src/api/wallet'
import { ok, route, signedIn } from '../core'
import { wallets } from '../world/wallets'

route('wallet/getByUserId', signedIn, ({ user, db }) =>
  ok<Wallet>(
    db(wallets).find(user.id) ??
      db(wallets).add({ id: user.id, balance: 0, points: 0, hasWxUnionId: false, hasWxOpenId: false }),
  ),
)
