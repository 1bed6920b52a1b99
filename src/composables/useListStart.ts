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
  // While the last list still stands there: once a shorter one had cut the way off, browsers would scroll back down as
  // soon as there is room again.
  watch(current, showStart, { flush: 'pre' })
}
