import type { GrouponOrder } from '@/api/grouponOrder'

/** The orders in a page's address; none for an address that was cut off or made up. */
export function readOrders(data: string): GrouponOrder[] {
  try {
    const orders: unknown = JSON.parse(data)
    return Array.isArray(orders) && orders.every((order) => Array.isArray(order?.grouponOrderPayDtos)) ? orders : []
  } catch {
    return []
  }
}
