const leastTravel = 60

/** Listeners for `v-on`: a clear swipe to the side, told as the step it asks for: 1 for the next list, -1 for the one before. */
export function sidewaysSwipe(turn: (step: number) => unknown) {
  let start: Touch | undefined
  return {
    touchstartPassive: ({ changedTouches }: TouchEvent) => void (start = changedTouches[0]),
    touchendPassive({ changedTouches }: TouchEvent) {
      const [end] = changedTouches
      if (!start || !end) return
      const across = end.clientX - start.clientX
      const isSideways = Math.abs(across) > 2 * Math.abs(end.clientY - start.clientY)
      if (isSideways && Math.abs(across) > leastTravel) turn(-Math.sign(across))
    },
  }
}
