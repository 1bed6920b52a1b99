import { platformName } from '../device'
import { pressBack } from './navigation'
import { topPage } from './stack'

const edge = 24
const leastTravel = 60

let start: Touch | undefined

/** For whatever moves along with the finger that is down, as pictures that turn: it doesn't lead back as well. */
export const takeFinger = () => void (start = undefined)

/** An iPhone has no back key: a swipe in from the left edge of its screen takes the place of one. */
export function followEdgeSwipe() {
  if (platformName() !== 'ios') return

  // Before anything on the page hears of the finger, and may take it.
  addEventListener(
    'touchstart',
    ({ touches }) => {
      const [finger] = touches
      start = touches.length === 1 && finger!.clientX < edge ? finger : undefined
    },
    { capture: true, passive: true },
  )
  addEventListener(
    'touchend',
    ({ changedTouches }) => {
      const [end] = changedTouches
      if (!start || !end || topPage()?.route.staysOnSwipe) return
      const across = end.clientX - start.clientX
      if (across > leastTravel && across > 2 * Math.abs(end.clientY - start.clientY)) void pressBack()
    },
    { passive: true },
  )
}
