import type { BoothSettings } from '../../src/api/booth'
import { stallState } from '../../src/utils/codes'
import { table } from '../core/table'
import { dayOf } from '../core/time'
import { nobody, someCrowd, type Crowd } from '../world/crowds'
import { listingOf, online, type Listing } from '../world/listings'
import { named } from '../world/named'
import { sampleStalls } from './sampleStalls'

export interface StallRow extends BoothSettings, Listing {
  id: number
  /** A value of `stallState`; one that opens by itself follows the clock only when `settleStall` has looked. */
  status: number
  /** Since when it is in that state. */
  statusSince: number
  /** When it was set up. */
  time: number
  likes: Crowd
  /** Deleted by its owner. What was bought there is still in its buyers' lists. */
  isRemoved?: boolean
}

const day = 24 * 3600_000
const usual = { ...online, type: 0, openType: 0 }

export const stalls = table<StallRow>('stalls', (seed) =>
  sampleStalls.map(({ owner, pictures, tags, hours = '08:00-20:00', ...settings }) => {
    const time = seed.now - seed.between(1, 60) * day
    const [openTime, closeTime] = hours.split('-').map((clock) => `${dayOf(time)} ${clock}:00`)
    return {
      ...usual,
      ...settings,
      ...listingOf(seed.db, { owner, pictures, tags }),
      openTime,
      closeTime,
      statusSince: time,
      time,
      likes: someCrowd(seed, 3_000),
    }
  }),
)

/** What its owner has not chosen yet is as most have it; who collects the money must be chosen. */
export const newStall = (ownerId: number, now: number, row: Partial<StallRow>): Omit<StallRow, 'id'> => ({
  ...usual,
  paymentType: undefined,
  title: '',
  notice: '',
  files: [],
  tagIds: [],
  status: stallState.draft,
  ...structuredClone(row),
  ownerId,
  time: now,
  statusSince: now,
  likes: nobody(),
})

export const stallNamed = named(stalls, ({ title }) => title)
