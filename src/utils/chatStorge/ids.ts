import type { Entry } from './history'
import type { ChatMessage } from './message'

/**
 * Finds the entries of one conversation by their ids. They are sorted in when somebody first asks: at a start that would
 * take as long as reading them, for chats of which nobody opens more than a few.
 */
export function createIds() {
  const byLocalId = new Map<string, Entry>()
  const byMessageId = new Map<string, Entry>()
  const byClientMsgId = new Map<string, Entry>()
  let unsorted: Entry[] = []

  function sortIn() {
    for (const entry of unsorted) {
      const { localId, messageId, clientMsgId } = entry.message
      byLocalId.set(localId, entry)
      if (messageId) byMessageId.set(messageId, entry)
      // Two members may choose the same id in the same moment; the first one, on its sender's phone their own, keeps it.
      if (clientMsgId && !byClientMsgId.has(clientMsgId)) byClientMsgId.set(clientMsgId, entry)
    }
    unsorted = []
  }

  const lookUp = (ids: Map<string, Entry>) => (id: string) => {
    if (unsorted.length) sortIn()
    return ids.get(id)
  }

  function takeOut(entry: Entry) {
    const { localId, messageId, clientMsgId } = entry.message
    byLocalId.delete(localId)
    if (byMessageId.get(messageId) === entry) byMessageId.delete(messageId)
    if (byClientMsgId.get(clientMsgId) === entry) byClientMsgId.delete(clientMsgId)
  }

  return {
    byLocalId: lookUp(byLocalId),
    byMessageId: lookUp(byMessageId),
    byClientMsgId: lookUp(byClientMsgId),
    add: (entry: Entry) => void unsorted.push(entry),
    /** Before its message changes: it is found by the ids that it has now. */
    remove(entry: Entry) {
      if (unsorted.length) sortIn()
      takeOut(entry)
    },
    forget(gone: ReadonlySet<ChatMessage>) {
      unsorted = unsorted.filter(({ message }) => !gone.has(message))
      for (const { localId } of gone) {
        const entry = byLocalId.get(localId)
        if (entry) takeOut(entry)
      }
    },
  }
}
