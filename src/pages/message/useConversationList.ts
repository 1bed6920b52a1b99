import { computed, ref, shallowRef, watch } from 'vue'
import { selectChatFriends, updateHiddenChatFriend, type ChatFriend } from '@/api/chatFriend'
import { quietly } from '@/api/quietly'
import { usePagedList } from '@/composables/usePagedList'
import { useSocketEvent } from '@/composables/useSocketEvent'
import { onAppEvent } from '@/platform/events'
import { usePage } from '@/platform/page'
import { myId } from '@/stores/user'
import {
  addGroupClearMarker,
  clearConversation,
  markConversationRead,
  refreshTabBarUnread,
  toIdString,
  type ChatMessage,
} from '@/utils/chatStorge'
import { rowsOf } from '@/utils/chatSync/serverRows'
import { getChatRow } from '@/utils/getChatRow'
import { updateNoDisturbCache } from '@/utils/socket'
import {
  buildConversationRow,
  conversationKeyOf,
  listConversations,
  mergeConversationRows,
  rowsOfMessages,
  systemRow,
  type ConversationRow,
} from './conversationRows'
import { keepConversations, keptConversations } from './keptConversations'

/** The conversations of the message tab, always as the messages on this phone have it. */
export function useConversationList() {
  const { shown } = usePage()
  let me = myId()
  const rows = shallowRef(keptConversations(me))

  function setRows(next: ConversationRow[]) {
    rows.value = next
    if (me) keepConversations(me, next)
  }
  const merge = (fresh: Parameters<typeof mergeConversationRows>[1]) =>
    setRows(mergeConversationRows(rows.value, fresh))

  /** The server's list has not come since the app was opened: the messages tell of whom the kept one lacks. */
  const isCutOff = ref(false)

  const list = usePagedList<ChatFriend>({
    size: 999,
    rowsOf,
    async load(page, size) {
      const answer = await selectChatFriends({ page, size, selectType: 0, hidden: false }).catch((error) => {
        console.warn('加载好友消息列表失败', error)
        isCutOff.value = !list.loaded.value
        throw error
      })
      isCutOff.value = false
      updateNoDisturbCache(rowsOf(answer.data), { reset: page === 1 })
      return answer
    },
  })
  watch(list.rows, merge, { flush: 'sync' })

  // However many messages arrive in one turn, the list is worked out once.
  const storeChanges = ref(0)
  const lookAgain = () => void storeChanges.value++
  const conversations = computed(() => {
    void storeChanges.value
    const known = isCutOff.value ? mergeConversationRows(rowsOfMessages(me), rows.value) : rows.value
    return listConversations(known, me)
  })

  /** Each time the tab is shown: newer rows are laid over those that are there. */
  function show() {
    if (me !== myId()) {
      // Before the new name: what is still shown belongs to whoever was here before.
      list.reset()
      me = myId()
      rows.value = keptConversations(me)
    }
    lookAgain()
    return readAgain()
  }

  // After a sign-in the user's record may come later than this page.
  watch(myId, (id) => shown.value && id && id !== me && show())

  /**
   * Also drops what the server doesn't list any more: it was deleted on another phone. A row that a message has added or
   * told of meanwhile stays.
   */
  async function refresh() {
    const before = new Set(rows.value)
    if (!(await list.refresh())) return
    const gone = rows.value.filter((row) => before.has(row))
    setRows(rows.value.filter((row) => !before.has(row)))
    // The badge would count messages that nobody can open any more.
    for (const row of gone) markConversationRead(conversationKeyOf(row, me), me)
    refreshTabBarUnread()
  }

  /** The list of the last visit may be days old: the first answer takes its place. */
  const readAgain = () => (list.loaded.value ? list.refresh() : refresh())

  const underWay = new Set<string>()

  /** Somebody writes for the first time, or again after the conversation was deleted here. */
  async function addConversationOf(message: Record<string, unknown>, isGroup: boolean) {
    const isMine = toIdString(message.fromUserId) === me
    const id = toIdString(isGroup ? message.groupId : isMine ? message.toUserId : message.fromUserId)
    const key = `${isGroup ? 'g' : 'u'}-${id}`
    if (!id || underWay.has(key)) return
    const shownRow = rows.value.find(({ listRowKey }) => listRowKey === key)
    if (shownRow) return list.loading.value ? merge([shownRow]) : undefined
    underWay.add(key)
    try {
      const { data: known } = await getChatRow(id, isGroup)
      if (known) updateNoDisturbCache([known])
      merge([buildConversationRow(message, id, isGroup, { ...known })])
    } catch (error) {
      console.warn('补充单条会话信息失败，使用 socket 信息兜底', error)
      merge([buildConversationRow(message, id, isGroup)])
    } finally {
      underWay.delete(key)
    }
  }

  function onMessage(message: Record<string, unknown>, isGroup: boolean) {
    lookAgain()
    void addConversationOf(message, isGroup)
  }

  async function addNewGroups() {
    try {
      const { data } = await selectChatFriends({ page: 1, size: 10, selectType: 0 })
      const fresh = rowsOf<ChatFriend>(data)
      updateNoDisturbCache(fresh)
      merge(fresh)
    } catch (error) {
      console.warn('加载新群聊失败', error)
    }
  }

  /** The server's id of a row that only messages have told of. */
  async function findRowId(row: ConversationRow) {
    if (row === systemRow) return undefined
    return (await getChatRow(row.groupId || row.friendId, Boolean(row.groupId))).data?.id
  }

  /**
   * Hides it on the server and deletes here the messages that the user meant. Rejects, and deletes nothing, when the
   * server refuses. What has come since would go unread, so it stays, and its row.
   */
  async function remove(row: ConversationRow, meant: ChatMessage[]) {
    const id = row.id ?? (await findRowId(row))
    if (id) await updateHiddenChatFriend({ ids: [id], hidden: true })
    const isEmpty = clearConversation(conversationKeyOf(row, me), me, meant)
    if (row.groupId) addGroupClearMarker(me, row.groupId)
    if (isEmpty) setRows(rows.value.filter(({ listRowKey }) => listRowKey !== row.listRowKey))
    refreshTabBarUnread()
    lookAgain()
    if (!isEmpty && id) await updateHiddenChatFriend({ ids: [id], hidden: false })
    // An answer that is on its way still has the row.
    if (list.loading.value) void readAgain()
  }

  useSocketEvent('new_message', (message) => onMessage(message, false))
  useSocketEvent('new_group_message', (message) => onMessage(message, true))
  useSocketEvent('message_ack', lookAgain)
  useSocketEvent('system_message', () => {
    lookAgain()
    // The tab below would show another number than the row.
    refreshTabBarUnread()
  })
  useSocketEvent('group_created', addNewGroups)
  onAppEvent('chat-offline-sync-done', () => {
    lookAgain()
    // Somebody new may have written during the gap. On a bad line the run has said that it failed.
    if (shown.value) void quietly(readAgain)
  })

  return { conversations, list, show, refresh, remove }
}
