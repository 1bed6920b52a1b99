import { groupOrderState, paymentKind, paymentState } from '../../src/utils/codes'
import type { Fen } from '../../src/utils/money'
import { soldFrom } from '../commerce/cart'
import { grams, type Decigrams } from '../commerce/weight'
import { Refusal, text, type Db, type Town } from '../core'
import { groupCatalogue } from './catalogue'
import { dueNodesOf, follow, groupOrderNodes, linesOf, type GroupOrderRow } from './orders'

/** What is charged for: each order, each piece, each gram. */
export const chargeKind = { order: 0, piece: 1, gram: 2, noMore: 3 } as const

const { unpaid, paid, restDue, restPaid, toDispatch } = groupOrderState
const open: number[] = [unpaid, paid, restDue, restPaid]
const mostYuan = 99999.99

function readAmount(value: unknown, kind: number) {
  const amount = Number(value)
  const isWhole = kind === chargeKind.gram || Math.abs(amount * 100 - Math.round(amount * 100)) < 1e-6
  if (!(amount >= 0.01)) throw new Refusal('金额不能小于0.01')
  if (amount > mostYuan) throw new Refusal(`金额不能大于${mostYuan}`)
  if (!isWhole) throw new Refusal('金额最多两位小数')
  return amount
}

/** Pieces or grams of what was bought; gifts count for nothing. */
function unitsOf(db: Db, order: GroupOrderRow, kind: number) {
  if (kind === chargeKind.order) return 1
  const bought = linesOf(db, order.id).filter(({ gift }) => !gift)
  if (kind === chargeKind.piece) return bought.reduce((sum, { quantity }) => sum + quantity, 0)
  const weightOf = (line: (typeof bought)[number]): Decigrams => soldFrom(db, groupCatalogue, line)?.stocked.weight ?? 0
  return grams(bought.reduce((sum, line) => sum + weightOf(line) * line.quantity, 0))
}

/** Asks for more money, of all of these orders or of none. */
export function charge(town: Town, orders: readonly GroupOrderRow[], body: Record<string, unknown>) {
  const kind = Number(body.addType)
  const price = readAmount(body.amount, kind)
  const note = text(body.remark, { name: '尾款备注', least: 0, most: 200 })
  const closed = orders.find(({ additional, status }) => additional || !open.includes(status))
  if (closed) throw new Refusal(`订单${closed.orderNo}不能再加收尾款`)
  const sums = orders.map((order): Fen => {
    const units = unitsOf(town.db, order, kind)
    if (!units) throw new Refusal(`订单${order.orderNo}的商品没有设置克重`)
    const sum = Math.round(price * 100 * units)
    if (!sum) throw new Refusal(`订单${order.orderNo}加收金额不足0.01元`)
    return sum
  })
  for (const [index, order] of orders.entries()) {
    town.db(groupOrderNodes).add({
      orderId: order.id,
      type: paymentKind.surcharge,
      status: paymentState.due,
      amount: sums[index]!,
      discount: 0,
      note,
    })
    follow(town, order)
  }
}

/**
 * The leader charges no more: once nothing is due, the goods are theirs to send. Answers the orders that wait for their
 * buyers from now on.
 */
export function closeToCharges(town: Town, orders: readonly GroupOrderRow[]) {
  const closed = orders.find(({ additional, status }) => !additional && !open.includes(status))
  if (closed) throw new Refusal(`订单${closed.orderNo}当前状态不允许修改`)
  return orders.filter((order) => {
    if (order.additional) return false
    const { length: before } = dueNodesOf(town.db, order.id)
    order.additional = 1
    follow(town, order)
    return order.status === toDispatch || dueNodesOf(town.db, order.id).length > before
  })
}
