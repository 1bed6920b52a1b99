import { inject, provide, ref, watch, type InjectionKey, type Ref, type WatchSource } from 'vue'
import { growingTexts, topOf } from './growingTexts'

interface Holder {
  hold: () => void
  follow: ReturnType<typeof growingTexts>['follow']
}
const holderKey: InjectionKey<Holder> = Symbol('holder')

/** In px: so close to its top a view may be pulled down, and shows what comes in there. */
const slack = 2

/**
 * For a view that scrolls: answers what to call when something in it is about to be drawn anew, so that what is read stays
 * where it is. Not while the view `isGliding` by itself: that would end it.
 */
export function provideHeldPlace(view: Readonly<Ref<HTMLElement | undefined>>, isGliding: () => boolean) {
  // Most browsers do it by themselves, and both together would move twice. iPhones leave it to the page.
  if (CSS.supports('overflow-anchor', 'auto')) return () => undefined
  let restore: (() => void) | undefined
  const holds = ref(0)

  const { follow, measure } = growingTexts(view, makeUpForGrowth)
  function makeUpForGrowth() {
    const way = measure()
    if (Math.abs(way) >= 1 && view.value!.scrollTop > slack && !isGliding()) view.value!.scrollTop += way
  }

  function hold() {
    if (restore || !view.value || view.value.scrollTop <= slack || isGliding()) return
    // What has grown since the last frame has moved everything already.
    makeUpForGrowth()
    restore = holdPlace(view.value)
    holds.value++
  }
  watch(
    holds,
    () => {
      restore?.()
      restore = undefined
      // What has grown in this is made up for by now.
      measure()
    },
    { flush: 'post' },
  )
  provide(holderKey, { hold, follow })
  return hold
}

/** For a list that may grow above what is read of it. `source` tells of each change. */
export function useHeldPlace(source: WatchSource<unknown>) {
  const hold = inject(holderKey, undefined)?.hold
  // At once: the rows may be drawn by a component whose turn comes before this one's.
  if (hold) watch(source, hold, { flush: 'sync' })
}

/** For a text that grows while nothing is drawn anew: its pictures come late. */
export function useHeldGrowth(text: Readonly<Ref<HTMLElement | undefined>>) {
  const follow = inject(holderKey, undefined)?.follow
  if (follow) watch(text, (now, _, onEnd) => now && onEnd(follow(now)), { flush: 'post' })
}

/** Remembers where everything in view stands; the answer scrolls the first of it that is left back to its place. */
function holdPlace(view: HTMLElement) {
  const { scrollTop } = view
  const places = [...partsInView(view, view.getBoundingClientRect())].map((part) => ({ part, top: topOf(part) }))
  // What stands elsewhere by now, as a chat that has moved up to the top, must not take the reader along.
  const moves = new MutationObserver(() => undefined)
  moves.observe(view, { childList: true, subtree: true })

  return () => {
    const moved = moves.takeRecords().flatMap(({ removedNodes }) => [...removedNodes])
    moves.disconnect()
    // The change has a place of its own to show.
    if (view.scrollTop !== scrollTop) return
    const held = places.find(({ part }) => part.getClientRects().length && !moved.some((node) => node.contains(part)))
    const way = held ? topOf(held.part) - held.top : 0
    // Even a scroll to the same place would stop a list that still runs.
    if (Math.abs(way) >= 1) view.scrollTop += way
  }
}

/** From top to bottom, each as large as it fits below the upper edge. What sticks there while the rest scrolls tells nothing. */
function* partsInView(parent: Element, view: DOMRect): Generator<Element, boolean> {
  let hasAny = false
  for (const child of parent.children) {
    const { top, bottom } = child.getBoundingClientRect()
    // A child may leave its place to what stands in it.
    if (!bottom && getComputedStyle(child).display === 'contents') {
      hasAny = (yield* partsInView(child, view)) || hasAny
      continue
    }
    if (bottom <= Math.max(top, view.top) || top >= view.bottom) continue
    if (!/static|relative/.test(getComputedStyle(child).position)) continue
    hasAny = true
    if (top >= view.top || !(yield* partsInView(child, view))) yield child
  }
  return hasAny
}
