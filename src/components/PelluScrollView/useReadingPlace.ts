import { onScopeDispose, type Ref } from 'vue'

/** How long a glide may rest before it counts as stopped, ms. */
const rest = 100

/** Where somebody reads in a view that scrolls, and the way back to its top. */
export function useReadingPlace(view: Readonly<Ref<HTMLElement | undefined>>) {
  /** The highest place since the last refresh was asked for, px: a tap on the tab bar glides up first. */
  let highest = 0
  /** Another list has taken its turn since: what comes for the former one moves nobody. */
  let hasTurned = false
  /** On its way to the top, until a finger or a way down ends it. */
  let isGliding = false
  let glideTimer: ReturnType<typeof setTimeout> | undefined

  function start() {
    highest = view.value?.scrollTop ?? 0
    hasTurned = false
  }

  /** By more than a screen. */
  function hasReadOn() {
    if (hasTurned || !view.value) return false
    return view.value.scrollTop - highest > view.value.clientHeight
  }

  function stopGliding() {
    isGliding = false
    clearTimeout(glideTimer)
  }
  onScopeDispose(stopGliding)

  /** Glides up from nearby; from far down it would take long and load every picture on its way. */
  function scrollToTop() {
    if (!view.value) return
    // Whoever goes back to the start wants to see what is new, also while an earlier refresh is under way.
    start()
    isGliding = highest > 0 && highest < 4 * view.value.clientHeight
    view.value.scrollTo({ top: 0, behavior: isGliding ? 'smooth' : 'auto' })
  }

  function follow(scrollTop: number) {
    highest = Math.min(highest, scrollTop)
    clearTimeout(glideTimer)
    if (scrollTop <= 0 || scrollTop > highest) isGliding = false
    // Where a list grows shorter under it, an iPhone stops halfway.
    if (isGliding) glideTimer = setTimeout(scrollToTop, rest)
  }

  /** For another list that takes its turn in the same view. */
  function turnTo(top: number) {
    hasTurned = true
    stopGliding()
    view.value?.scrollTo(0, top)
  }

  return { start, hasReadOn, isGliding: () => isGliding, stopGliding, scrollToTop, follow, turnTo }
}
