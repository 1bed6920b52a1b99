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
interface GroupShareRow {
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

/** A help whose position card has been used. It stands, whatever becomes of the order that brought it. */
interface SpentHelpRow {
  id: number
  grouponId: number
  helperId: number
  /** Whom it has helped. */
  userId: number
}

export const spentHelps = table<SpentHelpRow>('spentHelps')

/** Who has helped whom by ordering and paying through their sharing: everybody helps one person in a group-buy, once. */
function helpsIn(db: Db, grouponId: number) {
  const shares = db(groupShares).filter((row) => row.grouponId === grouponId)
  const sharers = new Map(shares.map(({ id, userId }) => [id, userId]))
  const spent = db(spentHelps).filter((row) => row.grouponId === grouponId)
  const helps = new Map(spent.map(({ helperId, userId }) => [helperId, userId]))
  const orders = db(groupOrders).filter((order) => order.grouponId === grouponId && hasPaid(order))
  for (const { userId, shareId } of orders) {
    const sharer = sharers.get(shareId ?? 0)
    if (sharer !== undefined && sharer !== userId && !helps.has(userId)) helps.set(userId, sharer)
  }
  return helps
}

export const helpersOf = (db: Db, grouponId: number, userId: number) =>
  [...helpsIn(db, grouponId)].filter(([, sharer]) => sharer === userId).map(([helper]) => helper)

/** Everybody whom somebody has helped, the most helped first. */
export function ranking(db: Db, grouponId: number, reader: Person | undefined): GrouponShare[] {
  const helpNums = new Map<number, number>()
  for (const sharer of helpsIn(db, grouponId).values()) helpNums.set(sharer, (helpNums.get(sharer) ?? 0) + 1)
  return [...helpNums]
    .sort(([, a], [, b]) => b - a)
    .map(([userId, helpNum], index) => ({ ...shareRecord(db, userId, reader), helpNum, serialNo: index + 1 }))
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
