import { computed, ref, shallowRef, watch } from 'vue'
import { selectChatFriendList } from '@/api/chatFriend'
import { isOutage } from '@/api/reasonText'
import { useRetriedRecord } from '@/composables/useRetriedRecord'
import { later } from '@/utils/later'
import { findFriends, friendsOf, type Friend } from './friends'

const mostAtOnce = 200
const pause = 500

/** The user's friends for `FriendPicker`, all at once. Who has more than come at once finds the others by name. */
export function useFriendsByName() {
  const typed = ref('')
  const name = computed(() => typed.value.trim())
  const known = shallowRef<Friend[]>([])
  const isCutOff = ref(false)

  /** For which name the server has said what it has; empty for the first list. Nobody is missing before it has. */
  const { data: answered, reload } = useRetriedRecord(async () => {
    const remarkName = isCutOff.value ? name.value : ''
    const query = { page: 1, size: mostAtOnce, ...(remarkName && { remarkName }) }
    const { data } = await selectChatFriendList(query).catch((reason) => {
      if (isOutage(reason)) throw reason
      return { data: [] }
    })
    const ids = new Set(known.value.map(({ friendId }) => friendId))
    known.value = [...known.value, ...friendsOf(data).filter(({ friendId }) => !ids.has(friendId))]
    isCutOff.value ||= data?.length >= mostAtOnce
    return { data: remarkName }
  })

  watch([name, isCutOff], (_now, _before, onCleanup) => {
    if (isCutOff.value && name.value) onCleanup(later(pause, reload))
  })

  const isLoading = computed(
    () => answered.value === undefined || (isCutOff.value && Boolean(name.value) && name.value !== answered.value),
  )
  /** Missing while those who are looked for may still come. */
  const friends = computed(() =>
    isLoading.value && !findFriends(known.value, name.value).length ? undefined : known.value,
  )

  return { typed, friends }
}
