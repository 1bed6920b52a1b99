import { onScopeDispose, ref, watch } from 'vue'

/** Fill a screen. */
const firstCards = 6
/** More of them take longer than a frame on a slow phone. */
const cardsPerFrame = 2

/** How many of the cards are drawn: the first ones at once, those of the next pages a few in each frame. */
export function drawnSoFar(total: () => number) {
  const drawn = ref(Math.min(total(), firstCards))
  let frame = 0

  function drawMore() {
    drawn.value = Math.min(total(), Math.max(firstCards, drawn.value + cardsPerFrame))
    frame = drawn.value < total() ? requestAnimationFrame(drawMore) : 0
  }
  watch(
    total,
    (count) => {
      drawn.value = Math.min(count, Math.max(firstCards, drawn.value))
      if (!frame && drawn.value < count) frame = requestAnimationFrame(drawMore)
    },
    { immediate: true, flush: 'sync' },
  )
  onScopeDispose(() => cancelAnimationFrame(frame))

  return drawn
}
