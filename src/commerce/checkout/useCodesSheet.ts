import { computed, nextTick, ref, watch } from 'vue'
import { useBusy } from '@/composables/useBusy'
import { useSlowTap } from '@/composables/useSlowTap'
import { useSocketEvent } from '@/composables/useSocketEvent'
import { toast } from '@/platform/messages'
import { wait } from '@/platform/wait'
import type { Fen } from '@/utils/money'

/** Whoever has paid doesn't wait longer for the answer, ms: their proof counts more. */
const patience = 5000

interface Bought {
  status: () => number | undefined
  /** What the sheet asks for; nothing where no payment is due any more. */
  due: () => Fen | undefined
  /** Reads it again; a failure is not told. */
  follow: () => Promise<unknown>
  /** Why nobody is asked for the money any more. */
  ended: (isSameStatus: boolean) => string
}

/** The sheet with a seller's own codes. The seller goes on working while somebody pays: it closes with what it asks for. */
export function useCodesSheet({ status, due, follow, ended }: Bought) {
  const isOpen = ref(false)
  useSocketEvent('system_message', () => void (isOpen.value && follow()))

  watch([status, due], ([state, sum], [former]) => {
    if (!isOpen.value || state === undefined) return
    // What is due in another state is another payment.
    isOpen.value = state === former && sum !== undefined
    toast(isOpen.value ? '金额已变动，请核对' : ended(state === former))
  })

  const { run } = useBusy()
  const { slow, take } = useSlowTap()
  /** Leads to the proofs of what was paid, while they are wanted. */
  const prove = (showProofs: () => unknown) =>
    take('已付款', () =>
      run(async () => {
        await Promise.race([follow(), wait(patience)])
        await nextTick()
        if (!isOpen.value) return
        isOpen.value = false
        showProofs()
      }),
    )

  return { isOpen, isReading: computed(() => Boolean(slow.value)), prove }
}
