import {
  encodeMessageContent,
  groupConversationKey,
  parseMessageContent,
  privateConversationKey,
  toIdString,
  type ChatStore,
  type MessageInput,
} from '../chatStorge'
import type { ChatSync } from '../chatSync/sync'
import type { NotificationKind } from '../messageNotificationCount'
import type { Acknowledge, Connection } from './connection'
import { numericId } from '../numericId'
import { createListeners, type SocketEvent, type SocketHandler } from './listeners'
import type { NoDisturbCache } from './noDisturb'

export interface SentMessage {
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

/** What the client needs around it; a simulation puts a phone of its own here. */
export interface Surroundings {
  store: ChatStore
  sync: ChatSync
  getAccessToken(): string
  getMyId(): string
  openConnection(): Promise<Connection>
  readNoDisturbCache(): NoDisturbCache
  increaseNotificationCount(kind: NotificationKind): void
  refreshTabBarUnread(): void
  notify(notification: { title: string; text: string; icon?: string }): void
  htmlToPreviewText(html: string): string
  now(): number
  /** Calls back later; the returned function takes the call back. */
  after(milliseconds: number, callback: () => void): () => void
}

interface ConnectionHandlers {
  onConnect?: SocketHandler
  onDisconnect?: SocketHandler
  onConnectError?: SocketHandler
}

const answerTime = 10_000
const groupAnswerTime = 12_000
const privateChatRoute = '/pages/message/chat'
const groupChatRoute = '/pages/message/group-chat'

interface WaitingSend {
  key: string
  stopTimer(): void
  resolve(sent: SentMessage): void
  reject(error: Error): void
}

type Payload = Record<string, any>

/** The one realtime connection: sends with acknowledgement, stores what arrives and tells the pages. */
export function createSocketClient(around: Surroundings) {
  const { store, sync, now } = around
  const listeners = createListeners()
  const waiting = new Map<string, WaitingSend>()
  let link: { connection?: Connection; ready: Promise<Connection | undefined> } | undefined
  let activeChat = { route: '', userId: '' }
  let lastClientId = 0

  const newClientId = (prefix: string) => `${prefix}-${now()}-${++lastClientId}`

  // Connection

  /** Opens the connection, or wakes the one that is down. Nothing happens without a signed-in user. */
  function connectSocket(handlers: ConnectionHandlers = {}) {
    if (!around.getAccessToken()) return
    listeners.add('connect', handlers.onConnect)
    listeners.add('disconnect', handlers.onDisconnect)
    listeners.add('connect_error', handlers.onConnectError)
    if (link) wakeSocket()
    else openLink()
  }

  function openLink() {
    const opened: NonNullable<typeof link> = { ready: around.openConnection().then(start, giveUp) }
    link = opened
    sync.connectionLost()

    function start(connection: Connection) {
      // Signed out while the client was loading.
      if (link !== opened) return undefined
      opened.connection = connection
      bindServerEvents(connection)
      connection.connect()
      return connection
    }
    function giveUp(error: unknown) {
      console.error('socket 加载失败', error)
      if (link === opened) link = undefined
      around.after(answerTime, connectSocket)
      return undefined
    }
  }

  /** A refused token or a server that hung up ends the client's own attempts: a new login or a look at the app resumes. */
  function wakeSocket() {
    const connection = link?.connection
    if (connection && !connection.connected && around.getAccessToken()) connection.connect()
  }

  /** Signing out ends the connection and all that waits for it. Pages that stay open keep listening for the next user. */
  function disconnectSocket() {
    if (!link) return
    const { connection } = link
    link = undefined
    for (const [clientMsgId, { key }] of waiting) {
      store.updateMessageByClientMsgId(key, clientMsgId, { sendStatus: 'failed' })
      settle(clientMsgId, new Error('消息发送失败'))
    }
    sync.stop()
    connection?.disconnect()
  }

  function bindServerEvents(connection: Connection) {
    // A torn down connection may still deliver what was on its way: it belongs to the user who left.
    const on = (event: SocketEvent, handler: (payload: Payload) => void) =>
      connection.on(event, (payload) => {
        if (link?.connection === connection) handler(payload ?? {})
      })

    on('connect', () => {
      listeners.dispatch('connect', { socketId: connection.id })
      sync.startOfflineChatSync()
    })
    on('disconnect', (reason) => {
      sync.connectionLost()
      listeners.dispatch('disconnect', { reason })
    })
    on('connect_error', (error) => listeners.dispatch('connect_error', error))

    on('new_message', (message) => {
      const conversationKey = storePrivateMessage(message)
      notifyOfPrivateMessage(message)
      around.refreshTabBarUnread()
      listeners.dispatch('new_message', { ...message, conversationKey })
    })
    on('new_group_message', (message) => {
      storeGroupMessage(message)
      around.refreshTabBarUnread()
      listeners.dispatch('new_group_message', message)
      notifyOfGroupMessage(message)
    })
    on('message_ack', (answer) => {
      applyAcknowledgement(answer, answer.status === 'success')
      listeners.dispatch('message_ack', answer)
    })
    on('group_message_ack', (answer) => {
      applyAcknowledgement(answer, answer.status === 'ok' || answer.status === 'success')
      listeners.dispatch('group_message_ack', answer)
    })

    on('system_message', (message) => {
      store.appendSystemMessage(around.getMyId(), message)
      listeners.dispatch('system_message', message)
    })
    on('system_notice', (message) => {
      store.appendSystemMessage(around.getMyId(), message)
      listeners.dispatch('system_message', message)
      listeners.dispatch('system_notice', message)
      notify(message.content, '系统通知', '/static/images/logo/72x72.png')
    })
    const onInteraction = (event: SocketEvent, kind: NotificationKind, textOf = (content: unknown) => content) =>
      on(event, (notice) => {
        around.increaseNotificationCount(kind)
        listeners.dispatch(event, notice)
        notify(textOf(notice.content), notice.fromUserName, notice.fromUserProfilePictureUrl)
      })
    onInteraction('system_message_like_collect', 'likeCollect')
    onInteraction('system_message_attention', 'follow')
    onInteraction('system_message_comment', 'commentAt', (html) => around.htmlToPreviewText(toIdString(html)))

    on('pong', () => listeners.dispatch('pong'))
    for (const event of ['group_created', 'group_members_added', 'group_member_quit'] as const) {
      on(event, (payload) => listeners.dispatch(event, payload))
    }
    on('error', (error) => {
      console.error('socket 服务端错误', error)
      listeners.dispatch('error', error)
    })
  }

  // Receiving

  /** The conversation the message belongs to; undefined when it has no place. */
  function storePrivateMessage(message: Payload) {
    const myId = around.getMyId()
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
    const myId = around.getMyId()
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
    settle(mine.clientMsgId, { status: 'ok', messageId: toIdString(message.messageId) })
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
    const send = waiting.get(clientMsgId)
    if (!send) return
    store.updateMessageByClientMsgId(send.key, clientMsgId, {
      ...confirmed(answer),
      sendStatus: isSent ? 'success' : 'failed',
    })
    settle(clientMsgId, isSent ? { status: 'ok', messageId: toIdString(answer.messageId) } : new Error('消息发送失败'))
  }

  // Notifications

  function notifyOfPrivateMessage({ fromUserId, content, fromUserName, fromUserProfilePictureUrl }: Payload) {
    const peerId = toIdString(fromUserId)
    if (!peerId || peerId === around.getMyId() || isActive(privateChatRoute, peerId)) return
    if (around.readNoDisturbCache().privateIds.includes(peerId)) return
    notify(messageNotice(content, '转单分享'), fromUserName, fromUserProfilePictureUrl)
  }

  function notifyOfGroupMessage(message: Payload) {
    const groupId = toIdString(message.groupId)
    if (toIdString(message.fromUserId) === around.getMyId() || isActive(groupChatRoute, groupId)) return
    if (around.readNoDisturbCache().groupIds.includes(groupId)) return
    notify(messageNotice(message.content, '转单请求'), message.fromUserName, message.fromUserProfilePictureUrl)
  }

  const isActive = (route: string, id: string) => activeChat.route === route && activeChat.userId === id

  const notify = (text: unknown, title: unknown, icon: unknown) =>
    around.notify({
      text: toIdString(text) || '您有一条新消息',
      title: toIdString(title) || 'Pellu',
      icon: toIdString(icon) || undefined,
    })

  // Sending

  interface Outgoing {
    event: string
    key: string
    toUserId: string
    message: { content: string; clientMsgId: string } & Payload
  }

  function send({ event, key, toUserId, message }: Outgoing): Promise<SentMessage> {
    const { clientMsgId, content } = message
    store.appendChatMessage(key, {
      clientMsgId,
      content,
      fromUserId: around.getMyId(),
      toUserId,
      timestamp: now(),
      isRead: true,
      sendStatus: 'sending',
    })

    // The answer may come after the time-out and still counts; an echo before it has the better time.
    const acknowledge: Acknowledge = (status, messageId) => {
      const known = store.findByClientMsgId(key, clientMsgId)
      const isSent = status === 'ok'
      store.updateMessageByClientMsgId(key, clientMsgId, {
        messageId: toIdString(messageId) || known?.messageId,
        timestamp: known?.messageId ? known.timestamp : now(),
        sendStatus: isSent ? 'success' : 'failed',
        isRead: true,
      })
      settle(clientMsgId, isSent ? { status, messageId: toIdString(messageId) } : new Error('消息发送失败'))
    }

    return new Promise((resolve, reject) => {
      const stopTimer = around.after(answerTime, () => {
        store.updateMessageByClientMsgId(key, clientMsgId, { sendStatus: 'failed' })
        settle(clientMsgId, new Error('消息发送超时'))
      })
      waiting.set(clientMsgId, { key, stopTimer, resolve, reject })
      void link?.ready.then((connection) => connection?.emit(event, message, acknowledge))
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

  /** Stores the message at once as being sent; settles with the server's answer, or fails with the sentence to show. */
  async function sendPrivateMessage(
    content: unknown,
    peerId: unknown,
    type = 'text',
    { entrance }: { entrance?: number } = {},
  ) {
    const toUserId = toIdString(peerId)
    const myId = around.getMyId()
    if (!link || !content || !myId || !toUserId) throw new Error('发送消息所需参数不完整')
    return send({
      event: 'send_message',
      key: privateConversationKey(myId, toUserId),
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
    const myId = around.getMyId()
    if (!link || !content || !myId || !toUserId) throw new Error('发送群消息所需参数不完整')
    return send({
      event: 'send_group_message',
      key: groupConversationKey(myId, toUserId),
      toUserId,
      message: {
        groupId: numericId(toUserId),
        content: encodeMessageContent(type, content),
        clientMsgId: newClientId('g'),
      },
    })
  }

  async function createChatGroup({ groupName, groupAvatarUrl = '', notice = '', memberUserIds = [] }: NewGroup) {
    const opened = link
    if (!opened) throw new Error('socket 未连接')
    const name = groupName.trim()
    if (!name) throw new Error('群名称不能为空')
    const members = memberUserIds.map(Number).filter((id) => Number.isInteger(id) && id > 0)
    if (!members.length) throw new Error('至少选择一位好友')

    const clientMsgId = newClientId('cg')
    const group = { groupName: name, groupAvatarUrl, notice: notice.trim(), memberUserIds: members, clientMsgId }
    return new Promise<{ groupId: unknown; clientMsgId: string }>((resolve, reject) => {
      const stopTimer = around.after(groupAnswerTime, () => reject(new Error('创建群聊超时，请稍后重试')))
      // Taken back when it didn't leave in time: a retry must not end in two groups.
      void opened.ready.then((connection) =>
        connection?.emitWithin(groupAnswerTime, 'create_group', group, (status, groupId, returnedId) => {
          stopTimer()
          if (status === 'ok') resolve({ groupId, clientMsgId: toIdString(returnedId) || clientMsgId })
          else reject(new Error('创建群聊失败'))
        }),
      )
    })
  }

  return {
    connectSocket,
    wakeSocket,
    disconnectSocket,
    onSocketEvent: listeners.add,
    sendPrivateMessage,
    sendGroupMessage,
    createChatGroup,
    setActiveChat: ({ route, userId }: { route: string; userId: unknown }) =>
      void (activeChat = { route, userId: toIdString(userId) }),
    clearActiveChat: () => void (activeChat = { route: '', userId: '' }),
  }
}

export type SocketClient = ReturnType<typeof createSocketClient>

function messageNotice(content: unknown, transferText: string) {
  const { type, content: said } = parseMessageContent(content)
  const texts: Record<string, unknown> = {
    groupShare: '拼团助力分享',
    image: '图片',
    transfer: transferText,
    shopTransfer: transferText,
    text: typeof said === 'string' ? said : '',
  }
  return texts[type]
}
