import { computed } from 'vue'
import type { PlacedOrder } from '@/api/grouponOrder'
import { useDeadline } from '@/composables/useDeadline'
import { collection, groupOrderState } from '@/utils/codes'
import { readMoment } from '@/utils/serverTime'

const timeToPay = 30 * 60_000

/** How long an online order still waits for its payment: "17:32". Then it is closed, on the server by itself. */
export function usePaymentWindow(order: () => PlacedOrder | null | undefined) {
  const deadline = computed(() => {
    const { status, paymentType, createTime } = order() ?? {}
    const waits = status === groupOrderState.unpaid && Number(paymentType) === collection.platform
    const created = waits ? readMoment(createTime)?.getTime() : undefined
    return created && created + timeToPay
  })
  const { text, isOver } = useDeadline(
    () => deadline.value,
    () => {
      const current = order()
      if (current) current.status = groupOrderState.timedOut
    },
  )
  return { hasWindow: computed(() => deadline.value !== undefined), isOver, text: computed(() => text.value.slice(3)) }
}
