const leastTravel = 60

/** Touches that a list within the list follows already. */
const taken = new WeakSet<Event>()

/** A strip of tabs or pictures keeps the finger that scrolls it. */
function scrollsSideways(target: EventTarget | null, list: EventTarget | null) {
  for (let element = target as Element | null; element && element !== list; element = element.parentElement) {
    if (element.scrollWidth > element.clientWidth && /auto|scroll/.test(getComputedStyle(element).overflowX))
      return true
  }
  return false
}

/** Listeners for `v-on`: a clear swipe to the side, told as the step it asks for: 1 for the next list, -1 for the one before. */
export function sidewaysSwipe(turn: (step: number) => unknown) {
  function follow(event: TouchEvent) {
    const { target, currentTarget, changedTouches } = event
    const [start] = changedTouches
    if (taken.has(event) || scrollsSideways(target, currentTarget)) return
    taken.add(event)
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
