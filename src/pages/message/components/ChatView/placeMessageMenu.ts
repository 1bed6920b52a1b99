import type { PressPoint } from '@/composables/longPress'

/** In px: where the menu stands on the page, and where its arrow stands in the menu. */
interface MenuPosition {
  left: number
  top: number
  arrowLeft: number
  /** The menu stands below the finger, its arrow points up. */
  isBelow: boolean
}

const clamp = (value: number, min: number, max: number) => Math.max(min, Math.min(value, max))

/** Beside the finger, above it where there is room, and never beyond the page's sides. */
export function placeMessageMenu({ x, y }: PressPoint, page: { width: number; height: number }): MenuPosition {
  const units = (count: number) => (count * page.width) / 750
  const width = units(186)
  const height = units(118)
  const gap = units(18)
  const margin = units(24)
  const arrow = units(32)

  const left = clamp(x - width / 2, margin, page.width - width - margin)
  const arrowLeft = clamp(x - left - arrow / 2, units(24), width - arrow - units(24))
  const needed = height + 80
  if (y > needed) return { left, top: y - height - gap, arrowLeft, isBelow: false }
  if (page.height - y > needed) return { left, top: y + gap, arrowLeft, isBelow: true }
  const top = clamp(y - height / 2, units(120), page.height - height - units(40))
  return { left, top, arrowLeft, isBelow: false }
}
