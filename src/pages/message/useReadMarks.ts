import { onPageHide, usePage } from '@/platform/page'
import { markConversationRead, refreshTabBarUnread } from '@/utils/chatStorge'
import { getMyId } from '@/utils/myId'

/** Lets the page open smoothly before the store writes. */
const delay = 120

interface ReadMarks {
  key: () => string
  /** Answers false when the server must not hear of it yet. */
  tellServer: () => Promise<boolean>
  /** For the console, when the server could not be told. */
  failure: () => string
}

/** Marks a conversation read on this phone and on the server, once each time its page is shown. */
export function useReadMarks({ key, tellServer, failure }: ReadMarks) {
  const { shown } = usePage()
  let markedHere = false
  let markedOnServer = false
  onPageHide(() => void (markedHere = markedOnServer = false))

  function markHere() {
    markedHere = true
    const [conversation, myId] = [key(), getMyId()]
    setTimeout(() => {
      markConversationRead(conversation, myId)
      refreshTabBarUnread()
    }, delay)
  }

  async function markOnServer() {
    markedOnServer = true
    try {
      if (await tellServer()) return
    } catch (error) {
      console.warn(failure(), error)
    }
    markedOnServer = false
  }

  /** Call it after every reading: what failed or had to wait is tried again. */
  return function markRead() {
    if (!shown.value || !key()) return
    if (!markedHere) markHere()
    if (!markedOnServer) void markOnServer()
  }
}
