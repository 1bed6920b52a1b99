import { onUnmounted, ref, shallowRef, watch } from 'vue'
import { toastReason } from '@/api/reasonText'
import { useSocketEvent } from '@/composables/useSocketEvent'
import { appShown } from '@/platform/app'
import { onAppEvent } from '@/platform/events'
import { confirmDialog, toast } from '@/platform/messages'
import { clearNotifications } from '@/platform/notifications'
import { onPageHide, onPageShow, usePage } from '@/platform/page'
import { imageSize, type PictureSource } from '@/platform/pictures'
import { myId } from '@/stores/user'
import {
  chatStore,
  countUnread,
  deleteChatMessage,
  markConversationRead,
  readConversationWindow,
  refreshTabBarUnread,
  type ChatMessage,
} from '@/utils/chatStorge'
import { later } from '@/utils/later'
import { withPictureSize } from '@/utils/pictureSize'
import { sendPhotos } from '@/utils/sendPhotos'
import { clearActiveChat, setActiveChat } from '@/utils/socket'
import { keptConversation } from './keptConversations'

interface ConversationOptions {
  /** Where this phone keeps the messages; empty while it can't be told. */
  key: () => string
  /** The page and the peer or group, so that what is read here is not notified as well. */
  activeChat: () => { route: string; userId: string }
  /** Stores the message at once as being sent; settles with the server's answer. */
  send: (content: string, type: 'text' | 'image') => Promise<unknown>
  /** Messages read at first, and again each time the user reaches the oldest. */
  pageSize?: number
  /** Runs each time the user has seen what there is, and tells whether any of it was unread. */
  onSeen?: (wasUnread: boolean) => void
}

/** iPhones show the app before they tell of the tap on a notification, which leads to another chat, ms. */
const glance = 500

/** The chat page that is shown; a page that closes must not take the place of the one below it. */
let shownChat: object | undefined

/** One open chat: the newest part of its messages, kept up to date, and everything the user does with them. */
export function useConversation({ key, activeChat, send, pageSize = 20, onSeen }: ConversationOptions) {
  const { shown, address } = usePage()
  const messages = shallowRef<readonly ChatMessage[]>([])
  const hasMore = ref(false)
  /** Empty here, though the list of chats tells of messages: they were read on another phone, and only unread ones come. */
  const isElsewhere = ref(false)
  /** Counts the times that the view has to go to the newest message. */
  const newestAsked = ref(0)
  let size = pageSize
  let seesNewest = true

  function read() {
    const conversation = key()
    const window = conversation ? readConversationWindow(conversation, size) : { messages: [], hasMore: false }
    messages.value = window.messages
    hasMore.value = window.hasMore
    const row = chatStore.isKnown(conversation) ? undefined : keptConversation(conversation)
    isElsewhere.value = Boolean(row?.content && !row.unreadCount)
  }

  /** Reads again what the store has. `toNewest` shows the last message, unless it stood there before. */
  function load({ toNewest = false } = {}) {
    const before = newestId()
    read()
    if (toNewest && newestId() !== before) {
      // After hours in a lively group there would be thousands. Whoever was among the old ones may go back there.
      if (seesNewest) {
        size = pageSize
        read()
      }
      newestAsked.value++
    }
    if (!isGlance) see()
  }
  const newestId = () => messages.value[messages.value.length - 1]?.localId

  let isGlance = false
  function endGlance() {
    isGlance = false
    see()
  }
  watch(
    appShown,
    (isShown, _, onEnd) => {
      isGlance = isShown
      if (isShown) onEnd(later(glance, endGlance))
    },
    // Before the page hears that it shows, and loads.
    { flush: 'sync' },
  )

  function see() {
    if (!shown.value || !key()) return
    const wasUnread = countUnread(key(), myId()) > 0
    markConversationRead(key(), myId())
    refreshTabBarUnread()
    onSeen?.(wasUnread)
  }

  /** The view tells whether it stands at the newest message. */
  const scrolled = (toNewest: boolean) => void (seesNewest = toNewest)

  function loadOlder() {
    if (!hasMore.value) return
    size += pageSize
    read()
  }

  async function sendAndShow(content: string, type: 'text' | 'image') {
    const sending = send(content, type)
    load({ toNewest: true })
    try {
      await sending
    } finally {
      load({ toNewest: true })
    }
  }

  const isOnItsWay = (text: string) =>
    messages.value.some(({ sendStatus, contentText }) => sendStatus === 'sending' && contentText === text)

  /** False when the text was not even stored, and would be lost. */
  async function sendText(text: string) {
    const sending = sendAndShow(text, 'text')
    const stored = isOnItsWay(text)
    try {
      await sending
    } catch (reason) {
      toastReason(reason, '发送失败')
    }
    return stored
  }

  async function sendPicture(source: PictureSource) {
    try {
      await sendPhotos(
        { count: 1, sources: [source], busyText: '上传中', leftText: '图片未发送' },
        async ([photo], upload) => {
          const pictureSize = await imageSize(photo!.path).catch(() => undefined)
          if (!pictureSize) throw new Error('图片发送失败')
          const address = await upload(photo!)
          if (!address) throw new Error('图片上传失败')
          return withPictureSize(address, pictureSize)
        },
        (picture) => sendAndShow(picture, 'image'),
      )
    } catch (reason) {
      toastReason(reason, '图片发送失败')
    }
  }

  /** From this phone only. */
  async function remove({ localId }: ChatMessage) {
    if (!(await confirmDialog('是否删除该条消息？', { danger: true }))) return
    deleteChatMessage(key(), localId)
    load()
  }

  const me = {}
  const leave = () => {
    if (shownChat !== me) return
    shownChat = undefined
    clearActiveChat()
  }
  onPageShow(() => {
    shownChat = me
    setActiveChat(activeChat())
    void clearNotifications(address)
    load()
  })
  onPageHide(leave)
  onUnmounted(leave)

  useSocketEvent('message_ack', () => load({ toNewest: true }))
  useSocketEvent('error', (error: unknown) => toast(typeof error === 'string' ? error : '消息服务异常'))
  onAppEvent('chat-offline-sync-done', () => load({ toNewest: true }))

  return {
    activeChat,
    messages,
    hasMore,
    isElsewhere,
    newestAsked,
    scrolled,
    load,
    loadOlder,
    sendText,
    sendPicture,
    remove,
  }
}

export type Conversation = ReturnType<typeof useConversation>
