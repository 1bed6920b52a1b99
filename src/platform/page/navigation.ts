import { pageAddress, pagePath, type PageAddress, type PagePath, type PageQuery } from './address'
import { createQueue } from '../createQueue'
import { leaveField } from '../keyboard'
import { dismissQuestion, dropOverlays } from '../messages'
import { followBackKey } from './backKey'
import {
  addressFromBar,
  beginHistory,
  currentPages,
  forgetRecords,
  isLeaving,
  moveHistoryTo,
  onUserMove,
  pushHistory,
  replaceHistory,
  shownAddress,
} from './browserHistory'
import type { PageChannel } from './channel'
import { coveringPage, createEntry, returnedTo, routeOf, stack, tabEntry, tabs, topPage } from './stack'
import type { Animation, Motion, PageEntry } from './stack'

export interface OpenOptions {
  animation?: Animation
  duration?: number
  /** Listeners for what the opened page reports back. */
  events?: Record<string, (payload: never) => void>
}

type MotionRule = (path: string, asked: Motion | undefined) => Motion | undefined

let motionOf: MotionRule = (_, asked) => asked

/** A rule of the whole app: may replace the motion that an opening asks for. */
export const setMotionRule = (rule: MotionRule) => void (motionOf = rule)

/** One navigation after the other, so that push, back, push ends where the user meant. */
const inTurn = createQueue()

/** A navigation by the app. Who wanted to leave and had nowhere to go is still here, one step too far back. */
const navigateInTurn = <Result>(navigate: () => Result | Promise<Result>): Promise<Result> =>
  inTurn(async () => {
    if (isLeaving()) await moveHistoryTo(stack.length)
    return navigate()
  })

const askedMotion = (options: OpenOptions): Motion | undefined =>
  options.animation && { animation: options.animation, duration: options.duration ?? 260 }

/** Opens a page on top of the stack. Resolves with the line to it; rejects when there is no such page. */
export function openPage(path: PageAddress, query?: PageQuery, options: OpenOptions = {}): Promise<PageChannel> {
  return navigateInTurn(() => {
    const address = pageAddress(path, query)
    if (routeOf(address).tab) throw new Error(`"${path}" is a tab page: switch to it`)
    const entry = createEntry(address, motionOf(pagePath(address), askedMotion(options)))
    for (const [event, listener] of Object.entries(options.events ?? {})) entry.toPage.on(event, listener)
    leaveField()
    stack.push(entry)
    pushHistory(stack)
    return entry.toPage
  })
}

/** Puts a page in the place of the one on top; a tab page is switched to instead. */
export function replacePage(path: PageAddress, query?: PageQuery, options: OpenOptions = {}): Promise<void> {
  const address = pageAddress(path, query)
  return navigateInTurn(async () => {
    if (routeOf(address).tab) return showTab(address)
    const entry = createEntry(address, motionOf(pagePath(address), askedMotion(options)))
    leaveField()
    const replaced = stack.pop()
    if (replaced?.route.tab) tabs.delete(replaced.path)
    stack.push(entry)
    replaceHistory(stack)
  })
}

/** Closes everything, tab pages too, and starts again on one page. Nothing of before can be reached by "forward". */
export function relaunch(path: PageAddress, query?: PageQuery): Promise<void> {
  const address = pageAddress(path, query)
  return navigateInTurn(async () => {
    const route = routeOf(address)
    await moveHistoryTo(0)
    forgetRecords()
    leaveField()
    tabs.clear()
    stack.splice(0, stack.length, route.tab ? tabEntry(address) : createEntry(address))
    pushHistory(stack)
  })
}

/** Closes every page above the tabs and shows one of them as it was left. */
export const switchTab = (path: PagePath): Promise<void> => navigateInTurn(() => showTab(path))

async function showTab(path: string) {
  const entry = tabEntry(path)
  await moveHistoryTo(1)
  leaveField()
  stack.splice(0, stack.length, entry)
  replaceHistory(stack)
}

/**
 * For an address from outside, which nobody has checked: opens its page by whatever way its kind needs, tab pages by
 * switching, all others on top. Throws when there is no such page.
 */
export const openRoute = (address: string, query?: PageQuery): Promise<unknown> =>
  routeOf(address).tab ? switchTab(pagePath(address) as PagePath) : openPage(address as PageAddress, query)

