import { markRaw, shallowReactive, shallowRef, type Component } from 'vue'
import { onAppEvent } from '../events'
import { pagePath, pageQuery, type PagePath } from './address'
import { createChannel, type PageChannel } from './channel'

export type Animation = 'zoom-out' | 'zoom-fade-out' | 'slide-in-right' | 'none'

export interface Motion {
  animation: Animation
  duration: number
}

export interface PageRoute {
  path: PagePath
  title: string
  tab: boolean
  motion: Motion
  /** What shows while the page is on its way; the app's ground when missing. */
  background?: string
  /** A swipe from the screen's edge doesn't close it. */
  staysOnSwipe?: boolean
  /** Loads the page's component. */
  load: () => Promise<Component>
}

/** A page at its place in the history. The same address can be open several times. */
export interface PageEntry {
  id: string
  /** Another one when the page is built anew at its old place. */
  key: number
  address: string
  path: PagePath
  query: Record<string, string>
  route: PageRoute
  motion: Motion
  /** This page's end of the line to its opener, and the opener's end. */
  toOpener: PageChannel
  toPage: PageChannel
  /** Asked, newest first, before the page is left backwards; true holds the page. */
  backGuards: BackGuard[]
  /** Somebody has typed something there. */
  isWrittenOn?: boolean
}

/** Answers at once: a guard that wants to ask the user holds the page, asks, and goes back by code later. */
export type BackGuard = (by: 'user' | 'code') => boolean

/** Bottom to top. Never empty once the app has started. */
export const stack = shallowReactive<PageEntry[]>([])

/** The tab pages that were opened: they stay alive beneath everything. */
export const tabs = shallowReactive(new Map<string, PageEntry>())

/** The id of the page that covers the ones below it whole: its opening motion has ended. */
export const coveringPage = shallowRef<string>()

/** The page that a tap has led back to; the finger that tapped may come down on it once more. */
export const returnedTo = shallowRef<{ page?: PageEntry }>({})

export const topPage = () => stack[stack.length - 1]

/** The full path of the page on top as it was opened, query included; "" when there is none. */
export const getCurrentPagePath = () => topPage()?.address ?? ''

/** Whether closing the page on top could cost somebody what they have typed. */
export const isWrittenOn = () => topPage()?.isWrittenOn === true

/** The same for all pages that are open. */
export const isAnythingWritten = () => stack.some((page) => page.isWrittenOn)

/** The full path of the page that going back leads to. */
export const addressBelow = () => stack[stack.length - 2]?.address

/** For what goes on when its page has been left: tells later whether the page on top now is still open, also beneath others. */
export function followTopPage() {
  const page = topPage()
  return () => !page || stack.includes(page)
}

/** Also beneath others. */
export const isPageOpen = (address: string) => stack.some((page) => page.address === address)

let findRoute: (path: string) => PageRoute | undefined = () => undefined

export const useRoutes = (lookup: typeof findRoute) => void (findRoute = lookup)

export function routeOf(path: string) {
  const route = findRoute(pagePath(path))
  if (!route) throw new Error(`There is no page "${path}"`)
  return route
}

let lastKey = 0
const run = Date.now().toString(36)

export function createEntry(address: string, motion?: Motion, id?: string): PageEntry {
  const key = ++lastKey
  const route = routeOf(address)
  const { opener, page } = createChannel()
  return markRaw({
    id: id ?? `${run}-${key}`,
    key,
    address,
    path: route.path,
    query: pageQuery(address),
    route,
    motion: motion ?? route.motion,
    toOpener: page,
    toPage: opener,
    backGuards: [],
  })
}

/** The kept-alive tab page, or a new one. */
export function tabEntry(address: string, id?: string) {
  const path = pagePath(address)
  const known = tabs.get(path)
  if (known) return known
  const entry = createEntry(path, undefined, id)
  tabs.set(path, entry)
  return entry
}

// What the tab pages show is the former user's. The one in the stack is built anew when it is next seen.
onAppEvent('logout', () => {
  tabs.clear()
  const lowest = stack[0]
  if (lowest?.route.tab) stack[0] = tabEntry(lowest.address, lowest.id)
})
