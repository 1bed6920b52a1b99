import { computed, onScopeDispose, ref, watch } from 'vue'
import { twoDigits } from '@/utils/dates'

/** When something that began then is over. On a phone whose clock is slow, too, no more than its whole length is left. */
export const endOf = (begin: number | undefined, length: number) => begin && Math.min(begin, Date.now()) + length

/**
 * The time left until a moment (epoch milliseconds), second by second, by the clock.
 * At zero it stops and calls `onEnd` once a deadline; without a deadline nothing runs.
 */
export function useDeadline(deadline: () => number | undefined, onEnd?: () => unknown) {
  const left = ref(0)
  let timer: ReturnType<typeof setTimeout> | undefined

  function tick(until: number) {
    left.value = Math.max(0, until - Date.now())
    // Wakes when the shown second changes, not a second after it last woke.
    if (left.value) timer = setTimeout(tick, left.value % 1000 || 1000, until)
    else onEnd?.()
  }

  watch(
    deadline,
    (until) => {
      clearTimeout(timer)
      left.value = Math.max(0, (until ?? 0) - Date.now())
      if (until !== undefined && left.value) tick(until)
    },
    { immediate: true },
  )
  onScopeDispose(() => clearTimeout(timer))

  const isOver = computed(() => !left.value)
  /** "00:08:42". */
  const text = computed(() => {
    const seconds = Math.ceil(left.value / 1000)
    return [seconds / 3600, (seconds / 60) % 60, seconds % 60].map((part) => twoDigits(Math.floor(part))).join(':')
  })
  return { left, isOver, text }
}
