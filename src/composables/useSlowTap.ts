import { computed, ref } from 'vue'
import { openDialog } from '@/platform/messages'

/** A wait as long as this is felt, ms. What ends sooner shows nothing: it would flicker. */
export const noticeable = 400

/**
 * Which of several buttons is still at work: on a slow line its user has to see that the tap has counted. What is soon
 * done shows nothing, and a question isn't work.
 */
export function useSlowTap() {
  const tapped = ref<string>()

  async function take(name: string, work: () => unknown) {
    // Whoever taps again while it turns is not heard, and that ends at once.
    if (tapped.value === name) return void (await work())
    const soon = setTimeout(() => (tapped.value = name), noticeable)
    try {
      await work()
    } finally {
      clearTimeout(soon)
      if (tapped.value === name) tapped.value = undefined
    }
  }
  return { slow: computed(() => (openDialog.value ? undefined : tapped.value)), take }
}