/**
 * Goes back, stopping at the lowest page. With nothing beneath it goes to the home tab.
 * Resolves with false when the page held itself.
 */
export const goBack = (pages = 1): Promise<boolean> =>
  navigateInTurn(async () => {
    if (isHeld('code')) return false
    const steps = Math.min(pages, stack.length - 1)
    if (!steps) {
      if (!topPage()?.route.tab) await showTab(homePath)
      return true
    }
    await closePages(steps)
    return true
  })

/** Back to the nearest open page with one of these paths; false when none is open. */
export function goBackTo(...paths: PagePath[]): Promise<boolean> {
  for (let steps = 1; steps < stack.length; steps++) {
    if (paths.includes(stack[stack.length - 1 - steps]!.path)) return goBack(steps)
  }
  return Promise.resolve(false)
}

/** Closes the page on top and those right beneath it that are no more, either; with none left it goes to the home tab. */
export function goBackPast(isGone: (page: Pick<PageEntry, 'path' | 'query'>) => boolean): Promise<unknown> {
  let steps = 1
  while (steps < stack.length && isGone(stack[stack.length - 1 - steps]!)) steps++
  return steps < stack.length ? goBack(steps) : switchTab(homePath as PagePath)
}

/** The user's back: the bar's arrow and the phone's key. Resolves with false when the app itself should be left. */
export async function pressBack(): Promise<boolean> {
  if (isHeld('user')) return true
  if (stack.length === 1 && topPage()?.route.tab) return false
  await navigateInTurn(async () => {
    if (stack.length === 1) return showTab(homePath)
    await closePages(1)
  })
  return true
}

let homePath = ''

/** Builds the stack from the address bar and follows the browser's buttons from then on. */
export function startNavigation(entryPath: string) {
  homePath = entryPath
  stack.splice(0, stack.length, ...restoredPages())
  beginHistory(stack)
  onUserMove(() => void inTurn(followBrowser))
  if (__PHONE__) void followBackKey(pressBack)
}

function restoredPages(): PageEntry[] {
  const address = addressFromBar()
  const pages = currentPages()
  try {
    if (pages.length && shownAddress(pages[pages.length - 1]!.address) === address) return pages.map(restored)
    if (address) return [restored({ address })]
  } catch (error) {
    console.warn('The address leads to no page', error)
  }
  return [tabEntry(homePath)]
}

const restored = ({ id, address }: { id?: string; address: string }) =>
  routeOf(address).tab ? tabEntry(address, id) : createEntry(address, { animation: 'none', duration: 0 }, id)

async function followBrowser() {
  if (isLeaving()) {
    if (isHeld('user')) return moveHistoryTo(stack.length)
    return topPage()?.route.tab ? history.go(-1) : showTab(homePath)
  }
  const pages = currentPages()
  if (!pages.length) return followTypedAddress()
  const kept = pages.filter((page, index) => stack[index]?.id === page.id).length
  const isBack = kept === pages.length && kept < stack.length
  if (isBack) {
    const steps = stack.length - kept
    if (isHeld('user')) return moveHistoryTo(stack.length)
    return dropPages(steps)
  }
  leaveField()
  stack.splice(kept, stack.length - kept, ...pages.slice(kept).map(restored))
}

/** Somebody typed or followed an address: the browser has made a history entry for it already. */
function followTypedAddress() {
  const address = addressFromBar()
  try {
    if (routeOf(address).tab) stack.splice(0, stack.length, tabEntry(address))
    else stack.push(createEntry(address))
  } catch (error) {
    console.warn('The address leads to no page', error)
  }
  replaceHistory(stack)
}

async function closePages(count: number) {
  await moveHistoryTo(stack.length - count)
  dropPages(count)
  returnedTo.value = { page: topPage() }
  // The browser may remember another page there, from before its forward button was used.
  replaceHistory(stack)
}

function dropPages(count: number) {
  leaveField()
  dropOverlays()
  stack.splice(stack.length - count, count)
  coveringPage.value = topPage()?.id
}

/** The user's back first closes an open question, then asks the page and whatever is open on it. */
const isHeld = (by: 'user' | 'code') =>
  (by === 'user' && dismissQuestion()) || [...(topPage()?.backGuards ?? [])].reverse().some((guard) => guard(by))
