import { onPageHide } from '@/platform/page'

/**
 * Tells the server that a conversation has been read, once each time its page is shown. `tell` answers false when the
 * server must not hear of it yet; `failure` is for the console.
 */
export function useReadSync(tell: () => Promise<boolean>, failure: () => string) {
  let told = false
  onPageHide(() => void (told = false))

  /** Call it after every reading: what failed or had to wait is tried again. */
  return async function syncRead() {
    if (told) return
    told = true
    try {
      if (await tell()) return
    } catch (error) {
      console.warn(failure(), error)
    }
    told = false
  }
}
