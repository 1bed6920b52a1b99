import { onScopeDispose, ref, watch } from 'vue'

/** Fill a screen. */
const firstCards = 6

/** How many of the cards are drawn: the first ones at once, those of the next pages one with every other frame. */
export function drawnSoFar(total: () => number) {
  const drawn = ref(Math.min(total(), firstCards))
  let frame = 0

  function drawNext() {
    drawn.value = Math.min(total(), Math.max(firstCards, drawn.value + 1))
    frame = drawn.value < total() ? requestAnimationFrame(rest) : 0
  }
  /** The browser lays a card out a frame later. On a slow phone that frame has no time for the next one. */
  const rest = () => void (frame = requestAnimationFrame(drawNext))

  watch(
    total,
    (count) => {
      drawn.value = Math.min(count, Math.max(firstCards, drawn.value))
      if (!frame && drawn.value < count) frame = requestAnimationFrame(drawNext)
    },
    { immediate: true, flush: 'sync' },
  )
  onScopeDispose(() => cancelAnimationFrame(frame))

  return drawn
}
