import { computed, ref } from 'vue'
import { selectChatFriendList, type ChatFriend } from '@/api/chatFriend'
import { usePagedList } from '@/composables/usePagedList'
import { friendsOf, type Friend } from './friends'

/** The user's friends as a list that the server searches by name. Without a refresh or a search it asks for nothing. */
export function useFriendSearch() {
  const keyword = ref('')
  const conversations = usePagedList<ChatFriend>({
    load: (page, size) => selectChatFriendList({ page, size, remarkName: keyword.value }),
    emptyFirst: true,
  })
  const { finished, refresh } = conversations

  // The row's own id, which a group's form makes do with, may be a stranger's: nobody is made an admin by it.
  const rows = computed(() => friendsOf(conversations.rows.value.filter(({ friendId }) => friendId)))
  /** A list of groups alone holds nobody. */
  const state = computed(() => (finished.value && !rows.value.length ? 'empty' : conversations.state.value))

  function search(name: string) {
    keyword.value = name.trim()
    void refresh()
  }

  return { list: { ...conversations, rows, state, keyOf: ({ friendId }: Friend) => friendId }, keyword, search }
}
