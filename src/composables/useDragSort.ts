import { computed, onScopeDispose, shallowRef } from 'vue'
import { takeFinger } from '@/platform/page'
import { vibrateShort } from '@/platform/vibration'

interface Drag {
  from: number
  to: number
  /** How far the item has moved, in px. */
  offset: number
}

interface DragSortOptions {
  count: () => number
  /** From one item to the next, in px: items that are sorted are equally large. */
  pitch: () => number
  /** Across for a strip, down for a list. */
  axis?: 'x' | 'y'
  /** How long a finger rests, in ms, before it picks an item up: until then it scrolls. A handle needs no wait. */
  hold?: number
  /** What scrolls beneath the items; near its edges it goes on by itself. */
  scroller?: () => HTMLElement | undefined
  drop: (from: number, to: number) => unknown
}

const edge = 70
const pace = 8
/** What moves farther, in px, before the wait is over has not meant to pick anything up. */
const slack = 10

/** Sorting by hand. The list itself stays as it is until `drop`; the items only look moved. */
export function useDragSort({ count, pitch, axis = 'y', hold = 0, scroller, drop }: DragSortOptions) {
  const drag = shallowRef<Drag>()
  const sides = axis === 'y' ? (['top', 'bottom', 'scrollTop'] as const) : (['left', 'right', 'scrollLeft'] as const)
  const [near, far, scrollSide] = sides
  const pointOf = ({ clientX, clientY }: PointerEvent) => (axis === 'y' ? clientY : clientX)
  const scrolled = () => scroller?.()?.[scrollSide] ?? 0

  let start = { point: 0, scroll: 0 }
  /** Taken before anything makes room: from then on the items only look as if they stood further apart. */
  let step = 0
  let finger = 0
  let frame = 0
  let wait: ReturnType<typeof setTimeout> | undefined

  function follow() {
    if (!drag.value) return
    const { from } = drag.value
    // Beyond the ends it would make the list longer, which would scroll on into nothing.
    const distance = finger - start.point + scrolled() - start.scroll
    const offset = Math.min(Math.max(distance, -from * step), (count() - 1 - from) * step)
    drag.value = { from, to: from + Math.round(offset / step), offset }
  }

  function scrollAtEdge() {
    frame = requestAnimationFrame(scrollAtEdge)
    const view = scroller?.()
    if (!view) return
    const box = view.getBoundingClientRect()
    const way = finger < box[near] + edge ? -pace : finger > box[far] - edge ? pace : 0
    if (!way) return
    const before = view[scrollSide]
    view[scrollSide] += way
    if (view[scrollSide] !== before) follow()
  }

  function pickUp(index: number) {
    start = { point: finger, scroll: scrolled() }
    step = pitch()
    drag.value = { from: index, to: index, offset: 0 }
    void vibrateShort()
    takeFinger()
    scrollAtEdge()
  }

  function end(isDropped: boolean) {
    clearTimeout(wait)
    cancelAnimationFrame(frame)
    const done = drag.value
    drag.value = undefined
    if (isDropped && done && done.to !== done.from) drop(done.from, done.to)
  }
  onScopeDispose(() => end(false))

  /** Listeners of an item, or of its handle. A browser that begins to scroll cancels the pointer by itself. */
  const handle = (index: number) => ({
    pointerdown(event: PointerEvent) {
      end(false)
      finger = pointOf(event)
      start = { point: finger, scroll: 0 }
      ;(event.currentTarget as HTMLElement).setPointerCapture(event.pointerId)
      if (hold) wait = setTimeout(pickUp, hold, index)
      else pickUp(index)
    },
    pointermove(event: PointerEvent) {
      finger = pointOf(event)
      if (drag.value) follow()
      else if (Math.abs(finger - start.point) > slack) clearTimeout(wait)
    },
    pointerup: () => end(true),
    pointercancel: () => end(false),
    // Must be there before the touch, or iPhones scroll on while something is dragged.
    touchmove: (event: TouchEvent) => drag.value && event.cancelable && event.preventDefault(),
    contextmenu: (event: Event) => event.preventDefault(),
  })

  /** How an item looks while one is on its way. */
  function itemStyle(index: number) {
    if (!drag.value) return undefined
    const { from, to, offset } = drag.value
    const move = (distance: number) => `translate${axis.toUpperCase()}(${distance}px)`
    if (index === from) {
      return { transform: move(offset), transition: 'none', zIndex: 1, position: 'relative' as const }
    }
    const makesRoom = index > from && index <= to ? -1 : index < from && index >= to ? 1 : 0
    return { transform: move(makesRoom * step), transition: 'transform 0.18s' }
  }

  return { dragged: computed(() => drag.value?.from), handle, itemStyle }
}

/** The list with one item taken out and put in at another place. */
export function moved<Item>(items: readonly Item[], from: number, to: number) {
  const rest = items.filter((_, index) => index !== from)
  rest.splice(to, 0, items[from]!)
  return rest
}
