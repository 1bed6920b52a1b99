import { computed, ref, toValue, watch, type MaybeRefOrGetter, type Ref } from 'vue'
import { sidewaysSwipe } from './sidewaysSwipe'

interface ListTab {
  /** Tells the tabs apart, too. */
  title: string
  /** Missing where a tab shows something else. */
  list?: { rows: Ref<unknown[]>; loading?: Ref<boolean>; loaded?: Ref<boolean>; refresh(): Promise<unknown> }
}

/**
 * Lists in tabs, of which one shows. Each asks for its first page when it comes up empty; a swipe to the side turns to
 * the next. Tabs may come and go: the current one stays, wherever it stands then; when it goes, the first shows.
 * `emptyStays`: what came back empty isn't asked again by a visit. `first`: the tab that shows at the start.
 */
export function useTabbedLists<Tab extends ListTab>(
  tabs: MaybeRefOrGetter<readonly Tab[]>,
  { emptyStays = false, first = 0 } = {},
) {
  const titles = computed(() => toValue(tabs).map(({ title }) => title))
  const currentTitle = ref(titles.value[first])
  const current = computed({
    get: () => Math.max(titles.value.indexOf(currentTitle.value!), 0),
    set: (index) => void (currentTitle.value = titles.value[index]),
  })
  const tab = computed(() => toValue(tabs)[current.value]!)
  const refresh = () => tab.value.list?.refresh()

  watch(
    () => tab.value.title,
    (title) => {
      // A tab that went and comes back doesn't take the screen from the one that shows by now.
      currentTitle.value = title
      // A first page that is on its way isn't asked for again: that would make it later.
      const { list } = tab.value
      if (!list || list.rows.value.length || list.loading?.value) return
      if (!emptyStays || !list.loaded?.value) void list.refresh()
    },
    { immediate: true },
  )

  const swiping = sidewaysSwipe((step) => {
    if (titles.value[current.value + step]) current.value += step
  })

  return { titles, current, tab, refresh, swiping }
}
