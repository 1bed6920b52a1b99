import { groupOrderKind, groupOrderState } from '../../src/utils/codes'
import { coupons } from '../commerce/coupons'
import { giftFor } from '../commerce/gifts'
import { tradeNumber } from '../commerce/payments'
import { costOf } from '../commerce/proposals'
import { takeStock } from '../commerce/stock'
import { hasUnchecked } from '../commerce/vouchers'
import { Refusal, type Db, type Town } from '../core'
import { groupCatalogue } from './catalogue'
import { dispatchOf } from './dispatches'
import {
  groupOrderLines,
  groupOrders,
  isLive,
  linesOf,
  nodesOf,
  type GroupOrderLine,
  type GroupOrderRow,
} from './orders'
import { moveSlots, slotsOfLine } from './schedule/slots'
import { waitingTransfer } from './transfers'

function checkMergeable(db: Db, orders: GroupOrderRow[]) {
  const differ = (field: 'userId' | 'grouponId' | 'status' | 'paymentType') =>
    new Set(orders.map((order) => order[field])).size > 1
  if (orders.length < 2) throw new Refusal('请至少选择两个订单')
  if (differ('userId')) throw new Refusal('仅支持同一账户的订单合并')
  if (differ('grouponId')) throw new Refusal('仅支持同一拼团的订单合并')
  if (differ('status')) throw new Refusal('合并订单状态需一致')
  if (differ('paymentType')) throw new Refusal('收款方式不同的订单无法合并')
  if (!orders.every(isLive)) throw new Refusal('已关闭的订单无法合并')
  if (orders.some(({ id }) => linesOf(db, id).some((line) => dispatchOf(db, line)))) {
    throw new Refusal('订单内含有已排发商品，无法合并')
  }
  const given = orders.find(({ id }) => waitingTransfer(db, id))
  if (given) throw new Refusal(`订单${given.orderNo}正在转单，无法合并`)
}

const distinct = <Entry>(entries: Entry[]) =>
  entries.filter((entry, at) => entries.findIndex((one) => JSON.stringify(one) === JSON.stringify(entry)) === at)

/**
 * One order out of several. It takes their payments over; they stay behind closed, each still saying what was in it. No
 * stock and no money comes back: all of it is in the new order.
 */
export function mergeOrders({ db, clock }: Town, orders: GroupOrderRow[]) {
  checkMergeable(db, orders)
  const { id: _id, ...first } = orders[0]!
  const time = clock.now()
  const merged = db(groupOrders).add({
    ...first,
    orderNo: '',
    type: groupOrderKind.merged,
    time,
    isHidden: undefined,
    shareId: orders.find(({ shareId }) => shareId)?.shareId,
    remark: distinct(orders.flatMap(({ remark }) => remark || [])).join('；'),
    marks: distinct(orders.flatMap(({ marks }) => marks)),
    vouchers: distinct(orders.flatMap(({ vouchers }) => vouchers)),
    isChecked: !orders.some(hasUnchecked),
    additional: Math.min(...orders.map(({ additional }) => additional)),
  })
  merged.orderNo = tradeNumber(time, merged.id)

  for (const order of orders) {
    for (const { id, ...line } of linesOf(db, order.id)) {
      moveSlots(slotsOfLine(db, id), db(groupOrderLines).add({ ...line, orderId: merged.id }))
    }
    for (const node of nodesOf(db, order.id)) {
      node.orderId = merged.id
      const coupon = node.couponId === undefined ? undefined : db(coupons).find(node.couponId)
      if (coupon) coupon.orderId = merged.id
    }
    // Its payments have moved, and what proves them.
    Object.assign(order, { status: groupOrderState.cancelled, vouchers: [] })
  }
  addGift(db, merged)
  return merged
}

/** Together they may reach the amount from which something is given along. */
function addGift(db: Db, { id: orderId, grouponId }: GroupOrderRow) {
  const lines = linesOf(db, orderId)
  const goods = giftFor(db, groupCatalogue, grouponId, costOf(lines))
  if (!goods || lines.some(({ gift }) => gift)) return
  takeStock(goods, 1)
  const { id: goodsId, name, filePath } = goods
  const given: Omit<GroupOrderLine, 'id'> = {
    orderId,
    goodsId,
    name,
    filePath,
    specName: '',
    price: 0,
    quantity: 1,
    gift: 1,
  }
  db(groupOrderLines).add({ ...given, stockedAt: lines[0]?.stockedAt })
}
