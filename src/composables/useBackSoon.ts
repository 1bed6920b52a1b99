import { onScopeDispose } from 'vue'
import { goBack, usePage } from '@/platform/page'

/**
 * Goes back after a moment for reading what was said, unless the user has left the page by then. Who waits for it keeps
 * their button busy until the page has gone: nothing is sent a second time meanwhile.
 */
export function useBackSoon() {
  const { isOnTop } = usePage()
  let timer: ReturnType<typeof setTimeout> | undefined
  let hasLeft = false
  onScopeDispose(() => {
    hasLeft = true
    clearTimeout(timer)
  })
  return async (delay = 500, pages = 1) => {
    clearTimeout(timer)
    if (hasLeft) return
    await new Promise((passed) => (timer = setTimeout(passed, delay)))
    if (isOnTop()) await goBack(pages)
  }
}
