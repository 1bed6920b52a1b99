export interface FingerMove {
  /** How far the fingers' middle moved since the last call, px. */
  dx: number
  dy: number
  /** How much they spread since the last call: 1 for one finger. */
  spread: number
  /** Their middle, measured from the middle of the element. */
  x: number
  y: number
}

interface Listeners {
  move(move: FingerMove): void
  /** The last finger left, measured from the middle of the element; `moved` is false for a tap. */
  end(moved: boolean, at: { x: number; y: number }): void
  /** The first finger has rested on the spot for half a second. */
  hold?(): void
}

const tapSlop = 8

/** Follows one or two fingers (or a mouse and its wheel) on an element, which needs `touch-action: none`. */
export function followFingers(element: HTMLElement, { move, end, hold }: Listeners) {
  const fingers = new Map<number, { x: number; y: number }>()
  let travelled = 0
  let holdTimer: ReturnType<typeof setTimeout> | undefined

  function shape() {
    const points = [...fingers.values()]
    const x = points.reduce((sum, point) => sum + point.x, 0) / points.length
    const y = points.reduce((sum, point) => sum + point.y, 0) / points.length
    const [first, second] = points
    return { x, y, width: first && second ? Math.hypot(first.x - second.x, first.y - second.y) : 0 }
  }

  function fromMiddle(x: number, y: number) {
    const box = element.getBoundingClientRect()
    return { x: x - box.left - box.width / 2, y: y - box.top - box.height / 2 }
  }

  element.addEventListener('pointerdown', (event) => {
    if (fingers.size === 2) return
    element.setPointerCapture(event.pointerId)
    fingers.set(event.pointerId, { x: event.clientX, y: event.clientY })
    if (fingers.size === 1) {
      travelled = 0
      holdTimer = setTimeout(() => {
        travelled = Infinity
        hold?.()
      }, 500)
    } else {
      travelled = Infinity
      clearTimeout(holdTimer)
    }
  })

  element.addEventListener('pointermove', (event) => {
    if (!fingers.has(event.pointerId)) return
    const before = shape()
    fingers.set(event.pointerId, { x: event.clientX, y: event.clientY })
    const now = shape()
    travelled += Math.hypot(now.x - before.x, now.y - before.y)
    if (travelled > tapSlop) clearTimeout(holdTimer)
    move({
      dx: now.x - before.x,
      dy: now.y - before.y,
      spread: before.width && now.width ? now.width / before.width : 1,
      ...fromMiddle(now.x, now.y),
    })
  })

  const leave = (event: PointerEvent) => {
    if (!fingers.delete(event.pointerId) || fingers.size) return
    clearTimeout(holdTimer)
    end(travelled > tapSlop, fromMiddle(event.clientX, event.clientY))
  }
  element.addEventListener('pointerup', leave)
  element.addEventListener('pointercancel', leave)

  element.addEventListener(
    'wheel',
    (event) => {
      event.preventDefault()
      const at = fromMiddle(event.clientX, event.clientY)
      move({ dx: 0, dy: 0, spread: Math.exp(-event.deltaY / 400), ...at })
      end(true, at)
    },
    { passive: false },
  )
}

export interface Placement {
  scale: number
  x: number
  y: number
}

/** Moves and scales so that the point between the fingers stays between them. */
export function follow({ scale, x, y }: Placement, move: FingerMove, least: number, most: number): Placement {
  const next = Math.min(Math.max(scale * move.spread, least), most)
  const grown = next / scale
  return { scale: next, x: move.x - (move.x - x) * grown + move.dx, y: move.y - (move.y - y) * grown + move.dy }
}

export const clamp = (value: number, limit: number) => Math.min(Math.max(value, -limit), limit)
