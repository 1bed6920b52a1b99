import type { PagePath } from './address'
import { routeOf } from './stack'

const settled = 1000

/** Fetches the code of a page that will probably be opened next, once the one on top has had its share of the network. */
export const preloadPage = (path: PagePath) =>
  // A page that can't be fetched now is fetched when it opens.
  void setTimeout(
    () =>
      void routeOf(path)
        .load()
        .catch(() => undefined),
    settled,
  )
