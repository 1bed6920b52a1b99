import { shallowReactive } from 'vue'
import { getOrderCodeBoothOrder } from '@/api/boothOrder'
import type { Id } from '@/utils/sameId'

/** Each by its own order. What has come once stays: it never changes, and halls have no network. */
const texts = shallowReactive(new Map<string, string>())

/** What the code of an order says; nothing until it has come. */
export const orderCode = (id: Id) => texts.get(String(id))

export async function loadOrderCode(id: Id) {
  const { data } = await getOrderCodeBoothOrder(id)
  texts.set(String(id), JSON.stringify({ orderType: 'StallOrder', ...data }))
}
