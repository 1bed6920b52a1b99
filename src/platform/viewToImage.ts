import { canvasBlob } from './canvasBlob'

/** Above 4096 x 4096 px older iPhones give no picture. */
export const mostPixels = 16e6

/**
 * A view as a picture. The browser has laid it out; a canvas repeats its grounds, borders, pictures, drawn shapes and
 * lines of text, each where it stands. It knows what posters are made of and no more: no shadows, no transforms but
 * mirrored pictures, no text cut off by "…". Pictures must have loaded from an address that may be read (data:, blob:,
 * the app's own). `sharpness`: its pixels for each of the view's, unless that is too many.
 */
export async function viewToImage(view: HTMLElement, sharpness = 2): Promise<Blob> {
  const { left, top, width, height } = view.getBoundingClientRect()
  const scale = Math.min(sharpness, Math.sqrt(mostPixels / (width * height)))
  const canvas = document.createElement('canvas')
  canvas.width = Math.floor(width * scale)
  canvas.height = Math.floor(height * scale)
  const brush = canvas.getContext('2d')!
  brush.scale(scale, scale)
  brush.translate(-left, -top)
  drawElement(brush, view)
  try {
    return await canvasBlob(canvas)
  } finally {
    // Or iPhones keep its memory.
    canvas.width = canvas.height = 0
  }
}

type Brush = CanvasRenderingContext2D

function drawElement(brush: Brush, element: Element) {
  const style = getComputedStyle(element)
  const opacity = Number(style.opacity)
  if (style.display === 'none' || !opacity) return
  const box = element.getBoundingClientRect()
  brush.save()
  brush.globalAlpha *= opacity
  if (style.visibility === 'visible') drawOwn(brush, element, box, style)
  if (!(element instanceof SVGElement)) {
    for (const child of element.childNodes) {
      if (child instanceof Element) drawElement(brush, child)
      else if (child instanceof Text && style.visibility === 'visible') drawText(brush, child, style)
    }
  }
  brush.restore()
}

function drawOwn(brush: Brush, element: Element, box: DOMRect, style: CSSStyleDeclaration) {
  const radius = readRadius(style.borderTopLeftRadius, box)
  const outline = roundBox(box, radius)
  brush.fillStyle = style.backgroundColor
  brush.fill(outline)
  const gradient = readGradient(brush, style.backgroundImage, box)
  if (gradient) {
    brush.fillStyle = gradient
    brush.fill(outline)
  }
  const border = parseFloat(style.borderTopWidth)
  if (border) {
    brush.strokeStyle = style.borderTopColor
    brush.lineWidth = border
    if (style.borderTopStyle === 'dashed') brush.setLineDash([border * 3, border * 3])
    brush.stroke(roundBox(inset(box, border / 2), radius - border / 2))
    brush.setLineDash([])
  }
  const isPicture = element instanceof HTMLImageElement
  const inner = inset(box, border)
  if (isPicture || style.overflow !== 'visible') brush.clip(roundBox(inner, radius - border))
  if (isPicture) drawPicture(brush, element, inner, style)
  else if (element instanceof HTMLCanvasElement) drawCanvas(brush, element, box)
  else if (element instanceof SVGSVGElement) drawShapes(brush, element, box)
}

const inset = ({ left, top, width, height }: DOMRect, by: number) =>
  new DOMRect(left + by, top + by, width - 2 * by, height - 2 * by)

function readRadius(text: string, { width, height }: DOMRect) {
  const radius = (parseFloat(text) || 0) * (text.endsWith('%') ? width / 100 : 1)
  return Math.min(radius, width / 2, height / 2)
}

function roundBox({ left, top, right, bottom }: DOMRect, asked: number) {
  const radius = Math.max(asked, 0)
  const outline = new Path2D()
  outline.moveTo(left + radius, top)
  outline.arcTo(right, top, right, bottom, radius)
  outline.arcTo(right, bottom, left, bottom, radius)
  outline.arcTo(left, bottom, left, top, radius)
  outline.arcTo(left, top, right, top, radius)
  outline.closePath()
  return outline
}

