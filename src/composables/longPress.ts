const duration = 500

/** Listeners for `v-on`: a finger that rests on the spot, or a mouse's other button. The tap that ends it counts no more. */
export function longPress(act: () => unknown) {
  let timer: ReturnType<typeof setTimeout> | undefined
  let pressed = false
  const stop = () => clearTimeout(timer)

  return {
    touchstart({ touches }: TouchEvent) {
      stop()
      pressed = false
      if (touches.length > 1) return
      timer = setTimeout(() => {
        pressed = true
        act()
      }, duration)
    },
    touchmove: stop,
    touchcancel: stop,
    touchend(event: TouchEvent) {
      stop()
      if (pressed) event.preventDefault()
    },
    contextmenu(event: MouseEvent) {
      event.preventDefault()
      if ((event as PointerEvent).pointerType === 'mouse') act()
    },
  }
}
