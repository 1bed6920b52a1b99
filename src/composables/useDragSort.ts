import { computed, onScopeDispose, shallowRef } from 'vue'
import { vibrateShort } from '@/platform/vibration'

interface Drag {
  from: number
  to: number
  /** How far the row has moved, in px. */
  offset: number
}

export interface DragSortOptions {
  count: () => number
  /** From one row to the next, in px: rows that are sorted are equally high. */
  pitch: () => number
  /** What scrolls beneath the rows; near its edges it goes on by itself. */
  scroller?: () => HTMLElement | undefined
  drop: (from: number, to: number) => unknown
}

const edge = 70
const pace = 8

/** Sorting rows by a handle. The list itself stays as it is until `drop`; the rows only look moved. */
export function useDragSort({ count, pitch, scroller, drop }: DragSortOptions) {
  const drag = shallowRef<Drag>()
  let start = { y: 0, scroll: 0 }
  let finger = 0
  let frame = 0
  const scrolled = () => scroller?.()?.scrollTop ?? 0

  function follow() {
    if (!drag.value) return
    const offset = finger - start.y + scrolled() - start.scroll
    const to = Math.min(Math.max(drag.value.from + Math.round(offset / pitch()), 0), count() - 1)
    drag.value = { ...drag.value, offset, to }
  }

  function scrollAtEdge() {
    frame = requestAnimationFrame(scrollAtEdge)
    const view = scroller?.()
    if (!view) return
    const { top, bottom } = view.getBoundingClientRect()
    const step = finger < top + edge ? -pace : finger > bottom - edge ? pace : 0
    if (!step) return
    const before = view.scrollTop
    view.scrollTop += step
    if (view.scrollTop !== before) follow()
  }

  function take(index: number, { clientY, currentTarget, pointerId }: PointerEvent) {
    ;(currentTarget as HTMLElement).setPointerCapture(pointerId)
    start = { y: clientY, scroll: scrolled() }
    finger = clientY
    drag.value = { from: index, to: index, offset: 0 }
    void vibrateShort()
    scrollAtEdge()
  }

  function end(isDropped: boolean) {
    cancelAnimationFrame(frame)
    const done = drag.value
    drag.value = undefined
    if (isDropped && done && done.to !== done.from) drop(done.from, done.to)
  }
  onScopeDispose(() => end(false))

  /** Listeners of a row's handle; it needs `touch-action: none`, so that only a drag holds back the scrolling. */
  const handle = (index: number) => ({
    pointerdown: (event: PointerEvent) => take(index, event),
    pointermove({ clientY }: PointerEvent) {
      finger = clientY
      follow()
    },
    pointerup: () => end(true),
    pointercancel: () => end(false),
  })

  /** How a row looks while one is on its way. */
  function rowStyle(index: number) {
    if (!drag.value) return undefined
    const { from, to, offset } = drag.value
    if (index === from) return { transform: `translateY(${offset}px)`, zIndex: 1, position: 'relative' as const }
    const makesRoom = index > from && index <= to ? -1 : index < from && index >= to ? 1 : 0
    return { transform: makesRoom ? `translateY(${makesRoom * pitch()}px)` : '', transition: 'transform 0.18s' }
  }

  return { dragged: computed(() => drag.value?.from), handle, rowStyle }
}
