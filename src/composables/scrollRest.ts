const pause = 90

/** Tells when a scrolling element has come to rest: no finger is on it, and nothing moves for a moment. */
export function scrollRest(rested: () => void) {
  let timer: ReturnType<typeof setTimeout> | undefined
  let held = false

  function cancel() {
    clearTimeout(timer)
    timer = undefined
  }

  function wait() {
    cancel()
    if (held) return
    timer = setTimeout(() => {
      timer = undefined
      rested()
    }, pause)
  }

  function release({ touches }: TouchEvent) {
    held = touches.length > 0
    wait()
  }

  function hold({ target }: TouchEvent) {
    held = true
    cancel()
    // What was touched may be taken off the page meanwhile; only itself hears of the end then.
    for (const end of ['touchend', 'touchcancel']) {
      target!.addEventListener(end, release as EventListener, { once: true, passive: true })
    }
  }

  return {
    /** For the element's `v-on`. */
    listeners: { scrollPassive: wait, touchstartPassive: hold },
    isMoving: () => held || timer !== undefined,
    /** Forgets a rest that is on its way. */
    cancel,
  }
}
