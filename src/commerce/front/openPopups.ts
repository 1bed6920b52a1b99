import { computed, onScopeDispose, ref, watch, type Ref } from 'vue'
import { usePage } from '@/platform/page'

/** How many popups are open on the pages of one kind of shop: its bar is hidden while there is one. */
export function countPopups() {
  const count = ref(0)
  const add = (open: boolean) => void (count.value += open ? 1 : -1)

  /** Counts a popup while its page shows: one left open beneath another page hides no bar there. */
  function track(isOpen: Readonly<Ref<boolean>>) {
    const { shown } = usePage()
    const counts = computed(() => isOpen.value && shown.value)
    watch(counts, add, { flush: 'sync' })
    onScopeDispose(() => counts.value && add(false))
  }

  return { count, track }
}

export type OpenPopups = ReturnType<typeof countPopups>
