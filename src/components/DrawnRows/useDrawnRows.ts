import { computed, ref, watch } from 'vue'
import type { PagedList, usePagedList } from '@/composables/usePagedList'
import { sameId, type Id } from '@/utils/sameId'

const atOnce = 2
const perStep = 10

/**
 * Draws the rows of a list as far as somebody scrolls, and one with each frame: on a cheap phone a whole page at once
 * holds up the finger, and all that were there before hold up the tab that brings them back. `drawnList` is what
 * `LoadMore` takes: its end is that of what is drawn.
 */
export function useDrawnRows<Row extends object>(list: ReturnType<typeof usePagedList<Row>>) {
  const count = ref(atOnce)
  const isDrawing = ref(false)
  const total = () => list.rows.value.length
  const hasAll = computed(() => count.value >= total())

  async function draw() {
    if (isDrawing.value) return
    isDrawing.value = true
    for (let left = perStep; left > 0 && !hasAll.value; left--) {
      await new Promise(requestAnimationFrame)
      count.value++
    }
    isDrawing.value = false
  }

  void draw()
  // What comes to an end that can be seen shows by itself.
  watch(total, (now, before) => void (now > before && count.value >= before && draw()))

  function more() {
    if (!hasAll.value) return draw()
    count.value = Math.max(total(), atOnce)
    return list.more()
  }

  /** All up to this row, at once. */
  function drawThrough(id: Id) {
    const at = list.rows.value.findIndex((row) => sameId(list.keyOf(row), id))
    count.value = Math.max(count.value, at + 1)
  }

  const drawnList: PagedList = {
    state: list.state,
    loading: computed(() => isDrawing.value || list.loading.value),
    finished: computed(() => hasAll.value && list.finished.value),
    failed: computed(() => hasAll.value && list.failed.value),
    reason: list.reason,
    more,
  }
  return { drawn: computed(() => list.rows.value.slice(0, count.value)), drawnList, drawThrough }
}
