const duration = 500
/** A resting finger trembles, and iPhones report every px of it. */
const tremble = 10

/** Where the finger or the mouse is, in px of the window. */
export interface PressPoint {
  x: number
  y: number
}

/** Listeners for `v-on`: a finger that rests on the spot, or a mouse's other button. The tap that ends it counts no more. */
export function longPress(act: (point: PressPoint) => unknown) {
  let timer: ReturnType<typeof setTimeout> | undefined
  let pressed = false
  let start: PressPoint = { x: 0, y: 0 }
  const stop = () => clearTimeout(timer)

  return {
    // Passive, so that scrolling never waits for them.
    touchstartPassive({ touches }: TouchEvent) {
      stop()
      pressed = false
      if (touches.length > 1) return
      const { clientX: x, clientY: y } = touches[0]!
      start = { x, y }
      timer = setTimeout(() => {
        pressed = true
        act({ x, y })
      }, duration)
    },
    touchmovePassive({ touches }: TouchEvent) {
      const { clientX, clientY } = touches[0]!
      if (Math.hypot(clientX - start.x, clientY - start.y) > tremble) stop()
    },
    touchcancel: stop,
    touchend(event: TouchEvent) {
      stop()
      if (pressed) event.preventDefault()
    },
    contextmenu(event: MouseEvent) {
      event.preventDefault()
      if ((event as PointerEvent).pointerType === 'mouse') act({ x: event.clientX, y: event.clientY })
    },
  }
}
