import type { GrouponShare } from '../../src/api/grouponShare'
import { groupOrderState } from '../../src/utils/codes'
import { table, type Db } from '../core'
import { people, personNamed, type Person } from '../world/people'
import { follows } from '../world/relations'
import { groupBuyNamed } from './groupBuys'
import { groupOrders, isLive, type GroupOrderRow } from './orders'
import { cardGroupBuy } from './sampleBoxes'
import { sharedGroupBuy, sharers } from './sampleOrders'

/** Somebody has sent a group-buy to others: paid orders that name it count for them. */
export interface GroupShareRow {
  id: number
  grouponId: number
  userId: number
}

export const groupShares = table<GroupShareRow>('groupShares', ({ db }) =>
  [...Object.keys(sharers).map((name) => [name, sharedGroupBuy]), ['林小满', cardGroupBuy]].map(([name, groupBuy]) => ({
    grouponId: groupBuyNamed(db, groupBuy!).id,
    userId: personNamed(db, name!).id,
  })),
)

export function shareOf(db: Db, grouponId: number, id: unknown) {
  const share = id ? db(groupShares).find(id) : undefined
  return share?.grouponId === grouponId ? share : undefined
}

const hasPaid = (order: GroupOrderRow) => isLive(order) && order.status !== groupOrderState.unpaid

/** How many have ordered and paid through somebody's sharing, each of them once. */
export function helpersOf(db: Db, grouponId: number, userId: number) {
  const own = db(groupShares).filter((row) => row.grouponId === grouponId && row.userId === userId)
  const ids = own.map(({ id }) => id)
  const orders = db(groupOrders).filter((order) => hasPaid(order) && ids.includes(order.shareId ?? 0))
  return new Set(orders.map((order) => order.userId).filter((buyer) => buyer !== userId)).size
}

/** Everybody whom somebody has helped, the most helped first. */
export function ranking(db: Db, grouponId: number, reader: Person | undefined): GrouponShare[] {
  const userIds = new Set(
    db(groupShares)
      .filter((row) => row.grouponId === grouponId)
      .map(({ userId }) => userId),
  )
  return [...userIds]
    .map((userId) => ({ userId, helpNum: helpersOf(db, grouponId, userId) }))
    .filter(({ helpNum }) => helpNum)
    .sort((a, b) => b.helpNum - a.helpNum)
    .map((row, index) => ({ ...shareRecord(db, row.userId, reader), ...row, serialNo: index + 1 }))
}

export function shareRecord(db: Db, userId: number, reader: Person | undefined): GrouponShare {
  const person = db(people).find(userId)
  return {
    userId,
    userName: person?.name ?? '',
    userProfile: person?.profilePictureUrl ?? '',
    helpNum: 0,
    isAttention: Boolean(reader && follows(db, reader.id, userId)),
  }
}
