const leastTravel = 60

/** Listeners for `v-on`: a clear swipe to the side, told as the step it asks for: 1 for the next list, -1 for the one before. */
export function sidewaysSwipe(turn: (step: number) => unknown) {
  function follow({ target, changedTouches: [start] }: TouchEvent) {
    function end({ changedTouches: [last] }: TouchEvent) {
      if (!start || !last) return
      const across = last.clientX - start.clientX
      const isSideways = Math.abs(across) > 2 * Math.abs(last.clientY - start.clientY)
      if (isSideways && Math.abs(across) > leastTravel) turn(-Math.sign(across))
    }
    // Cards may take the place of what was touched meanwhile; only itself hears of the end then.
    target!.addEventListener('touchend', end as EventListener, { once: true, passive: true })
  }
  return { touchstartPassive: follow }
}
