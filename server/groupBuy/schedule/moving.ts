import { GroupAdminPermission, groupOrderState, scheduleDeed } from '../../../src/utils/codes'
import { noRight } from '../../commerce/catalogue'
import { Refusal, whole } from '../../core'
import type { Caller } from '../../world/people'
import { groupCatalogue } from '../catalogue'
import { dispatchOf } from '../dispatches'
import { findGroupBuy, groupBuyFor, hasRight } from '../staff'
import { closeOrder, settleOrders, type GroupOrderRow } from '../orders'
import { waitingTransfer, withdraw } from '../transfers'
import { cardsOf, spendCards } from './cards'
import { holderOf } from './chart'
import { divideOrder } from './dividing'
import { note } from './records'
import { columnOf, scheduleSlots, settleSchedule, type SlotRow } from './slots'

export const outdated = '排表已有变化，请刷新后重试'

/** A set as it stands by now, and what the caller may do with it. */
export function slotFor(caller: Caller, id: unknown) {
  const { db, user } = caller
  settleOrders(caller)
  const known = db(scheduleSlots).find(id)
  if (!known) throw new Refusal(outdated)
  settleSchedule(db, holderOf(db, known).order.grouponId)
  const slot = db(scheduleSlots).find(id)
  if (!slot) throw new Refusal(outdated)
  const { line, order } = holderOf(db, slot)
  const groupBuy = findGroupBuy(db, order.grouponId)
  if (!groupBuy.type) throw new Refusal('该拼团没有排表')
  const manages = hasRight(db, groupBuy, user, GroupAdminPermission.orders)
  if (!manages && order.userId !== user.id) throw new Refusal(noRight)
  return { slot, line, order, groupBuy, manages }
}

const { unpaid, paid, restDue, restPaid, toDispatch } = groupOrderState
const undoable: number[] = [unpaid, paid, restDue, restPaid, toDispatch]

/** Takes one set out of its order: the money for it goes back, and it can be bought again. Answers what was cancelled. */
export function undoSlot(caller: Caller, id: unknown): GroupOrderRow {
  const { slot, line, order, groupBuy, manages } = slotFor(caller, id)
  const { goodsId } = slot
  if (!manages && groupBuy.grouponMemberConfig === 1) {
    throw new Refusal('该拼团下单后不允许取消订单，请联系团长')
  }
  if (!undoable.includes(order.status)) throw new Refusal('当前状态不能撤排')
  if (dispatchOf(caller.db, line)) throw new Refusal('请先取消排发')
  if (!manages && line.stockedAt !== undefined) throw new Refusal('商品已在囤货中，请联系团长撤排')
  const part = divideOrder(caller, order, [slot])
  closeOrder(caller, part, groupOrderState.cancelled)
  withdraw(waitingTransfer(caller.db, part.id))
  settleSchedule(caller.db, groupBuy.id)
  const isOwn = order.userId === caller.user.id
  const type = isOwn ? scheduleDeed.undoOwn : scheduleDeed.undo
  note(caller, caller.user, { type, grouponId: groupBuy.id, memberId: order.userId, goodsId, orderId: part.id })
  return part
}

/** One row up for position cards; whoever stood there moves down. */
export function riseSlot(caller: Caller, id: unknown) {
  const { db, user } = caller
  const { slot, order, groupBuy } = slotFor(caller, id)
  if (order.userId !== user.id) throw new Refusal('只能操作自己的排表')
  if (groupBuy.adjustType !== 1) throw new Refusal('该拼团由团长调整排序')
  if (slot.row <= 1) throw new Refusal('当前已经是第一排')
  const price = Math.max(1, Number(groupBuy.adjustStandard) || 1)
  if (cardsOf(db, groupBuy.id, user.id) < price) throw new Refusal('位次卡不足')
  spendCards(db, groupBuy.id, user.id, price)
  const above = columnOf(db, slot.goodsId).find(({ row }) => row === slot.row - 1)
  if (above) above.row++
  slot.row--
  const more = { originLocation: slot.row + 1, currLocation: slot.row }
  const { id: grouponId } = groupBuy
  note(caller, user, { type: scheduleDeed.rise, grouponId, memberId: user.id, goodsId: slot.goodsId, more })
}

interface SentColumn {
  id?: unknown
  chartDtos?: ({ id?: unknown; index?: unknown; rowAsRead?: unknown } | null)[]
}

/**
 * The order that a leader has dragged together. Each column must hold exactly the sets that it has by now, and each where
 * the leader saw it: somebody may have ordered, been taken off, or sorted meanwhile. All columns or none.
 */
export function reorder(caller: Caller, grouponId: unknown, sent: unknown) {
  const { db } = caller
  const groupBuy = groupBuyFor(caller, grouponId, GroupAdminPermission.orders)
  if (groupBuy.adjustType === 1) throw new Refusal('该拼团由团员使用位次卡调整排序')
  settleOrders(caller)
  settleSchedule(db, groupBuy.id)
  const columns = (Array.isArray(sent) ? sent : []).map(({ id, chartDtos = [] }: SentColumn) => {
    const goods = db(groupCatalogue.goods).find(id)
    if (goods?.shopId !== groupBuy.id) throw new Refusal(outdated)
    const sets = chartDtos.flatMap((set) =>
      set ? [{ ...set, index: whole(set.index, { name: '位次', least: 1, most: 99_999 }) }] : [],
    )
    const present = columnOf(db, goods.id)
    const wanted = new Map(sets.map((set) => [String(set.id), set]))
    const isSame = wanted.size === sets.length && sets.length === present.length
    const isOneEach = new Set(sets.map(({ index }) => index)).size === sets.length
    const isWhereRead = ({ id, row }: SlotRow) => {
      const set = wanted.get(String(id))
      return set && Number(set.rowAsRead ?? row) === row
    }
    if (!isSame || !isOneEach || !present.every(isWhereRead)) throw new Refusal(outdated)
    return { present, wanted }
  })
  for (const { present, wanted } of columns) for (const slot of present) slot.row = wanted.get(String(slot.id))!.index
}
