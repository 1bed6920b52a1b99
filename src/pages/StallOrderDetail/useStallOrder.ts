import { computed, shallowRef } from 'vue'
import { getOneBoothOrder, type BoothOrder } from '@/api/boothOrder'
import { useOrderRecord } from '@/commerce/orders/useOrderRecord'
import { stallOrderState } from '@/utils/codes'

type Coupon = Pick<BoothOrder, 'couponId' | 'couponAmount'>

/** One order. Its remark and coupon can be chosen anew; the server learns of them with the payment. */
export function useStallOrder(orderId: string | undefined) {
  const record = useOrderRecord<BoothOrder>(orderId, getOneBoothOrder)

  const remark = shallowRef<string>()
  const coupon = shallowRef<Coupon>()
  const order = computed(() => {
    const one = record.order.value
    if (!one) return undefined
    const isUnpaid = one.status === stallOrderState.unpaid
    return { ...one, ...(isUnpaid && { remark: remark.value ?? one.remark, ...coupon.value }) }
  })

  /** Reads what holds now, whatever was chosen before. */
  async function follow() {
    await record.follow()
    coupon.value = remark.value = undefined
  }

  return { ...record, order, remark, coupon, follow }
}
