import type { PageEntry } from './stack'

/** What each entry of the browser's history remembers: the whole stack as it was, so that a reload can restore it. */
interface Remembered {
  pages: { id: string; address: string }[]
}

const remembered = (stack: readonly PageEntry[]): Remembered => ({
  pages: stack.map(({ id, address }) => ({ id, address })),
})

const addressBar = (stack: readonly PageEntry[]) => `#${stack[stack.length - 1]?.address ?? ''}`

export const currentPages = () => (history.state as Remembered | null)?.pages ?? []

export const addressFromBar = () => location.hash.slice(1)

export const pushHistory = (stack: readonly PageEntry[]) => history.pushState(remembered(stack), '', addressBar(stack))

export const replaceHistory = (stack: readonly PageEntry[]) =>
  history.replaceState(remembered(stack), '', addressBar(stack))

let awaited: (() => void) | undefined

/** Moves in the browser's history and waits until it has arrived, which it does at its own time. */
export function moveHistory(steps: number) {
  if (!steps) return Promise.resolve()
  return new Promise<void>((resolve) => {
    const arrived = () => {
      clearTimeout(timer)
      awaited = undefined
      resolve()
    }
    // A browser that has nothing there never says so.
    const timer = setTimeout(arrived, 1000)
    awaited = arrived
    history.go(steps)
  })
}

/** Calls back for each move that the user made with the browser's or the phone's own buttons. */
export function onUserMove(moved: () => void) {
  addEventListener('popstate', () => (awaited ? awaited() : moved()))
}
