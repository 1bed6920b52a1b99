import { tabMemory } from '../storage/tabMemory'
import { pageAddress, pagePath, pageQuery, type PagePath } from './address'
import type { PageEntry } from './stack'

/** What each entry of the browser's history remembers: the whole stack as it was, so that a reload can restore it. */
interface Remembered {
  pages: { id: string; address: string }[]
  /** How often this tab had been relaunched by then. */
  launch: number
}

const launchKey = 'launch'
const launch = () => Number(tabMemory.get(launchKey))

/**
 * Makes the browser's entries so far forget the records that their pages were handed. After a sign-out "back" may reach
 * them, when the app was opened twice in one tab.
 */
export const forgetRecords = () => tabMemory.set(launchKey, `${launch() + 1}`)

const remembered = (stack: readonly PageEntry[]): Remembered => ({
  pages: stack.map(({ id, address }) => ({ id, address })),
  launch: launch(),
})

/**
 * Without the record that a page was handed, such as somebody's name and street, also in an address to go on to: browsers
 * list what they have shown. The record comes back from what the entry remembers.
 */
export function shownAddress(address: string): string {
  const { data: _, ...query } = pageQuery(address)
  const shown = Object.entries(query).map(([key, value]) => [
    key,
    value.startsWith('/pages/') ? shownAddress(value) : value,
  ])
  return pageAddress(pagePath(address) as PagePath, Object.fromEntries(shown))
}

const addressBar = (stack: readonly PageEntry[]) => `#${shownAddress(stack[stack.length - 1]?.address ?? '')}`

const currentEntry = () => history.state as Remembered | null

export function currentPages() {
  const entry = currentEntry()
  const pages = entry?.pages ?? []
  if (entry?.launch === launch()) return pages
  return pages.map(({ id, address }) => ({ id, address: shownAddress(address) }))
}

export const addressFromBar = () => location.hash.slice(1)

/** Beneath the lowest page lies an entry without pages: the browser's back passes it on its way out of the app. */
export const isLeaving = () => currentEntry()?.pages.length === 0

export function beginHistory(stack: readonly PageEntry[]) {
  if (currentPages().length) return replaceHistory(stack)
  history.replaceState(remembered([]), '', addressBar(stack))
  pushHistory(stack)
}

export const pushHistory = (stack: readonly PageEntry[]) => history.pushState(remembered(stack), '', addressBar(stack))

export const replaceHistory = (stack: readonly PageEntry[]) =>
  history.replaceState(remembered(stack), '', addressBar(stack))

let awaited: (() => void) | undefined

/** Settles at the next move of the browser, or with false: where it has nothing, it never says so. */
const nextMove = () =>
  new Promise<boolean>((resolve) => {
    const settle = (moved: boolean) => {
      clearTimeout(timer)
      awaited = undefined
      resolve(moved)
    }
    const timer = setTimeout(() => settle(false), 400)
    awaited = () => settle(true)
  })

/**
 * Goes to the history entry that holds so many pages. The user may press back meanwhile, so it looks where it got to.
 * Browsers forget all but the last 50 entries: who comes from deeper stays where it is.
 */
export async function moveHistoryTo(pages: number) {
  for (let attempt = 0; attempt < 4 && currentPages().length !== pages; attempt++) {
    const moved = nextMove()
    history.go(pages - currentPages().length)
    if (!(await moved)) return
  }
}

/** Calls back for each move that the user made with the browser's or the phone's own buttons. */
export function onUserMove(moved: () => void) {
  addEventListener('popstate', () => (awaited ? awaited() : moved()))
}
