/*
 * Shapes the schedule of a box for display: as columns of sets, as a plain list of goods, or
 * gathered by member. All three go through `goodsIn`, which settles the schedule before reading
 * any column, and slots get their buyer and status through `holderOf`.
 */
import type { GrouponSortChart, SortChartColumn, SortChartUserRow } from '../../../src/api/grouponSortChart'
import { shelf } from '../../../src/utils/codes'
import { goodsOf, type GoodsRow } from '../../commerce/catalogue'
import type { Db } from '../../core'
import { people } from '../../world/people'
import { groupCatalogue } from '../catalogue'
import { groupOrderLines, groupOrders } from '../orders'
import { columnOf, settleSchedule, type SlotRow } from './slots'

/** The order that holds a set, and the goods in it. */
export function holderOf(db: Db, slot: SlotRow) {
  // A slot stores just its line, so the order is reached through that. Both must still exist.
  const line = db(groupOrderLines).find(slot.lineId)!
  return { line, order: db(groupOrders).find(line.orderId)! }
}

/** Goods of a box that are on sale, and those that somebody has ordered. */
function goodsIn(db: Db, grouponId: number, typeId: number) {
  // Has to come before `columnOf` reads the slots, or the result would show the schedule as it was
  // before settling.
  settleSchedule(db, grouponId)
  // Gifts are left out. Goods no longer on sale keep their column while somebody holds a set.
  return goodsOf(db, groupCatalogue, grouponId)
    .filter(({ categoryId, gift }) => categoryId === typeId && !gift)
    .map((goods) => ({ goods, slots: columnOf(db, goods.id) }))
    .filter(({ goods, slots }) => goods.status === shelf.onSale || slots.length)
}

/**
 * Fen become yuan, 1050 to 10.5. The total is what is left plus what was sold: 5 and 2 make 7.
 */
const goodsRecord = ({ id, name, filePath, price = 0, residue, sold }: GoodsRow) => ({
  id,
  name,
  filePath,
  price: price / 100,
  total: residue + sold,
  residue,
})

function slotRecord(db: Db, slot: SlotRow): GrouponSortChart {
  const { line, order } = holderOf(db, slot)
  const member = db(people).find(order.userId)
  return {
    id: slot.id,
    userId: order.userId,
    orderId: order.id,
    orderGoodsId: line.id,
    orderStatus: order.status,
    userName: member?.name ?? '',
    userProfile: member?.profilePictureUrl ?? '',
    goodsId: slot.goodsId,
    goodsName: line.name,
    rowAsRead: slot.row,
  }
}

/** Who holds which set of a box: a column for each goods. */
export const chartOf = (db: Db, grouponId: number, typeId: number): SortChartColumn[] =>
  goodsIn(db, grouponId, typeId).map(({ goods, slots }) => {
    // The last slot sets the length, which relies on slots sorted by row. Rows count from 1, so
    // slots in rows 1 and 3 give three places with `null` in the middle.
    const rows = Array.from<GrouponSortChart | null>({ length: slots[slots.length - 1]?.row ?? 0 }).fill(null)
    for (const slot of slots) rows[slot.row - 1] = slotRecord(db, slot)
    return { ...goodsRecord(goods), chartDtos: rows }
  })

export const goodsByPerson = (db: Db, grouponId: number, typeId: number) =>
  goodsIn(db, grouponId, typeId).map(({ goods }) => goodsRecord(goods))

/** How many sets of each goods everybody has, by the state of their orders. */
export function membersOf(db: Db, grouponId: number, typeId: number): SortChartUserRow[] {
  const rows = new Map<number, SortChartUserRow>()
  const slots = goodsIn(db, grouponId, typeId).flatMap((column) => column.slots)
  for (const slot of slots) {
    const { userId, userName, userProfile, orderStatus } = slotRecord(db, slot)
    // The member's own `orderStatus` is that of the first slot met.
    const row = rows.get(Number(userId)) ?? { userId, userName, userProfile, orderStatus, bodyDataDto: [] }
    // Sets are counted by goods and status: two paid and one shipped of the same goods make two
    // entries, with quantities 2 and 1.
    const entry = row.bodyDataDto.find((one) => one.id === slot.goodsId && one.orderStatus === orderStatus)
    if (entry) entry.quantity++
    else row.bodyDataDto.push({ id: slot.goodsId, quantity: 1, orderStatus })
    rows.set(Number(userId), row)
  }
  return [...rows.values()]
}
