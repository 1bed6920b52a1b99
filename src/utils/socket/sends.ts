import { encodeMessageContent, groupConversationKey, privateConversationKey, toIdString } from '../chatStorge'
import { isForUsers } from '../isForUsers'
import { numericId } from '../numericId'
import type { Acknowledge, Connection } from './connection'
import type { Payload, Deps } from './deps'

interface SentMessage {
  status: string
  messageId: string
  clientMsgId: string
}

export interface NewGroup {
  groupName: string
  groupAvatarUrl?: string
  notice?: string
  memberUserIds?: unknown[]
}

const answerTime = 10_000
const groupAnswerTime = 12_000

/** Some servers answer with a sentence for the user, others with a code. */
const refusal = (status: unknown, otherwise: string) => new Error(isForUsers(status) ? status : otherwise)

interface WaitingSend {
  key: string
  stopTimer(): void
  resolve(sent: SentMessage): void
  reject(error: Error): void
}

/** Sends messages and remembers them until the server has answered in one way or another. */
export function createSends(
  { store, myId, now, after }: Deps,
  /** Nothing when the user has no connection at all; one that is down will deliver later. */
  getConnection: () => Promise<Connection | undefined> | undefined,
) {
  const waiting = new Map<string, WaitingSend>()
  let lastClientId = 0

  const newClientId = (prefix: string) => `${prefix}-${now()}-${++lastClientId}`

  interface Outgoing {
    event: string
    key: string
    toUserId: string
    message: { content: string; clientMsgId: string } & Payload
  }

  function send({ event, key, toUserId, message }: Outgoing): Promise<SentMessage> {
    const { clientMsgId, content } = message
    // A phone whose clock is slow would put it above what it answers.
    const [last] = store.readConversationWindow(key, 1).messages
    const sentAt = Math.max(now(), last?.timestamp ?? 0)
    store.appendChatMessage(key, {
      clientMsgId,
      content,
      fromUserId: myId(),
      toUserId,
      timestamp: sentAt,
      isRead: true,
      sendStatus: 'sending',
    })

    // The answer may come after the time-out and still counts; an echo before it has the better time.
    const acknowledge: Acknowledge = (status, messageId) => {
      const known = store.findByClientMsgId(key, clientMsgId)
      const isSent = status === 'ok'
      store.updateMessageByClientMsgId(key, clientMsgId, {
        messageId: toIdString(messageId) || known?.messageId,
        timestamp: known?.messageId ? known.timestamp : Math.max(now(), sentAt),
        sendStatus: isSent ? 'success' : 'failed',
        isRead: true,
      })
      settle(clientMsgId, isSent ? { status, messageId: toIdString(messageId) } : refusal(status, '消息发送失败'))
    }

    return new Promise((resolve, reject) => {
      const stopTimer = after(answerTime, () => giveUp(clientMsgId, key, '消息发送超时'))
      waiting.set(clientMsgId, { key, stopTimer, resolve, reject })
      void getConnection()?.then((connection) => connection?.emit(event, message, acknowledge))
    })
  }

  function settle(clientMsgId: string, outcome: Omit<SentMessage, 'clientMsgId'> | Error) {
    const send = waiting.get(clientMsgId)
    if (!send) return
    waiting.delete(clientMsgId)
    send.stopTimer()
    if (outcome instanceof Error) send.reject(outcome)
    else send.resolve({ ...outcome, clientMsgId })
  }

  /** The catch-up may have found the message on the server, while its answer got lost. */
  function giveUp(clientMsgId: string, key: string, reason: string) {
    const messageId = store.findByClientMsgId(key, clientMsgId)?.messageId
    if (messageId) return settle(clientMsgId, { status: 'ok', messageId })
    store.updateMessageByClientMsgId(key, clientMsgId, { sendStatus: 'failed' })
    settle(clientMsgId, new Error(reason))
  }

  /** Stores the message at once as being sent; settles with the server's answer, or fails with the sentence to show. */
  async function sendPrivateMessage(
    content: unknown,
    peerId: unknown,
    type = 'text',
    { entrance }: { entrance?: number } = {},
  ) {
    const toUserId = toIdString(peerId)
    const me = myId()
    if (!getConnection() || !content || !me || !toUserId) throw new Error('发送消息所需参数不完整')
    return send({
      event: 'send_message',
      key: privateConversationKey(me, toUserId),
      toUserId,
      message: {
        toUserId,
        content: encodeMessageContent(type, content),
        clientMsgId: newClientId('p'),
        ...(entrance === 1 && { entrance }),
      },
    })
  }

  async function sendGroupMessage(content: unknown, groupId: unknown, type = 'text') {
    const toUserId = toIdString(groupId)
    const me = myId()
    if (!getConnection() || !content || !me || !toUserId) throw new Error('发送群消息所需参数不完整')
    return send({
      event: 'send_group_message',
      key: groupConversationKey(me, toUserId),
      toUserId,
      message: {
        groupId: numericId(toUserId),
        content: encodeMessageContent(type, content),
        clientMsgId: newClientId('g'),
      },
    })
  }

  async function createChatGroup({ groupName, groupAvatarUrl = '', notice = '', memberUserIds = [] }: NewGroup) {
    const connecting = getConnection()
    if (!connecting) throw new Error('socket 未连接')
    const name = groupName.trim()
    if (!name) throw new Error('群名称不能为空')
    const members = memberUserIds.map(Number).filter((id) => Number.isInteger(id) && id > 0)
    if (!members.length) throw new Error('至少选择一位好友')

    const clientMsgId = newClientId('cg')
    const group = { groupName: name, groupAvatarUrl, notice: notice.trim(), memberUserIds: members, clientMsgId }
    return new Promise<{ groupId: unknown; clientMsgId: string }>((resolve, reject) => {
      const stopTimer = after(groupAnswerTime, () => reject(new Error('创建群聊超时，请稍后重试')))
      // Taken back when it didn't leave in time: a retry must not end in two groups.
      void connecting.then((connection) =>
        connection?.emitWithin(groupAnswerTime, 'create_group', group, (status, groupId, returnedId) => {
          stopTimer()
          if (status === 'ok') resolve({ groupId, clientMsgId: toIdString(returnedId) || clientMsgId })
          else reject(refusal(status, '创建群聊失败'))
        }),
      )
    })
  }

  /** Nobody will answer any more. */
  function failAll() {
    for (const [clientMsgId, { key }] of waiting) giveUp(clientMsgId, key, '消息发送失败')
  }

  return {
    sendPrivateMessage,
    sendGroupMessage,
    createChatGroup,
    settle,
    failAll,
    /** The conversation of a send that still waits. */
    waitingKey: (clientMsgId: string) => waiting.get(clientMsgId)?.key,
  }
}

export type Sends = ReturnType<typeof createSends>
