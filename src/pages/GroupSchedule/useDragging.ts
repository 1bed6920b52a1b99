import { onBeforeUnmount, shallowRef } from 'vue'
import { vibrateShort } from '@/platform/vibration'
import type { Id } from '@/utils/sameId'
import { bodyHeight, figuresHeight, footHeight, namesHeight, topOfRow } from './tableSize'

interface Dragged {
  goodsId: Id
  column: number
  from: number
  target: number
}

interface Table {
  scroller: HTMLElement
  /** Pixels a design unit. */
  scale: number
}

/** How near an edge of the view the table runs on by itself, in px, and how far and how often it does. */
const edge = 70
const step = 18
const pace = 45
const quietBetween = 80
/** How long a set takes from the finger to its row, ms. */
const landing = 160

/** One finger carries one set up or down its column; near an edge the table runs along. */
export function useDragging(
  table: () => Table,
  size: () => { rows: number; splitRow: number | undefined },
  drop: (goodsId: Id, from: number, to: number) => void,
) {
  const dragged = shallowRef<Dragged>()
  let cell: HTMLElement | undefined
  let finger: number | undefined
  let [startY, lastY, startTop] = [0, 0, 0]
  let direction = 0
  let timer: ReturnType<typeof setInterval> | undefined
  let vibratedAt = 0

  function stopRunning() {
    clearInterval(timer)
    direction = 0
  }

  /** How far the set has come, in px. */
  const way = () => lastY - startY + table().scroller.scrollTop - startTop

  /** The cell keeps to the finger by itself; the others are only drawn anew when another row is the nearest. */
  function aim() {
    const now = dragged.value
    if (!now) return
    const { scale } = table()
    const { rows, splitRow } = size()
    const carried = way()
    cell!.style.setProperty('--carried', `${carried}px`)
    const top = topOfRow(now.from, splitRow) + carried / scale
    const distance = (row: number) => Math.abs(topOfRow(row, splitRow) - top)
    let target = 0
    for (let row = 1; row < rows; row++) if (distance(row) < distance(target)) target = row
    if (target === now.target) return
    dragged.value = { ...now, target }
    if (performance.now() - vibratedAt < quietBetween) return
    vibratedAt = performance.now()
    vibrateShort().catch(() => undefined)
  }

  function run() {
    const { scroller, scale } = table()
    const { rows, splitRow } = size()
    const inside = (namesHeight + figuresHeight + bodyHeight(rows, splitRow) + footHeight) * scale
    const furthest = Math.max(0, inside - scroller.clientHeight)
    const next = Math.min(furthest, Math.max(0, scroller.scrollTop + step * direction))
    if (next === scroller.scrollTop) return stopRunning()
    scroller.scrollTop = next
  }

  function begin(event: TouchEvent, set: Omit<Dragged, 'target'>) {
    const touch = event.changedTouches[0]
    if (finger !== undefined || !touch) return
    finger = touch.identifier
    cell = (event.currentTarget as HTMLElement).closest<HTMLElement>('.cell')!
    startY = lastY = touch.clientY
    startTop = table().scroller.scrollTop
    dragged.value = { ...set, target: set.from }
    aim()
  }

  function move(event: TouchEvent) {
    const touch = [...event.changedTouches].find(({ identifier }) => identifier === finger)
    if (!touch || !dragged.value) return
    lastY = touch.clientY
    aim()
    const { scroller, scale } = table()
    const { top, bottom } = scroller.getBoundingClientRect()
    const wanted = lastY < top + namesHeight * scale + edge ? -1 : lastY > bottom - edge ? 1 : 0
    if (wanted === direction) return
    stopRunning()
    direction = wanted
    if (wanted) timer = setInterval(run, pace)
  }

  /** The set goes back to where it was. */
  function letGo() {
    stopRunning()
    finger = undefined
    dragged.value = undefined
  }

  function end(event: TouchEvent) {
    if (![...event.changedTouches].some(({ identifier }) => identifier === finger)) return
    const now = dragged.value
    letGo()
    if (!now) return
    const { splitRow } = size()
    const rest = way() - (topOfRow(now.target, splitRow) - topOfRow(now.from, splitRow)) * table().scale
    drop(now.goodsId, now.from, now.target)
    cell!.animate([{ transform: `translateY(${rest}px) rotate(-3deg)` }, { transform: 'none' }], landing)
  }

  onBeforeUnmount(stopRunning)

  /** How far a cell gives way to the one that is carried, in design units. */
  function shiftOf(column: number, row: number) {
    const now = dragged.value
    if (!now || now.column !== column) return 0
    const { from, target } = now
    const { splitRow } = size()
    const distance = (to: number) => topOfRow(to, splitRow) - topOfRow(row, splitRow)
    if (target <= row && row < from) return distance(row + 1)
    return from < row && row <= target ? distance(row - 1) : 0
  }

  return { dragged, begin, move, end, letGo, aim, shiftOf }
}
