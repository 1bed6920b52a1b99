import { groupOrderKind, paymentKind } from '../../../src/utils/codes'
import type { Fen } from '../../../src/utils/money'
import { payments, tradeNumber } from '../../commerce/payments'
import { costOf } from '../../commerce/proposals'
import type { Db, Town } from '../../core'
import {
  dueNodesOf,
  groupOrderLines,
  groupOrderNodes,
  groupOrders,
  linesOf,
  nodesOf,
  payNode,
  type GroupOrderNode,
  type GroupOrderRow,
} from '../orders'
import { moveSlots, type SlotRow } from './slots'

/**
 * Gives some sets of an order an order of their own, with their share of every payment: the last fen stays with the rest.
 * Where nothing else was bought it is the order itself.
 */
export function divideOrder(town: Town, order: GroupOrderRow, slots: readonly SlotRow[]): GroupOrderRow {
  const { db, clock } = town
  const lines = linesOf(db, order.id)
  const takenFrom = (lineId: number) => slots.filter((slot) => slot.lineId === lineId)
  const isWhole = lines.every(({ id, quantity, gift }) => gift || takenFrom(id).length === quantity)
  if (isWhole) return order

  const total = costOf(lines)
  const { id: _id, ...fields } = order
  const part = db(groupOrders).add({ ...fields, type: groupOrderKind.divided })
  part.orderNo = tradeNumber(clock.now(), part.id)
  for (const line of lines) {
    const taken = takenFrom(line.id)
    if (!taken.length) continue
    const { id: _lineId, ...goods } = line
    moveSlots(taken, db(groupOrderLines).add({ ...goods, orderId: part.id, quantity: taken.length }))
    line.quantity -= taken.length
    if (!line.quantity) db(groupOrderLines).remove(line.id)
  }
  const shareOf = inShares(total ? costOf(linesOf(db, part.id)) / total : 0)
  for (const node of nodesOf(db, order.id)) if (node.type !== paymentKind.refund) divideNode(db, node, part, shareOf)
  // What costs nothing is paid at once.
  for (const node of [order, part].flatMap(({ id }) => dueNodesOf(db, id))) {
    if (node.amount === node.discount) payNode(town, node)
  }
  return part
}

/** Rounds what has been shared so far, not each sum: of two halves of a fen one goes up and the other down. */
function inShares(share: number) {
  let all: Fen = 0
  let taken: Fen = 0
  return (sum: Fen): Fen => {
    all += sum
    const own = Math.round(all * share) - taken
    taken += own
    return own
  }
}

function divideNode(db: Db, node: GroupOrderNode, part: GroupOrderRow, shareOf: (sum: Fen) => Fen) {
  const [paid, discount] = [shareOf(node.amount - node.discount), shareOf(node.discount)]
  const amount = paid + discount
  const { id: _id, ...fields } = node
  const own = db(groupOrderNodes).add({ ...fields, orderId: part.id, amount, discount })
  node.amount -= amount
  node.discount -= discount
  // A trade that is open for the one pays for both.
  for (const { targets } of db(payments).all()) {
    if (targets.some(({ kind, id }) => kind === 'groupNode' && id === node.id)) {
      targets.push({ kind: 'groupNode', id: own.id })
    }
  }
}
