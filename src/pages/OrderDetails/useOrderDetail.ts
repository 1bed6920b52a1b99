import type { GrouponOrderPay } from '@/api/grouponOrderPay'
import { isDue } from '@/areas/groupBuy/orders/amounts'
import { groupOrders } from '@/areas/groupBuy/orders/kind'
import type { TakenCoupon } from '@/commerce/checkout/useCoupons'
import { useOrderRecord } from '@/commerce/orders/useOrderRecord'
import { sameId } from '@/utils/sameId'

/** One order. What its buyer has chosen for a payment stays until that is made. */
export function useOrderDetail(orderId: string | undefined) {
  const coupons = new Map<string, Pick<GrouponOrderPay, 'couponId' | 'discounts'>>()

  const record = useOrderRecord(orderId, async (id) => {
    const answer = await groupOrders.read(id)
    for (const node of answer.data?.grouponOrderPayDtos ?? []) {
      if (isDue(node)) Object.assign(node, coupons.get(String(node.id)))
    }
    return answer
  })

  /** The payment may have been read again since its coupons were opened. */
  function takeCoupon({ id }: GrouponOrderPay, { id: couponId, amount }: TakenCoupon) {
    const choice = { couponId, discounts: amount }
    coupons.set(String(id), choice)
    const node = record.order.value?.grouponOrderPayDtos.find((one) => sameId(one.id, id))
    if (node) Object.assign(node, choice)
  }

  function follow() {
    coupons.clear()
    return record.follow()
  }

  return { ...record, takeCoupon, follow }
}
