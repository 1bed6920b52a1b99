import { onBeforeUnmount } from 'vue'
import { onAppEvent } from '@/platform/events'
import { getAccessToken } from '@/stores/session'
import { myId } from '@/stores/user'
import { refreshUserInfo } from '@/utils/signIn'

interface KeptWriting {
  key: string
  /** Nobody when it was written signed out. */
  writer: string
  writing: unknown
  given: () => void
}

let kept: KeptWriting | undefined

/**
 * When the login ends, what somebody is writing is kept in memory, and returned once: when the same user is at the
 * same place again. `given` then tells the page that it came from, which may still stand beneath.
 */
export function useKeptWriting<Writing>(key: string, read: () => Writing | undefined, given: () => void) {
  let writer = myId()

  function keep() {
    const writing = read()
    if (writing) kept = { key, writer, writing, given }
  }
  onAppEvent('logout', () => {
    writer = myId() || writer
    keep()
  })
  onBeforeUnmount(() => {
    if (!getAccessToken()) keep()
    else if (kept?.given === given) kept = undefined
  })

  async function claim() {
    // Right after a sign-in the user's record is still on its way.
    if (!myId()) await refreshUserInfo()
    if (kept?.key !== key || (kept.writer && kept.writer !== myId())) return
    const { writing, given: tellFormerPage } = kept
    kept = undefined
    tellFormerPage()
    return writing as Writing
  }

  /** Nothing to wait for when nothing is kept for this place. */
  const takeBack = () => (kept?.key === key && getAccessToken() ? claim() : undefined)

  return { takeBack }
}
