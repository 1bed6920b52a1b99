import { computed, type Ref } from 'vue'
import { quietly } from '@/api/quietly'
import { getOtherUserInfo } from '@/api/user'
import { useRetriedRecord } from '@/composables/useRetriedRecord'
import { myId } from '@/stores/user'
import { privateConversationKey, SYSTEM_CHAT_USER_ID, type ChatMessage } from '@/utils/chatStorge'
import { getChatRow } from '@/utils/getChatRow'
import { keptConversation } from './keptConversations'

interface Peer {
  /** Empty while it can't be told. */
  name?: string
  picture?: string
  followed?: boolean
}

/**
 * Whom one talks to, as one's own row or their record calls them; until that is known, as the list of chats or their
 * last message does. Nothing of it stands in the address: that may come from a stranger, who could call anybody
 * "官方客服".
 */
export function usePeer(userId: string, messages: Ref<readonly ChatMessage[]>) {
  // Back from their profile, too: they may be followed now.
  const { data: known, state, reload } = useRetriedRecord(() => readPeer(userId), { everyShow: true })

  /** What was just done here. An answer on its way may not know of it. */
  function setFollowed(followed: boolean) {
    known.value = { ...peer.value, followed }
    void quietly(reload)
  }

  const kept = keptConversation(privateConversationKey(myId(), userId))
  const peer = computed((): Peer => {
    if (known.value) return known.value
    if (kept) return { name: kept.remarkName, picture: kept.profileUrl }
    const last = messages.value.filter(({ fromUserId }) => fromUserId === userId).pop()
    return {
      name: last?.fromUserName || (state.value === 'failed' ? '聊天对象' : ''),
      picture: last?.fromUserProfilePictureUrl,
    }
  })
  return { peer, setFollowed }
}

async function readPeer(userId: string): Promise<{ data: Peer }> {
  if (userId === SYSTEM_CHAT_USER_ID) return { data: { name: '系统消息' } }
  if (!userId) return { data: {} }
  const { data: row } = await quietly(() => getChatRow(userId, false))
  if (row) return { data: { name: row.remarkName, picture: row.profileUrl, followed: Boolean(row.isAttention) } }
  const { data: person } = await quietly(() => getOtherUserInfo(userId))
  const { name, profilePictureUrl: picture, operateAttention } = person
  return { data: { name, picture, followed: Boolean(operateAttention) } }
}
