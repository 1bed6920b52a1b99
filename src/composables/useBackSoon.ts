import { onScopeDispose } from 'vue'
import { goBack, usePage } from '@/platform/page'

/**
 * Goes back after a moment for reading what was said, unless the user has left the page by then. Who awaits it takes
 * nothing more until the page has gone.
 */
export function useBackSoon() {
  const { isOnTop } = usePage()
  let timer: ReturnType<typeof setTimeout> | undefined
  let hasLeft = false
  onScopeDispose(() => {
    hasLeft = true
    clearTimeout(timer)
  })
  return (delay = 500, pages = 1) => {
    clearTimeout(timer)
    return new Promise<unknown>((resolve) => {
      if (hasLeft) return resolve(undefined)
      timer = setTimeout(() => resolve(isOnTop() ? goBack(pages) : undefined), delay)
    })
  }
}
