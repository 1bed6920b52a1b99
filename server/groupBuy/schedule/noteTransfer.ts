import { groupOrderKind, scheduleDeed } from '../../../src/utils/codes'
import type { Town } from '../../core'
import { people } from '../../world/people'
import { findGroupBuy } from '../staff'
import { linesOf, type GroupOrderRow } from '../orders'
import { note } from './records'

/** Where there is a schedule, its record tells to whom an order has gone. */
export function noteTransfer(town: Town, order: GroupOrderRow, receiverId: number) {
  const { db } = town
  if (!findGroupBuy(db, order.grouponId).type) return
  const [line] = linesOf(db, order.id)
  const isOneGoods = order.type === groupOrderKind.divided
  note(town, db(people).find(order.userId)!, {
    type: isOneGoods ? scheduleDeed.transferSet : scheduleDeed.transferOrder,
    grouponId: order.grouponId,
    memberId: order.userId,
    orderId: order.id,
    goodsId: line?.goodsId,
    more: { transferUserName: db(people).find(receiverId)?.name },
  })
}
