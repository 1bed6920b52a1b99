import { onMounted, onScopeDispose, watch } from 'vue'
import { quietly } from '@/api/quietly'
import { isOutage } from '@/api/reasonText'
import type { ApiResponse } from '@/api/request'
import { useRecord } from '@/composables/useRecord'
import { toast } from '@/platform/messages'
import { goBack, onPageShow, usePage } from '@/platform/page'
import type { Id } from '@/utils/sameId'

/** After a refusal it is read once more, ms: the server may only be busy. */
const secondLook = 3000

/** One order, read each time its page shows. */
export function useOrderRecord<Order extends { status?: number }>(
  id: Id | undefined,
  read: (id: Id) => Promise<ApiResponse<Order | null>>,
) {
  const { opener, isOnTop } = usePage()
  let missing = '订单ID不存在'

  let timer: ReturnType<typeof setTimeout> | undefined
  let isSecondLook = false
  /** Whoever may not read an order any more has handed it over: its state and its buttons are no longer theirs. */
  function isGone(reason: unknown) {
    const isRefusal = typeof reason === 'string' && !isOutage(reason)
    if (!isRefusal || isSecondLook || !order.value) return isRefusal
    clearTimeout(timer)
    timer = setTimeout(() => {
      isSecondLook = true
      void quietly(reload)
    }, secondLook)
    return false
  }
  onScopeDispose(() => clearTimeout(timer))

  const record = useRecord<Order | null>(async () => {
    if (!id) return { code: 200, success: true, message: missing, data: null }
    const answer = await read(id)
    clearTimeout(timer)
    isSecondLook = false
    if (!answer.data) missing = answer.message || '订单不存在'
    return answer
  }, isGone)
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
