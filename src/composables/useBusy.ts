import { ref } from 'vue'
import { doubleTap } from '@/platform/doubleTap'

/**
 * After rows have moved beneath the finger, or a button has turned into its opposite: the second half of a double tap
 * would hit the next one, or undo the first.
 */
export const rowsMoved = doubleTap

/** One run at a time: a second tap while the first is under way, or `rest` milliseconds after it, does nothing. */
export function useBusy() {
  const busy = ref(false)

  async function run<Result>(work: () => Promise<Result>, rest = 0): Promise<Result | undefined> {
    if (busy.value) return
    busy.value = true
    try {
      return await work()
    } finally {
      if (rest) setTimeout(() => (busy.value = false), rest)
      else busy.value = false
    }
  }

  return { busy, run }
}
