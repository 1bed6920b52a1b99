import { payments } from '../../server/commerce/payments'
import { hasUnchecked } from '../../server/commerce/vouchers'
import type { Db } from '../../server/core'
import { dueNodesOf, groupOrders, type GroupOrderRow } from '../../server/groupBuy/orders'
import { findGroupBuy } from '../../server/groupBuy/staff'
import { groupTransfers } from '../../server/groupBuy/transfers'
import { collection, groupOrderState } from '@/utils/codes'
import type { Chance } from '../simulation/chance'
import { settleTrade, type Call, type Trade } from './settleTrade'

interface Offer {
  order: GroupOrderRow
  record: number
  payType: number
}

/** Somebody takes an order over. While they pay, its leader may charge more and its holder pay that. */
export async function takeOver(
  { db, chance, lineOf }: { db: Db; chance: Chance; lineOf: (userId: number) => Call },
  userId: number,
  { order, record, payType }: Offer,
) {
  const call = lineOf(userId)
  const trade = await call<Trade>(`grouponOrder/receiveTransferOrder/${record}/${payType}`)
  try {
    if (chance.happens(0.4)) await raise()
  } finally {
    await settleTrade(chance, call, trade, () => call(`grouponOrder/transferPayFail/${record}`))
  }

  async function raise() {
    const charge = { addType: 0, amount: chance.between(1, 9), orderIds: [order.id] }
    await lineOf(findGroupBuy(db, order.grouponId).ownerId)('groupon/additionallyCharge', charge)
    const holder = lineOf(order.userId)
    const rest = await holder<Trade>('grouponOrderPay/pay', { id: dueNodesOf(db, order.id)[0]?.id, payType: 1 })
    await holder('dev/pay', Object.fromEntries(new URLSearchParams(rest.alipayPayParams ?? '')))
  }
}

/** Whoever takes an order over pays no less than its former holder gets back. */
export const faultsOfTakeOvers = (db: Db) =>
  db(payments)
    .filter(({ status }) => status === 'paid')
    .flatMap(({ amount, targets: [target] }) => {
      const { returned = 0 } = (target!.kind === 'groupTransfer' && db(groupTransfers).find(target!.id)) || {}
      return amount < returned ? [`${amount} was paid for an order for which ${returned} went back`] : []
    })

/**
 * On a leader's codes only people know what was paid: whoever gave an order away is known as who did, and no proof is lost
 * that its leader hasn't looked at. `follow` looks after each call, `offer` hears who got which record.
 */
export function watchProofs(db: Db) {
  const byCodes = () => db(groupOrders).filter(({ paymentType }) => paymentType === collection.ownCodes)
  const holders = new Map<GroupOrderRow, number>()
  const faults: string[] = []
  return {
    faults,
    follow() {
      for (const order of byCodes()) {
        const { id, userId, status } = order
        if ((holders.get(order) ?? userId) !== userId) faults.push(`order ${id} has lost the proof of its rest`)
        if (status === groupOrderState.restDue && hasUnchecked(order)) holders.set(order, userId)
        else holders.delete(order)
      }
    },
    offer(order: GroupOrderRow, record: number, giver: number) {
      const { userId } = db(groupTransfers).find(record)!
      if (order.paymentType === collection.ownCodes && userId !== giver)
        faults.push(`order ${order.id} was offered by ${giver} and counts as given by ${userId}`)
    },
  }
}
