import type { GrouponSortChart } from '@/api/grouponSortChart'
import { mostPixels } from '@/platform/viewToImage'
import { isCurrentUser } from '@/utils/validate'
import { holderName, rowsIn, type ScheduleColumn } from './scheduleGrid'
import { chipOf } from './statusChips'
import { columnWidth, headWidth, scheduleRowHeight } from './tableSize'

type Brush = CanvasRenderingContext2D

const gap = 4
const [width, height] = [columnWidth - 2 * gap, scheduleRowHeight - 2 * gap]
const corner = 16
const inset = 12
const face = 50
const mark = 28
const lineHeight = 25

/** Its codes are small: many who get the picture scan them from another screen. */
export const posterSharpness = 3

const setsInStrip = 400

/**
 * All sets of a schedule. As elements, thousands of them would keep a phone busy for many seconds; so they are drawn, in
 * the look of the table: some rows with each frame, in a canvas of their own, as the browser takes long to set up a large
 * one. `faceOf` answers addresses that a canvas may show.
 */
export async function drawSets(
  place: HTMLElement,
  columns: readonly ScheduleColumn[],
  faceOf: (slot: GrouponSortChart) => string,
) {
  const unknown = await roundPicture('/static/images/defaultAvatar.png')
  const slots = columns.flatMap(({ cells }) => cells.flatMap((slot) => slot ?? []))
  const faces = new Map<string, HTMLCanvasElement>()
  await Promise.all(
    [...new Set(slots.map(faceOf))].map(async (address) =>
      faces.set(address, address ? await roundPicture(address).catch(() => unknown) : unknown),
    ),
  )

  const rows = rowsIn(columns)
  const whole = { width: headWidth.goods + columns.length * columnWidth, height: rows * scheduleRowHeight }
  const scale = Math.min(
    (posterSharpness * place.clientWidth) / whole.width,
    Math.sqrt(mostPixels / (whole.width * whole.height)),
  )
  const { fontFamily, color } = getComputedStyle(place)
  const names = new Map<string, string[]>()

  function drawRows(from: number, to: number) {
    const canvas = document.createElement('canvas')
    canvas.width = Math.floor(whole.width * scale)
    canvas.height = Math.floor((to - from) * scheduleRowHeight * scale)
    canvas.style.height = `${(100 * (to - from)) / rows}%`
    const brush = canvas.getContext('2d')!
    for (let row = from; row < to; row++) {
      const moveTo = (left: number) =>
        brush.setTransform(scale, 0, 0, scale, left * scale, ((row - from) * scheduleRowHeight + gap) * scale)
      moveTo(headWidth.goods / 2)
      brush.fillStyle = color
      brush.textAlign = 'center'
      brush.font = `600 26px ${fontFamily}`
      brush.fillText(String(row + 1), 0, height / 2 + 9)
      brush.textAlign = 'left'
      brush.font = `22px ${fontFamily}`
      columns.forEach(({ cells }, column) => {
        const slot = cells[row]
        if (!slot) return
        moveTo(headWidth.goods + column * columnWidth + gap)
        brush.fillStyle = color
        drawSet(brush, slot, faces.get(faceOf(slot))!, names)
      })
    }
    place.append(canvas)
  }

  const rowsInStrip = Math.ceil(setsInStrip / columns.length)
  for (let row = 0; row < rows; row += rowsInStrip) {
    await new Promise(requestAnimationFrame)
    drawRows(row, Math.min(row + rowsInStrip, rows))
  }
}

/** `names`: how those that were met so far break into lines. */
function drawSet(brush: Brush, slot: GrouponSortChart, picture: HTMLCanvasElement, names: Map<string, string[]>) {
  const color = brush.fillStyle
  const chip = chipOf(slot.orderStatus)
  const isOwn = isCurrentUser(slot.userId)
  brush.fillStyle = chip.cellColor
  brush.fill(ground)
  if (isOwn) {
    brush.fillStyle = chip.color
    brush.fill(ownMark)
  }
  const name = isOwn ? '我' : holderName(slot)
  const lines = names.get(name) ?? linesOf(brush, name)
  names.set(name, lines)
  const top = (height - face - lines.length * lineHeight) / 2
  brush.drawImage(picture, inset + 14, top, face, face)
  brush.fillStyle = color
  lines.forEach((line, at) => brush.fillText(line, inset, top + face + (at + 0.88) * lineHeight))
}

const ground = new Path2D(
  `M${corner} 0H${width - corner}a${corner} ${corner} 0 0 1 ${corner} ${corner}V${height - corner}` +
    `a${corner} ${corner} 0 0 1 -${corner} ${corner}H${corner}a${corner} ${corner} 0 0 1 -${corner} -${corner}` +
    `V${corner}a${corner} ${corner} 0 0 1 ${corner} -${corner}z`,
)
const ownMark = new Path2D(`M${mark} 0V${mark}H0z`)

/** Cut once for all sets of somebody: cutting takes longer than anything else. */
async function roundPicture(address: string) {
  const picture = new Image()
  picture.src = address
  await picture.decode()
  const round = document.createElement('canvas')
  round.width = round.height = 2 * face
  const brush = round.getContext('2d')!
  brush.arc(face, face, face, 0, 2 * Math.PI)
  brush.clip()
  brush.drawImage(picture, 0, 0, round.width, round.height)
  return round
}

/** Nobody can tap a picture to learn the rest of a name: it takes two lines where it has to. */
function linesOf(brush: Brush, name: string) {
  const lines = ['']
  for (const letter of name) {
    const last = lines.length - 1
    if (brush.measureText(lines[last] + letter).width <= width - 2 * inset) lines[last] += letter
    else if (last) return lines
    else lines.push(letter)
  }
  return lines
}
