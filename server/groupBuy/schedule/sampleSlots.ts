import type { Seed } from '../../core'
import { groupBuys } from '../groupBuys'
import { groupOrderLines, groupOrders, isLive } from '../orders'
import type { SlotRow } from './slots'

/** Nobody stands there any more. */
const holes: Record<string, number> = { 立牌: 2 }

/** The places that the sample orders hold, as their leaders have arranged them. */
export function sampleSlots({ db }: Seed): Omit<SlotRow, 'id'>[] {
  const lengths = new Map<number, number>()
  const scheduled = new Set(
    db(groupBuys)
      .filter(({ type }) => type === 1)
      .map(({ id }) => id),
  )
  return db(groupOrderLines)
    .all()
    .flatMap(({ id: lineId, orderId, goodsId, name, quantity }) => {
      const order = db(groupOrders).find(orderId)!
      if (!scheduled.has(order.grouponId) || !isLive(order)) return []
      return Array.from({ length: quantity }, () => {
        const next = (lengths.get(goodsId) ?? 0) + 1
        const row = next === holes[name] ? next + 1 : next
        lengths.set(goodsId, row)
        return { goodsId, lineId, row }
      })
    })
}
