import { table } from '../core'
import { people } from './people'

/** One a person, under the person's id. */
export interface Wallet {
  id: number
  /** Yuan that can be withdrawn. */
  balance: number
  points: number
  /** WeChat is bound when both are true. */
  hasWxUnionId: boolean
  hasWxOpenId: boolean
}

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
