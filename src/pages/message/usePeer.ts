import { computed, onScopeDispose, ref, shallowRef, type Ref } from 'vue'
import { quietly } from '@/api/quietly'
import { isOutage } from '@/api/reasonText'
import { getOtherUserInfo } from '@/api/user'
import { onPageShow } from '@/platform/page'
import { myId } from '@/stores/user'
import { privateConversationKey, SYSTEM_CHAT_USER_ID, type ChatMessage } from '@/utils/chatStorge'
import { getChatRow } from '@/utils/getChatRow'
import { later } from '@/utils/later'
import { keptConversation } from './keptConversations'

interface Peer {
  /** Empty while it can't be told. */
  name?: string
  picture?: string
  followed?: boolean
}

const retryTime = 5000

/**
 * Whom one talks to, as one's own row or their record calls them; until that is known, as the list of chats or their
 * last message does. Nothing of it stands in the address: that may come from a stranger, who could call anybody
 * "官方客服".
 */
export function usePeer(userId: string, messages: Ref<readonly ChatMessage[]>) {
  const known = shallowRef<Peer>()
  const unnamed = ref('')
  let asked = 0
  onScopeDispose(() => void asked++)

  async function find() {
    const request = ++asked
    try {
      const found = await readPeer(userId)
      if (request === asked) known.value = found
    } catch (reason) {
      console.warn('The peer of a chat was not found out about', reason)
      unnamed.value = '聊天对象'
      if (isOutage(reason)) later(retryTime, () => request === asked && void find())
    }
  }
  if (userId === SYSTEM_CHAT_USER_ID) known.value = { name: '系统消息' }
  // Back from their profile, too: they may be followed now.
  else if (userId) onPageShow(find)

  /** What was just done here. An answer on its way may not know of it. */
  function setFollowed(followed: boolean) {
    known.value = { ...peer.value, followed }
    void find()
  }

  const kept = keptConversation(privateConversationKey(myId(), userId))
  const peer = computed((): Peer => {
    if (known.value) return known.value
    if (kept) return { name: kept.remarkName, picture: kept.profileUrl }
    const last = messages.value.filter(({ fromUserId }) => fromUserId === userId).pop()
    return { name: last?.fromUserName || unnamed.value, picture: last?.fromUserProfilePictureUrl }
  })
  return { peer, setFollowed }
}

async function readPeer(userId: string): Promise<Peer> {
  const { data: row } = await quietly(() => getChatRow(userId, false))
  if (row) return { name: row.remarkName, picture: row.profileUrl, followed: Boolean(row.isAttention) }
  const { data: person } = await quietly(() => getOtherUserInfo(userId))
  return { name: person.name, picture: person.profilePictureUrl, followed: Boolean(person.operateAttention) }
}