/** "linear-gradient(168deg, rgb(…) 0%, …)", as browsers write it out. */
function readGradient(brush: Brush, image: string, { left, top, width, height }: DOMRect) {
  const [, angle, list] = /^linear-gradient\((?:([\d.]+)deg, )?(.*)\)$/.exec(image) ?? []
  if (!list) return undefined
  const turn = ((angle === undefined ? 180 : Number(angle)) * Math.PI) / 180
  const reach = (Math.abs(width * Math.sin(turn)) + Math.abs(height * Math.cos(turn))) / 2
  const [x, y] = [left + width / 2, top + height / 2]
  const [dx, dy] = [Math.sin(turn) * reach, -Math.cos(turn) * reach]
  const gradient = brush.createLinearGradient(x - dx, y - dy, x + dx, y + dy)
  const stops = [...list.matchAll(/(rgba?\([^)]*\))(?: ([\d.]+)%)?/g)]
  stops.forEach(([, color, percent], index) =>
    gradient.addColorStop(percent ? Number(percent) / 100 : index / (stops.length - 1 || 1), color!),
  )
  return gradient
}

function drawPicture(brush: Brush, picture: HTMLImageElement, box: DOMRect, style: CSSStyleDeclaration) {
  const { objectFit: fit, transform } = style
  const { naturalWidth, naturalHeight } = picture
  if (!naturalWidth) return
  const ratios = [box.width / naturalWidth, box.height / naturalHeight] as const
  const scale = fit === 'cover' ? Math.max(...ratios) : fit === 'contain' ? Math.min(...ratios) : 0
  const width = scale ? naturalWidth * scale : box.width
  const height = scale ? naturalHeight * scale : box.height
  brush.translate(box.left + box.width / 2, box.top + box.height / 2)
  if (transform.startsWith('matrix(-1,')) brush.scale(-1, 1)
  brush.drawImage(picture, -width / 2, -height / 2, width, height)
}

/** An empty one can't be drawn. */
function drawCanvas(brush: Brush, canvas: HTMLCanvasElement, { left, top, width, height }: DOMRect) {
  if (canvas.width && canvas.height) brush.drawImage(canvas, left, top, width, height)
}

/** Icons and codes are paths. */
function drawShapes(brush: Brush, drawing: SVGSVGElement, box: DOMRect) {
  const { x, y, width } = drawing.viewBox.baseVal
  const scale = box.width / width
  brush.save()
  brush.translate(box.left, box.top)
  brush.scale(scale, scale)
  brush.translate(-x, -y)
  for (const path of drawing.querySelectorAll('path')) {
    const style = getComputedStyle(path)
    const shape = new Path2D(path.getAttribute('d')!)
    if (style.fill !== 'none') {
      brush.fillStyle = style.fill
      brush.fill(shape)
    }
    if (style.stroke !== 'none') {
      brush.strokeStyle = style.stroke
      brush.lineWidth = parseFloat(style.strokeWidth)
      brush.lineCap = style.strokeLinecap as CanvasLineCap
      brush.lineJoin = style.strokeLinejoin as CanvasLineJoin
      brush.stroke(shape)
    }
  }
  brush.restore()
}

function drawText(brush: Brush, node: Text, style: CSSStyleDeclaration) {
  if (!node.data.trim()) return
  brush.font = `${style.fontStyle} ${style.fontWeight} ${style.fontSize} ${style.fontFamily}`
  brush.fillStyle = style.color
  const { fontBoundingBoxAscent: above, fontBoundingBoxDescent: below } = brush.measureText('字')
  for (const { text, box } of linesOf(node)) {
    brush.fillText(text, box.left, box.top + (box.height - above - below) / 2 + above)
  }
}

/** Where the browser broke the text into lines. */
function linesOf(node: Text) {
  const range = document.createRange()
  const lines: { text: string; box: DOMRect }[] = []
  let end = 0
  for (const letter of node.data) {
    range.setStart(node, end)
    range.setEnd(node, (end += letter.length))
    // A letter that begins a line has an empty box at the end of the line before, too.
    const box = [...range.getClientRects()].find(({ width }) => width)
    const line = lines[lines.length - 1]
    if (!box) {
      // WebKit gives none to an accent or a vowel sign: it stands on the letter before.
      if (line && /\S/.test(letter)) line.text += letter
    } else if (line && Math.abs(line.box.top - box.top) < box.height / 2) line.text += letter === '\n' ? ' ' : letter
    else lines.push({ text: letter, box })
  }
  return lines
}
