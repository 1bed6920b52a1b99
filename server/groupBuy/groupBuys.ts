import type { GrouponSettings } from '../../src/api/groupon'
import { groupBuyState } from '../../src/utils/codes'
import type { Fen } from '../../src/utils/money'
import { chatGroupNamed } from '../chat/chats'
import { table } from '../core/table'
import { detailOf, listingOf, online, type Listing } from '../world/listings'
import { named } from '../world/named'
import { latestGroupBuys } from './sampleLatestGroupBuys'
import { restingGroupBuys } from './sampleRestingGroupBuys'
import { runningGroupBuys } from './sampleRunningGroupBuys'
import { boxed, draft } from './sampleGroupBuy'
import { settleGroupBuy } from './settleGroupBuy'

export interface GroupBuyRow extends GrouponSettings, Listing {
  id: number
  /** Drafts are their leader's business. */
  published: boolean
  /** Deleted by its leader, but there are orders that tell of it. */
  isRemoved?: boolean
  /** A value of `groupBuyState`; it follows the clock only when `settleGroupBuy` has looked. */
  status: number
  /** Missing: open at once, and for ever. */
  startTime?: number
  endTime?: number
  /** A piece and day. */
  stockpilePrice?: Fen
  /** Percent, as the town's first ones say it of themselves. Missing: `progressOf` counts what is sold. */
  progress?: number
  groupChatId?: number
  /** Its buyers have come into its chat when it closed. */
  hasGathered?: boolean
}

const usual = {
  ...online,
  published: true,
  status: groupBuyState.waiting,
  type: 0,
  notice: '',
  groupChat: 0,
  payType: 0,
  preemptionType: 0,
  grouponMemberConfig: 0,
  shipType: 0,
  stockpileType: 0,
  adjustType: 0,
}

const minute = 60_000
const hour = 60 * minute

/** In the order of their ids, which count from 1. */
export const sampleGroupBuys = [...runningGroupBuys, ...restingGroupBuys, ...latestGroupBuys]

export const groupBuys = table<GroupBuyRow>('groupBuys', ({ db, now }) =>
  sampleGroupBuys.map(({ owner, pictures, tags, about, hours = [], chat, ...settings }) => {
    const [opens, closes] = hours
    const listing = listingOf(db, { owner, pictures, tags })
    const row = {
      ...usual,
      ...settings,
      ...listing,
      detail: about ? detailOf(about, listing.files.slice(1)) : '',
      startTime: opens && Math.floor((now + opens * hour) / minute) * minute,
      endTime: closes && Math.ceil((now + closes * hour) / hour) * hour,
      groupChatId: chat ? chatGroupNamed(db, chat).id : undefined,
    }
    return settleGroupBuy(row, now)
  }),
)

/** What its leader has not chosen yet is as most have it; who collects the money must be chosen. */
export const newGroupBuy = (ownerId: number, row: Partial<GroupBuyRow>) => ({
  ...usual,
  ...draft,
  title: '',
  detail: '',
  files: [],
  tagIds: [],
  ownerId,
  ...(row.type === boxed.type && boxed),
  ...row,
})

export const groupBuyNamed = named(groupBuys, ({ title }) => title)
