import { toIdString } from '../chatStorge'
import { noticeLists } from '../messagePages'
import type { NotificationKind } from '../messageNotificationCount'
import type { Connection } from './connection'
import { createIncoming } from './incoming'
import { createListeners, type SocketEvent, type SocketHandler } from './listeners'
import { createNotices } from './notices'
import { createSends } from './sends'
import type { Payload, Deps } from './deps'

interface ConnectionHandlers {
  onConnect?: SocketHandler
  onDisconnect?: SocketHandler
  onConnectError?: SocketHandler
}

const reloadTime = 10_000

/** The one realtime connection: sends with acknowledgement, stores what arrives and tells the pages. */
export function createSocketClient(deps: Deps) {
  const { store, sync } = deps
  const listeners = createListeners()
  const notices = createNotices(deps)
  let link: { connection?: Connection; ready: Promise<Connection | undefined> } | undefined
  const sends = createSends(deps, () => link?.ready)
  const incoming = createIncoming(deps, sends)

  /** Opens the connection, or wakes the one that is down, and answers it. Nothing happens without a signed-in user. */
  function connectSocket(handlers: ConnectionHandlers = {}): Promise<Connection | undefined> | undefined {
    if (!deps.getAccessToken()) return undefined
    listeners.add('connect', handlers.onConnect)
    listeners.add('disconnect', handlers.onDisconnect)
    listeners.add('connect_error', handlers.onConnectError)
    if (link) wakeSocket()
    else openLink()
    return link?.ready
  }

  function openLink() {
    const opened: NonNullable<typeof link> = { ready: deps.openConnection().then(start, giveUp) }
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
      deps.after(reloadTime, connectSocket)
      return undefined
    }
  }

  /**
   * A refused token or a server that hung up ends the client's own attempts: a new login, a heartbeat or a look at the app
   * resumes.
   */
  function wakeSocket() {
    const connection = link?.connection
    if (connection && !connection.connected && deps.getAccessToken()) connection.connect()
  }

  /** Signing out ends the connection and all that waits for it. Pages that stay open keep listening for the next user. */
  function disconnectSocket() {
    if (!link) return
    const { connection } = link
    link = undefined
    sends.failAll()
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
      sync.startOfflineChatSync(notices.notifyOfMissed)
    })
    on('disconnect', (reason) => {
      sync.connectionLost()
      listeners.dispatch('disconnect', { reason })
    })
    on('connect_error', (error) => listeners.dispatch('connect_error', error))

    on('new_message', (message) => {
      const conversationKey = incoming.storePrivateMessage(message)
      notices.notifyOfPrivateMessage(message)
      deps.refreshTabBarUnread()
      listeners.dispatch('new_message', { ...message, conversationKey })
    })
    on('new_group_message', (message) => {
      incoming.storeGroupMessage(message)
      deps.refreshTabBarUnread()
      listeners.dispatch('new_group_message', message)
      notices.notifyOfGroupMessage(message)
    })
    on('message_ack', (answer) => {
      incoming.applyAcknowledgement(answer, answer.status === 'success')
      listeners.dispatch('message_ack', answer)
    })
    on('group_message_ack', (answer) => {
      incoming.applyAcknowledgement(answer, answer.status === 'ok' || answer.status === 'success')
      listeners.dispatch('group_message_ack', answer)
    })

    on('system_message', (message) => {
      store.appendSystemMessage(deps.myId(), message)
      listeners.dispatch('system_message', message)
    })
    on('system_notice', (message) => {
      store.appendSystemMessage(deps.myId(), message)
      listeners.dispatch('system_message', message)
      listeners.dispatch('system_notice', message)
      notices.notifyOfSystemMessage(message)
    })
    const onInteraction = (event: SocketEvent, kind: NotificationKind, textOf = (content: unknown) => content) =>
      on(event, (notice) => {
        deps.increaseNotificationCount(kind)
        listeners.dispatch(event, notice)
        notices.notify(noticeLists[kind], textOf(notice.content), notice.fromUserName, notice.fromUserProfilePictureUrl)
      })
    onInteraction('system_message_like_collect', 'likeCollect')
    onInteraction('system_message_attention', 'follow')
    onInteraction('system_message_comment', 'commentAt', (html) => deps.htmlToPreviewText(toIdString(html)))

    on('pong', () => listeners.dispatch('pong'))
    for (const event of ['group_created', 'group_members_added', 'group_member_quit'] as const) {
      on(event, (payload) => listeners.dispatch(event, payload))
    }
    on('error', (error) => {
      console.error('socket 服务端错误', error)
      listeners.dispatch('error', error)
    })
  }

  return {
    connectSocket,
    wakeSocket,
    disconnectSocket,
    onSocketEvent: listeners.add,
    sendPrivateMessage: sends.sendPrivateMessage,
    sendGroupMessage: sends.sendGroupMessage,
    createChatGroup: sends.createChatGroup,
    setActiveChat: notices.setActiveChat,
    clearActiveChat: notices.clearActiveChat,
  }
}
