import { onMounted, watch } from 'vue'
import { getOneGrouponOrder, type PlacedOrder } from '@/api/grouponOrder'
import type { GrouponOrderPay } from '@/api/grouponOrderPay'
import { isDue } from '@/areas/groupBuy/orders/amounts'
import { useRecord } from '@/composables/useRecord'
import { toast } from '@/platform/messages'
import { goBack, onPageShow, usePage } from '@/platform/page'
import type { DiscountCoupon } from '@/api/discountCoupon'
import { sameId } from '@/utils/sameId'

/** One order, read each time its page shows. What its buyer has chosen for a payment stays until that is made. */
export function useOrderDetail(id: string | undefined) {
  const { opener, isOnTop } = usePage()
  let missing = '订单ID不存在'
  const coupons = new Map<string, Pick<GrouponOrderPay, 'couponId' | 'discounts'>>()

  const record = useRecord<PlacedOrder | null>(async () => {
    if (!id) return { code: 200, success: true, message: missing, data: null }
    const answer = await getOneGrouponOrder(id)
    for (const node of answer.data?.grouponOrderPayDtos ?? []) {
      if (isDue(node)) Object.assign(node, coupons.get(String(node.id)))
    }
    if (!answer.data) missing = answer.message || '订单不存在'
    return answer
  })
  const { data: order, state, reload } = record

  onMounted(() =>
    watch(
      () => state.value === 'ready' && !order.value,
      (isMissing) => {
        if (!isMissing || !isOnTop()) return
        toast(missing)
        void goBack()
      },
      { immediate: true },
    ),
  )
  onPageShow(({ returning }) => returning && void reload())

  /** The payment may have been read again since its coupons were opened. */
  function takeCoupon({ id }: GrouponOrderPay, { id: couponId, amount }: DiscountCoupon) {
    const choice = { couponId, discounts: amount }
    coupons.set(String(id), choice)
    const node = order.value?.grouponOrderPayDtos.find((one) => sameId(one.id, id))
    if (node) Object.assign(node, choice)
  }

  /** Something was done to it: the list below has to know. */
  async function follow() {
    coupons.clear()
    await reload()
    opener.emit('update', id)
  }

  return { ...record, order, takeCoupon, follow }
}
