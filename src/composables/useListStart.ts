import { watch, type Ref, type WatchSource } from 'vue'

/**
 * Where the tabs of a section have stuck at the top, the next list starts beneath them, not where the last one was left.
 */
export function useListStart(section: Ref<HTMLElement | undefined>, current: WatchSource) {
  function showStart() {
    const view = section.value!.closest('.pellu-scroll-view')!
    const above = view.getBoundingClientRect().top - section.value!.getBoundingClientRect().top
    if (above > 0) view.scrollTop -= above
  }
  watch(current, showStart, { flush: 'post' })
}
