import { computed, ref, shallowRef, watch } from 'vue'
import { selectChatFriendList } from '@/api/chatFriend'
import { quietly } from '@/api/quietly'
import { isOutage } from '@/api/reasonText'
import { later } from '@/utils/later'
import { findFriends, friendsOf, type Friend } from './friends'

const mostAtOnce = 200
const pause = 500
/** Before a lost call is sent again, ms. */
const patience = 5000

/** The user's friends for `FriendPicker`, all at once. Who has more than come at once finds the others by name. */
export function useFriendsByName() {
  const typed = ref('')
  const name = computed(() => typed.value.trim())
  const known = shallowRef<Friend[]>([])
  const isCutOff = ref(false)
  /** For which name the server has said what it has; empty for the first list. */
  const answered = ref<string>()
  /** The last call that got no answer: nobody may say yet that there is no such friend. */
  const lost = shallowRef<{ remarkName: string }>()

  async function load(remarkName = '') {
    const query = { page: 1, size: mostAtOnce, ...(remarkName && { remarkName }) }
    const answer = await selectChatFriendList(query).catch((reason) => (isOutage(reason) ? undefined : { data: [] }))
    if (!answer) return void (lost.value = { remarkName })
    const { data } = answer
    const ids = new Set(known.value.map(({ friendId }) => friendId))
    known.value = [...known.value, ...friendsOf(data).filter(({ friendId }) => !ids.has(friendId))]
    isCutOff.value ||= data?.length >= mostAtOnce
    if (!remarkName || remarkName === name.value) answered.value = remarkName
  }
  void load()
  watch(lost, (call, _, onCleanup) => {
    const isWanted = () => !call!.remarkName || call!.remarkName === name.value
    onCleanup(later(patience, () => isWanted() && quietly(() => load(call!.remarkName))))
  })

  watch([name, isCutOff], (_now, _before, onCleanup) => {
    if (isCutOff.value && name.value) onCleanup(later(pause, () => load(name.value)))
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
