import { platformName } from '../device'
import { pressBack } from './navigation'
import { topPage } from './stack'

const edge = 24
const leastTravel = 60

/** An iPhone has no back key: a swipe in from the left edge of its screen takes the place of one. */
export function followEdgeSwipe() {
  if (platformName() !== 'ios') return
  let start: Touch | undefined

  addEventListener(
    'touchstart',
    ({ touches }) => {
      const [finger] = touches
      start = touches.length === 1 && finger!.clientX < edge ? finger : undefined
    },
    { passive: true },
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
