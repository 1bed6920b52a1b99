import { computed } from 'vue'
import { endOf, useDeadline } from '@/composables/useDeadline'
import { readMoment } from '@/utils/serverTime'

/** Since when an order waits for its money, as a server time, and for how many minutes; nothing when it doesn't. */
type Wait = { since?: string | null; minutes: number } | false | undefined

/** The server's times leave out the fraction of their second: asked any earlier, it may still call the order open. */
const cutOff = 1000

/** How long an online order still waits for its payment: "17:32". Then it is closed, on the server by itself. */
export function usePaymentWindow(wait: () => Wait, onEnd: () => unknown) {
  const begin = computed(() => {
    const start = readMoment((wait() || {}).since)?.getTime()
    return start && start + cutOff
  })
  const minutes = computed(() => (wait() || {}).minutes ?? 0)
  const { text, isOver } = useDeadline(() => endOf(begin.value, minutes.value * 60_000), onEnd)
  return { hasWindow: computed(() => begin.value !== undefined), isOver, text: computed(() => text.value.slice(3)) }
}
