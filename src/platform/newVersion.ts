import { isAnythingWritten } from './page'
import { tabMemory } from './storage/tabMemory'

/** Lives as long as the tab: servers that answer with two versions by turns must not turn it in circles. */
const reloadedKey = 'reloadedForVersion'

const startOf = (page: Document) => page.querySelector('script[type="module"]')?.getAttribute('src')

/** The app's first script as its address names it by now; nothing without an answer. */
async function newestStart() {
  const answer = await fetch(location.pathname, { cache: 'no-store' }).catch(() => undefined)
  return answer?.ok ? startOf(new DOMParser().parseFromString(await answer.text(), 'text/html')) : undefined
}

/**
 * A version that is put online takes the pages of the one before away, and a tab that is open since can't load them any
 * more. It starts anew, unless that would cost somebody what they are writing. On a bad line pages fail, too: there a
 * new start would leave nothing at all.
 */
export const followNewVersion = () =>
  addEventListener('vite:preloadError', async () => {
    const newest = await newestStart()
    if (!newest || newest === startOf(document) || newest === tabMemory.get(reloadedKey)) return
    if (isAnythingWritten()) return
    // What forgets that it has started anew would do so for ever.
    if (tabMemory.set(reloadedKey, newest)) location.reload()
  })
