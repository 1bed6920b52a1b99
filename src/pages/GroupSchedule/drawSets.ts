import type { GrouponSortChart } from '@/api/grouponSortChart'
import { mostPixels } from '@/platform/viewToImage'
import { isCurrentUser } from '@/utils/validate'
import { holderName, rowsIn, type ScheduleColumn } from './scheduleGrid'
import { chipOf } from './statusChips'
import { columnWidth, headWidth, scheduleRowHeight } from './tableSize'

const gap = 4
const face = 46
const mark = 28
const lineHeight = 25
const inset = 12

const loadPicture = (address: string) =>
  new Promise<HTMLImageElement>((resolve, reject) => {
    const picture = new Image()
    picture.onload = () => resolve(picture)
    picture.onerror = reject
    picture.src = address
  })

/**
 * All sets of a schedule. As elements, thousands of them would keep a phone busy for many seconds; so they are drawn, in
 * the look of the table. `faceOf` answers addresses that a canvas may show.
 */
export async function drawSets(
  canvas: HTMLCanvasElement,
  columns: readonly ScheduleColumn[],
  faceOf: (slot: GrouponSortChart) => string,
) {
  const unknown = await loadPicture('/static/images/defaultAvatar.png')
  const addresses = new Set(columns.flatMap(({ cells }) => cells.map((slot) => (slot && faceOf(slot)) || '')))
  const faces = new Map<string, HTMLImageElement>()
  for (const address of addresses) {
    faces.set(address, address ? await loadPicture(address).catch(() => unknown) : unknown)
  }

  const [width, height] = [headWidth.goods + columns.length * columnWidth, rowsIn(columns) * scheduleRowHeight]
  const scale = Math.min((2 * canvas.clientWidth) / width, Math.sqrt(mostPixels / (width * height)))
  canvas.width = Math.floor(width * scale)
  canvas.height = Math.floor(height * scale)
  const brush = canvas.getContext('2d')!
  brush.scale(scale, scale)
  const { fontFamily, color } = getComputedStyle(canvas)

  brush.fillStyle = color
  brush.font = `600 26px ${fontFamily}`
  brush.textAlign = 'center'
  for (let row = 0; row < rowsIn(columns); row++) {
    brush.fillText(String(row + 1), headWidth.goods / 2, (row + 0.5) * scheduleRowHeight + 9)
  }

  brush.textAlign = 'left'
  brush.font = `22px ${fontFamily}`
  columns.forEach(({ cells }, column) =>
    cells.forEach((slot, row) => {
      if (!slot) return
      brush.save()
      brush.translate(headWidth.goods + column * columnWidth + gap, row * scheduleRowHeight + gap)
      drawSet(brush, slot, faces.get(faceOf(slot) || '')!, color)
      brush.restore()
    }),
  )
}

function drawSet(brush: CanvasRenderingContext2D, slot: GrouponSortChart, picture: HTMLImageElement, color: string) {
  const [width, height] = [columnWidth - 2 * gap, scheduleRowHeight - 2 * gap]
  const chip = chipOf(slot.orderStatus)
  const isOwn = isCurrentUser(slot.userId)
  clipRound(brush, 0, 0, width, height, 16)
  brush.fillStyle = chip.cellColor
  brush.fillRect(0, 0, width, height)
  if (isOwn) {
    brush.fillStyle = '#fff'
    brush.fillRect(0, 0, mark, mark)
    brush.fillStyle = chip.color
    brush.fill(new Path2D(`M${mark} 0V${mark}H0z`))
  }

  const lines = linesOf(brush, isOwn ? '我' : holderName(slot), width - 2 * inset)
  const top = (height - face - lines.length * lineHeight) / 2
  brush.fillStyle = color
  lines.forEach((line, at) => brush.fillText(line, inset, top + face + (at + 0.8) * lineHeight))
  const left = inset + 14
  clipRound(brush, left, top, face, face, face / 2)
  brush.drawImage(picture, left, top, face, face)
}

function clipRound(
  brush: CanvasRenderingContext2D,
  ...[left, top, width, height, radius]: [number, number, number, number, number]
) {
  const [right, bottom] = [left + width, top + height]
  brush.beginPath()
  brush.moveTo(left + radius, top)
  brush.arcTo(right, top, right, bottom, radius)
  brush.arcTo(right, bottom, left, bottom, radius)
  brush.arcTo(left, bottom, left, top, radius)
  brush.arcTo(left, top, right, top, radius)
  brush.clip()
}

/** Nobody can tap a picture to learn the rest of a name: it takes two lines where it has to. */
function linesOf(brush: CanvasRenderingContext2D, name: string, width: number) {
  const lines = ['']
  for (const letter of name) {
    const last = lines.length - 1
    if (brush.measureText(lines[last] + letter).width <= width) lines[last] += letter
    else if (last) return lines
    else lines.push(letter)
  }
  return lines
}
