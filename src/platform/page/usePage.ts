import { hasInjectionContext, inject, onMounted, onScopeDispose, watch, type InjectionKey, type Ref } from 'vue'
import { appShown } from '../app'
import { pressBack } from './navigation'
import { coveringPage, stack, topPage, type BackGuard, type PageEntry } from './stack'

export interface PageHandle {
  entry: PageEntry
  /** On top of the stack, with the app in the foreground. */
  shown: Readonly<Ref<boolean>>
  /** The page's own element; popups are drawn into it. */
  element: Readonly<Ref<HTMLElement | undefined>>
  /** What to ask for again once the user has asked for more of the page than it shows. */
  retries: Set<() => unknown>
}

export const pageKey: InjectionKey<PageHandle> = Symbol('page')

/** The page that the calling component stands on. */
export function usePage() {
  const page = inject(pageKey)
  if (!page) throw new Error('usePage was called outside a page')
  const { entry } = page
  return {
    path: entry.path,
    address: entry.address,
    title: entry.route.title,
    query: entry.query,
    /** The line to whoever opened this page. */
    opener: entry.toOpener,
    element: page.element,
    shown: page.shown,
    /** False when the user has gone on by now: what the page began must then not move another one. */
    isOnTop: () => topPage() === entry,
    /** For a page that knows better than its keyboard's input whether closing it could cost somebody what they have written. */
    setWrittenOn: (isWrittenOn: boolean) => void (entry.isWrittenOn = isWrittenOn),
    /** Where going back leads. */
    pathBelow: () => stack[stack.indexOf(entry) - 1]?.path,
    /** Opened from outside: there is nothing to go back to. */
    isLowest: () => stack[0] === entry,
    /** The user's back, as the bar's arrow sends it. */
    back: pressBack,
    /** Draws the page below again, for a page that shrinks or flies away before it closes. */
    showPageBelow: () => void (coveringPage.value = undefined),
  }
}

/** Whether somebody sees the page that calls it; outside a page, the app. */
export const usePageShown = (): Readonly<Ref<boolean>> =>
  (hasInjectionContext() && inject(pageKey, undefined)?.shown) || appShown

/** Each time the page comes to the front: when it opens (`returning` false), when it is uncovered, when the app returns. */
export function onPageShow(show: (event: { returning: boolean }) => void) {
  const { shown } = inject(pageKey)!
  let returning = false
  const tell = () => {
    show({ returning })
    returning = true
  }
  let mounted = false
  onMounted(() => {
    mounted = true
    if (shown.value) tell()
  })
  watch(shown, (now) => now && mounted && tell())
}

/** Each time the page is covered or the app leaves the foreground. Closing a page is `onUnmounted`. */
export function onPageHide(hide: () => void) {
  const { shown } = inject(pageKey)!
  watch(shown, (now) => now || hide())
}

/**
 * Called with "重新加载" anywhere on the page, and when it is pulled down: what fails without a word has no button of its
 * own. Outside a page nobody asks.
 */
export function onPageRetry(retry: () => unknown) {
  const retries = hasInjectionContext() && inject(pageKey, undefined)?.retries
  if (!retries) return
  retries.add(retry)
  onScopeDispose(() => retries.delete(retry))
}

/** Lets everything on the page that has failed be asked for again. */
export function usePageRetry() {
  const page = inject(pageKey, undefined)
  return () => page?.retries.forEach((retry) => void retry())
}

/** Asked before the page is left backwards; return true to hold it. */
export function onBackPress(guard: BackGuard) {
  const { backGuards } = inject(pageKey)!.entry
  backGuards.push(guard)
  onScopeDispose(() => backGuards.splice(backGuards.indexOf(guard), 1))
}

/** While something is open on the page, the user's back closes that instead; what opened last goes first. */
export function holdBackWhile(isOpen: () => boolean, close: () => void) {
  const { backGuards } = inject(pageKey)!.entry
  const holdBack: BackGuard = (by) => {
    if (by === 'user') close()
    return by === 'user'
  }
  const release = () => backGuards.includes(holdBack) && backGuards.splice(backGuards.indexOf(holdBack), 1)
  watch(isOpen, (open) => (open ? backGuards.push(holdBack) : release()), { immediate: true, flush: 'sync' })
  onScopeDispose(release)
}

/** In a browser: asks before the app is reloaded or closed while there is something to lose. */
export function guardUnload(isNeeded: () => boolean) {
  const ask = (event: BeforeUnloadEvent) => {
    if (!isNeeded()) return
    event.preventDefault()
    // Chrome before 119 asks only for this.
    event.returnValue = true
  }
  addEventListener('beforeunload', ask)
  onScopeDispose(() => removeEventListener('beforeunload', ask))
}
