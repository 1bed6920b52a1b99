import { onMounted, watch } from 'vue'
import { quietly } from '@/api/quietly'
import { isOutage } from '@/api/reasonText'
import type { ApiResponse } from '@/api/request'
import { useRecord } from '@/composables/useRecord'
import { toast } from '@/platform/messages'
import { goBack, onPageShow, usePage } from '@/platform/page'
import type { Id } from '@/utils/sameId'

/** Whoever may not read an order any more has handed it over: its state and its buttons are no longer theirs. */
const isRefused = (reason: unknown) => typeof reason === 'string' && !isOutage(reason)

/** One order, read each time its page shows. */
export function useOrderRecord<Order extends { status?: number }>(
  id: Id | undefined,
  read: (id: Id) => Promise<ApiResponse<Order | null>>,
) {
  const { opener, isOnTop } = usePage()
  let missing = '订单ID不存在'

  const record = useRecord<Order | null>(async () => {
    if (!id) return { code: 200, success: true, message: missing, data: null }
    const answer = await read(id)
    if (!answer.data) missing = answer.message || '订单不存在'
    return answer
  }, isRefused)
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
  // The list below may be older: whoever has read "paid" here must not go back to a button that asks for money.
  watch(order, (shown) => shown && opener.emit('seen', shown))

  /** Something was done to it: the list below has to know. */
  async function follow() {
    await quietly(reload)
    opener.emit('update', id)
  }
  /** It is in no list any more, also when its reader has gone back already. */
  function leave() {
    opener.emit('remove', id)
    if (isOnTop()) void goBack()
  }

  return { ...record, order, follow, leave }
}
