import { onUnmounted } from 'vue'
import { onPageHide } from '@/platform/page'

/**
 * Tells the server that a conversation has been read, once when its page is shown and, where more was read since, once
 * when it is left: it would count as unread on the user's other phones. `tell` answers false when the server must not
 * hear of it yet; `failure` is for the console.
 */
export function useReadSync(tell: () => Promise<boolean>, failure: () => string) {
  let told = false
  let readMore = false

  function leave() {
    if (readMore) void tellServer()
    told = false
  }
  onPageHide(leave)
  onUnmounted(leave)

  /** Call it after every reading: what failed or had to wait is tried again. */
  function syncRead(wasUnread: boolean) {
    if (!told) void tellServer()
    else if (wasUnread) readMore = true
  }

  async function tellServer() {
    told = true
    readMore = false
    try {
      if (await tell()) return
    } catch (error) {
      console.warn(failure(), error)
    }
    told = false
  }

  return syncRead
}
