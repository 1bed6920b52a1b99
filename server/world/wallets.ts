import type { Wallet } from '../../src/api/wallet'
import { table } from '../core'
import { people } from './people'

/** One a person, under the person's id. */
export const wallets = table<Wallet>('wallets', ({ db, between }) =>
  db(people)
    .all()
    .map(({ id }) => ({
      id,
      balance: between(0, 60000) / 100,
      points: between(0, 800),
      hasWxUnionId: id % 2 === 1,
      hasWxOpenId: id % 2 === 1,
    })),
)
