import { computed } from 'vue'
import { useDeadline } from '@/composables/useDeadline'
import { readMoment } from '@/utils/serverTime'

/** Since when an order waits for its money, as a server time, and for how many minutes; nothing when it doesn't. */
type Wait = { since?: string | null; minutes: number } | false | undefined

/** The server's times leave out the fraction of their second: asked any earlier, it may still call the order open. */
const cutOff = 1000

/** How long an online order still waits for its payment: "17:32". Then it is closed, on the server by itself. */
export function usePaymentWindow(wait: () => Wait, onEnd: () => unknown) {
  const deadline = computed(() => {
    const { since, minutes = 0 } = wait() || {}
    const start = readMoment(since)?.getTime()
    return start && start + minutes * 60_000 + cutOff
  })
  const { text, isOver } = useDeadline(() => deadline.value, onEnd)
  return { hasWindow: computed(() => deadline.value !== undefined), isOver, text: computed(() => text.value.slice(3)) }
}
