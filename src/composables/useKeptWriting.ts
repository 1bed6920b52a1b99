import { onBeforeUnmount } from 'vue'
import { onAppEvent } from '@/platform/events'
import { getAccessToken } from '@/stores/session'
import { myId } from '@/stores/user'
import { refreshUserInfo } from '@/utils/signIn'

interface KeptWriting {
  /** Nobody when it was written signed out. */
  writer: string
  writing: unknown
  given: () => void
}

/** By the place where it was written. */
const kept = new Map<string, KeptWriting>()

/**
 * When the login ends, what somebody is writing is kept in memory, and returned once: when the same user is at the
 * same place again. `given` then tells the page that it came from, which may still stand beneath. `putAside` does the
 * same for what is closed unfinished.
 */
export function useKeptWriting<Writing>(key: string, read: () => Writing | undefined, given: () => void) {
  let writer = myId()

  function keep(tell = given, writing = read()) {
    writer ||= myId()
    if (writing) kept.set(key, { writer, writing, given: tell })
  }
  onAppEvent('logout', () => keep())
  let isGone = false
  onBeforeUnmount(() => {
    isGone = true
    if (!getAccessToken()) keep()
    else if (kept.get(key)?.given === given) kept.delete(key)
  })

  async function claim() {
    // Right after a sign-in the user's record is still on its way.
    if (getAccessToken() && !myId()) await refreshUserInfo()
    const found = kept.get(key)
    if (isGone || !found || (found.writer && found.writer !== myId())) return
    kept.delete(key)
    found.given()
    return found.writing as Writing
  }

  /** Nothing to wait for when nothing is kept for this place. */
  const takeBack = () => (kept.has(key) ? claim() : undefined)
  // Nobody has to be told: where it was written is closed.
  const putAside = (writing?: Writing) => keep(() => {}, writing)

  return { takeBack, putAside }
}
