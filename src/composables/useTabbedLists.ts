import { computed, ref, watch, type Ref } from 'vue'
import { sidewaysSwipe } from './sidewaysSwipe'

interface TabbedList {
  rows: Ref<unknown[]>
  refresh(): Promise<void>
}

/** Lists of which one shows. Each asks for its first page when it comes up empty; a swipe to the side turns to the next. */
export function useTabbedLists<List extends TabbedList>(lists: readonly List[]) {
  const current = ref(0)
  const list = computed(() => lists[current.value]!)
  const refresh = () => list.value.refresh()

  watch(list, ({ rows }) => void (rows.value.length || refresh()), { immediate: true })

  const swiping = sidewaysSwipe((step) => {
    if (lists[current.value + step]) current.value += step
  })

  return { current, list, refresh, swiping }
}
