import {
  encodeMessageContent,
  groupConversationKey,
  privateConversationKey,
  toIdString,
  type MessageInput,
} from '../chatStorge'
import type { Sends } from './sends'
import type { Payload, Deps } from './deps'

/** Turns what the server pushes into records, and its echoes and acknowledgements into settled sends. */
export function createIncoming(deps: Deps, sends: Sends) {
  const { store, now } = deps

  /** The conversation the message belongs to; undefined when it has no place. */
  function storePrivateMessage(message: Payload) {
    const myId = deps.myId()
    const isMine = toIdString(message.fromUserId) === myId
    const peerId = toIdString(isMine ? message.toUserId : message.fromUserId)
    if (!myId || !peerId) return undefined
    const key = privateConversationKey(myId, peerId)
    if (wasRemoved(key, message)) return key
    if (isMine && takeEcho(key, message, peerId, message.content)) return key
    store.appendPrivateMessage(myId, peerId, {
      ...message,
      isRead: toIdString(message.toUserId) !== myId,
      sendStatus: 'success',
    })
    return key
  }

  function storeGroupMessage(message: Payload) {
    const myId = deps.myId()
    const groupId = toIdString(message.groupId)
    if (!myId || !groupId) return
    const isMine = toIdString(message.fromUserId) === myId
    const key = groupConversationKey(myId, groupId)
    if (wasRemoved(key, message)) return
    const content =
      typeof message.content === 'string' ? message.content : encodeMessageContent('text', toIdString(message.content))
    if (isMine && takeEcho(key, message, groupId, content)) return
    store.appendGroupMessage(myId, groupId, {
      ...message,
      content,
      toUserId: isMine ? groupId : myId,
      isRead: isMine,
      sendStatus: 'success',
    })
  }

  /** An echo may come after the user has deleted the message; it must not be taken for another one of the same text. */
  const wasRemoved = (key: string, { messageId, timestamp }: Payload) =>
    store.wasRemoved(key, toIdString(messageId), Number(timestamp) || now())

  /** The server sends my own messages back. True when one of this phone's records was meant and now holds its data. */
  function takeEcho(key: string, message: Payload, toUserId: string, content: unknown) {
    const mine = message.clientMsgId
      ? store.findByClientMsgId(key, message.clientMsgId)
      : (store.findByMessageId(key, message.messageId) ??
        store.findPendingMessage(key, message.fromUserId, toUserId, content))
    if (!mine?.clientMsgId) return false
    store.updateMessageByClientMsgId(key, mine.clientMsgId, confirmed(message))
    sends.settle(mine.clientMsgId, { status: 'ok', messageId: toIdString(message.messageId) })
    return true
  }

  const confirmed = ({ messageId, timestamp }: Payload): MessageInput => ({
    messageId,
    timestamp: timestamp ?? now(),
    sendStatus: 'success',
    isRead: true,
  })

  function applyAcknowledgement(answer: Payload, isSent: boolean) {
    const clientMsgId = toIdString(answer.clientMsgId)
    const key = sends.waitingKey(clientMsgId)
    if (key === undefined) return
    store.updateMessageByClientMsgId(key, clientMsgId, {
      ...confirmed(answer),
      sendStatus: isSent ? 'success' : 'failed',
    })
    sends.settle(
      clientMsgId,
      isSent ? { status: 'ok', messageId: toIdString(answer.messageId) } : new Error('消息发送失败'),
    )
  }

  return { storePrivateMessage, storeGroupMessage, applyAcknowledgement }
}
