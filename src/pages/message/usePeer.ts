import { computed, onScopeDispose, ref, shallowRef, type Ref } from 'vue'
import { quietly } from '@/api/quietly'
import { isOutage } from '@/api/reasonText'
import { getOtherUserInfo } from '@/api/user'
import { SYSTEM_CHAT_USER_ID, type ChatMessage } from '@/utils/chatStorge'
import { getChatRow } from '@/utils/getChatRow'
import { later } from '@/utils/later'

interface Peer {
  /** Empty while it can't be told. */
  name?: string
  picture?: string
  followed?: boolean
}

const retryTime = 5000

/**
 * Whom one talks to, as one's own row or their record calls them; until that is known, as their last message does.
 * Nothing of it stands in the address: that may come from a stranger, who could call anybody "官方客服".
 */
export function usePeer(userId: string, messages: Ref<readonly ChatMessage[]>) {
  const known = shallowRef<Peer>()
  const unnamed = ref('')
  let isLeft = false
  onScopeDispose(() => void (isLeft = true))

  async function find() {
    if (isLeft) return
    try {
      known.value = await readPeer(userId)
    } catch (reason) {
      console.warn('The peer of a chat was not found out about', reason)
      unnamed.value = '聊天对象'
      if (isOutage(reason)) later(retryTime, find)
    }
  }
  if (userId === SYSTEM_CHAT_USER_ID) known.value = { name: '系统消息' }
  else if (userId) void find()

  return computed((): Peer => {
    if (known.value) return known.value
    const last = messages.value.filter(({ fromUserId }) => fromUserId === userId).pop()
    return { name: last?.fromUserName || unnamed.value, picture: last?.fromUserProfilePictureUrl }
  })
}

async function readPeer(userId: string): Promise<Peer> {
  const { data: row } = await quietly(() => getChatRow(userId, false))
  if (row) return { name: row.remarkName, picture: row.profileUrl, followed: Boolean(row.isAttention) }
  const { data: person } = await quietly(() => getOtherUserInfo(userId))
  return { name: person.name, picture: person.profilePictureUrl, followed: Boolean(person.operateAttention) }
}
