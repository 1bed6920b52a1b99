import type { Seed } from '../core/table'
import { townspeople } from './people'

/** Who likes or collects something: the people of the town by id, everybody beyond it as a number. */
export interface Crowd {
  known: Set<number>
  others: number
}

export const nobody = (): Crowd => ({ known: new Set(), others: 0 })
export const sizeOf = ({ known, others }: Crowd) => known.size + others

/** From nobody to `most`: many things have a few friends, and some are loved by thousands. */
export function someCrowd({ db, random, between }: Seed, most: number): Crowd {
  const others = Math.floor(Math.max(most, 1) ** (random() ** 0.75)) - 1
  const ids = townspeople(db)
  const known = Array.from({ length: others ? between(0, 6) : 0 }, () => between(1, ids.length))
  return { known: new Set(known), others }
}
