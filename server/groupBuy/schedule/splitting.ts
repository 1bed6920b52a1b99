import type { SortChartSplitRecord } from '../../../src/api/grouponSortChart'
import { GroupAdminPermission, groupOrderState, scheduleDeed } from '../../../src/utils/codes'
import { categoriesOf, goodsOf, type CategoryRow } from '../../commerce/catalogue'
import { Refusal, table, whole, type Db } from '../../core'
import type { Caller } from '../../world/people'
import { groupCatalogue } from '../catalogue'
import { dispatchOf } from '../dispatches'
import { groupBuyNamed } from '../groupBuys'
import { groupBuyFor } from '../staff'
import { closeOrder, linesOf, settleOrders, type GroupOrderRow } from '../orders'
import { boxedGroupBuy } from '../sampleBoxes'
import { waitingTransfer, withdraw } from '../transfers'
import { holderOf } from './chart'
import { divideOrder } from './dividing'
import { outdated } from './moving'
import { note } from './records'
import { columnOf, settleSchedule } from './slots'

interface BoxSplitRow extends SortChartSplitRecord {
  id: number
  grouponId: number
  typeId: number
}

export const boxSplits = table<BoxSplitRow>('boxSplits', ({ db }) => {
  const { id: grouponId } = groupBuyNamed(db, boxedGroupBuy)
  const box = categoriesOf(db, groupCatalogue, grouponId).find(({ name }) => name === '超配盒')!
  return [{ grouponId, typeId: box.id, serialNo: 4 }]
})

export const splitOf = (db: Db, typeId: unknown) => db(boxSplits).filter((split) => split.typeId === Number(typeId))[0]

function boxFor(caller: Caller, { grouponId, typeId, serialNo }: Record<string, unknown>) {
  const { db } = caller
  const groupBuy = groupBuyFor(caller, grouponId, GroupAdminPermission.orders)
  const box = db(groupCatalogue.categories).find(typeId)
  if (box?.shopId !== groupBuy.id) throw new Refusal('分盒不存在')
  settleOrders(caller)
  settleSchedule(db, groupBuy.id)
  return { groupBuy, box, first: whole(serialNo, { name: '拆分行', least: 1, most: 99_999 }) }
}

const goodsIn = (db: Db, { shopId, id }: CategoryRow) =>
  goodsOf(db, groupCatalogue, shopId).filter(({ categoryId, gift }) => categoryId === id && !gift)

/** The sets from a row on, each in an order that holds nothing else. */
function splitOff(caller: Caller, box: CategoryRow, first: number): GroupOrderRow[] {
  const { db } = caller
  const slots = goodsIn(db, box).flatMap(({ id }) => columnOf(db, id).filter(({ row }) => row >= first))
  const orders = new Set(slots.map((slot) => holderOf(db, slot).order))
  return [...orders].map((order) =>
    divideOrder(
      caller,
      order,
      slots.filter((slot) => holderOf(db, slot).order === order),
    ),
  )
}

/** Says from which row on there are too many sets. Taken off they are only by `removeSplit`. */
export function split(caller: Caller, body: Record<string, unknown>) {
  const { db, user } = caller
  const { groupBuy, box, first: serialNo } = boxFor(caller, body)
  const [grouponId, typeId] = [groupBuy.id, box.id]
  splitOff(caller, box, serialNo)
  const known = splitOf(db, typeId)
  if (known) known.serialNo = serialNo
  else db(boxSplits).add({ grouponId, typeId, serialNo })
  note(caller, user, { type: scheduleDeed.split, grouponId, typeId, more: { serialNo } })
}

/**
 * Cancels what was too much, and gives the money back. From that row on no goods of the box has any sets left to sell.
 * Answers the cancelled orders.
 */
export function removeSplit(caller: Caller, body: Record<string, unknown>): GroupOrderRow[] {
  const { db, user } = caller
  const { groupBuy, box, first } = boxFor(caller, body)
  const [grouponId, typeId] = [groupBuy.id, box.id]
  const known = splitOf(db, typeId)
  if (!known) throw new Refusal('暂无超配可删除')
  if (known.serialNo !== first) throw new Refusal(outdated)
  const orders = splitOff(caller, box, first)
  const isPacked = ({ id, status }: GroupOrderRow) =>
    status >= groupOrderState.toShip || linesOf(db, id).some((line) => dispatchOf(db, line))
  if (orders.some(isPacked)) throw new Refusal('超配部分已有排发的订单，不能删除')
  const stocks = goodsIn(db, box).map((goods) => ({ goods, residue: goods.residue }))
  for (const order of orders) {
    closeOrder(caller, order, groupOrderState.cancelled)
    withdraw(waitingTransfer(db, order.id))
  }
  // There are as many boxes as rows are left, also of goods that nobody had ordered so far down.
  for (const { goods, residue } of stocks) goods.residue = Math.min(residue, Math.max(0, first - 1 - goods.sold))
  db(boxSplits).remove(known.id)
  settleSchedule(db, grouponId)
  note(caller, user, { type: scheduleDeed.removeSplit, grouponId, typeId, more: { serialNo: first } })
  return orders
}
