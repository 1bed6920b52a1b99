import { parseMessageContent, SYSTEM_CHAT_USER_ID, toIdString } from '../chatStorge'
import { lastTimeFromOthers } from '../chatStorge/order'
import type { MissedMessage } from '../chatSync/pull'
import { conversationAddress } from '../messagePages'
import type { Payload, Deps } from './deps'

const privateChatRoute = '/pages/message/chat'
const groupChatRoute = '/pages/message/group-chat'

/** Whoever opens the app may still have their turn in a line, ms. */
const longestTurn = 15 * 60_000

/** Local notifications for what arrives, except for what the user sees anyway or has muted. */
export function createNotices(deps: Deps) {
  let activeChat = { route: '', userId: '' }

  function notifyOfPrivateMessage({ fromUserId, content, fromUserName, fromUserProfilePictureUrl }: Payload) {
    const peerId = toIdString(fromUserId)
    if (!peerId || peerId === deps.myId() || isActive(privateChatRoute, peerId)) return false
    if (deps.readNoDisturbCache().privateIds.includes(peerId)) return false
    const address = conversationAddress({ friendId: peerId })
    return notify(address, messageNotice(content, '转单分享'), fromUserName, fromUserProfilePictureUrl)
  }

  function notifyOfGroupMessage(message: Payload) {
    const groupId = toIdString(message.groupId)
    if (toIdString(message.fromUserId) === deps.myId() || isActive(groupChatRoute, groupId)) return false
    if (deps.readNoDisturbCache().groupIds.includes(groupId)) return false
    const { content, fromUserName, fromUserProfilePictureUrl } = message
    const address = conversationAddress({ groupId })
    return notify(address, messageNotice(content, '转单请求'), fromUserName, fromUserProfilePictureUrl)
  }

  function notifyOfSystemMessage({ content }: Payload) {
    if (isActive(privateChatRoute, SYSTEM_CHAT_USER_ID)) return false
    const address = conversationAddress({ friendId: SYSTEM_CHAT_USER_ID })
    const text = deps.htmlToPreviewText(toIdString(content))
    // The number in a line must not make room for a parcel.
    return notify(address, text, '系统通知', '/static/images/logo/72x72.png', { standsAlone: true })
  }

  /**
   * What came while the line was gone: each notice, as it would have rung, else the newest chat. Whoever has opened the app
   * since finds there what is older.
   */
  function notifyOfMissed(missed: MissedMessage[]) {
    const oldestFirst = [...missed].sort((one, other) => one.timestamp - other.timestamp)
    const isNotice = ({ fromUserId }: Payload) => fromUserId === SYSTEM_CHAT_USER_ID
    const isNews = ({ timestamp }: MissedMessage, leeway = 0) => timestamp > deps.openedAt() - leeway
    // What came live meanwhile has rung, and must not make room for something older.
    const isLast = ({ key, timestamp }: MissedMessage) =>
      timestamp >= lastTimeFromOthers(deps.store.readChatStore()[key] ?? [], deps.myId())
    const notices = oldestFirst.filter((one) => isNotice(one) && !deps.isForSeller(one) && isNews(one, longestTurn))
    if (notices.filter(notifyOfSystemMessage).length) return
    const chats = oldestFirst.filter((one) => !isNotice(one) && isNews(one) && isLast(one)).reverse()
    chats.some((one) => (one.groupId ? notifyOfGroupMessage(one) : notifyOfPrivateMessage(one)))
  }

  const isActive = (route: string, id: string) => activeChat.route === route && activeChat.userId === id

  /** Answers that it did. */
  function notify(address: string, text: unknown, title: unknown, icon: unknown, { standsAlone = false } = {}) {
    deps.notify({
      text: toIdString(text) || '您有一条新消息',
      title: toIdString(title) || 'Pellu',
      icon: toIdString(icon) || undefined,
      page: { address, userId: deps.myId() },
      standsAlone,
    })
    return true
  }

  return {
    notify,
    notifyOfPrivateMessage,
    notifyOfGroupMessage,
    notifyOfSystemMessage,
    notifyOfMissed,
    /** The chat page that is shown now. */
    setActiveChat: ({ route, userId }: { route: string; userId: unknown }) =>
      void (activeChat = { route, userId: toIdString(userId) }),
    clearActiveChat: () => void (activeChat = { route: '', userId: '' }),
  }
}

function messageNotice(content: unknown, transferText: string) {
  const { type, content: said } = parseMessageContent(content)
  switch (type) {
    case 'text':
      return typeof said === 'string' ? said : ''
    case 'image':
      return '图片'
    case 'groupShare':
      return '拼团助力分享'
    case 'transfer':
    case 'shopTransfer':
      return transferText
    default:
      return ''
  }
}
