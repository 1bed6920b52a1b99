import type { Town } from '../core'
import { files } from '../world/files'

/** Tells a picture's size in its address when this server keeps it, so that cards have their height at once. */
export function sizedAddress({ db }: Town, address: string) {
  const name = /^\/app\/files\/([\w.]+)$/.exec(address)?.[1]
  const file = name && db(files).find(name)
  const size = file ? pictureSize(file.bytes) : undefined
  return size ? `${address}?w=${size.width}&h=${size.height}` : address
}

/** What the head of a PNG, GIF, WebP or JPEG file says. */
export function pictureSize(bytes: Uint8Array) {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength)
  const letters = (from: number, to: number) => String.fromCharCode(...bytes.subarray(from, to))
  const size = (width: number, height: number) => (width && height ? { width, height } : undefined)
  try {
    if (letters(1, 4) === 'PNG') return size(view.getUint32(16), view.getUint32(20))
    if (letters(0, 3) === 'GIF') return size(view.getUint16(6, true), view.getUint16(8, true))
    if (letters(8, 12) === 'WEBP') {
      const kind = letters(12, 16)
      if (kind === 'VP8 ') return size(view.getUint16(26, true) & 0x3fff, view.getUint16(28, true) & 0x3fff)
      if (kind === 'VP8X') {
        const at = (offset: number) => (view.getUint32(offset, true) & 0xffffff) + 1
        return size(at(24), at(27))
      }
      const bits = view.getUint32(21, true)
      return size((bits & 0x3fff) + 1, ((bits >> 14) & 0x3fff) + 1)
    }
    return view.getUint16(0) === 0xffd8 ? jpegSize(view) : undefined
  } catch {
    return undefined
  }
}

function jpegSize(view: DataView) {
  let isTurned: boolean | undefined
  for (let place = 2; ; place += 2 + view.getUint16(place + 2)) {
    const marker = view.getUint8(place + 1)
    const isFrame = marker >= 0xc0 && marker <= 0xcf && ![0xc4, 0xc8, 0xcc].includes(marker)
    // One note counts: thousands that point to one long table would keep the server busy for minutes.
    if (marker === 0xe1) isTurned ??= liesOnItsSide(view, place + 4)
    if (!isFrame) continue
    const [height, width] = [view.getUint16(place + 5), view.getUint16(place + 7)]
    return isTurned ? { width: height, height: width } : { width, height }
  }
}

/** Phones keep an upright photo as the sensor saw it and note beside it how to turn it. Nothing when this is no such note. */
function liesOnItsSide(view: DataView, start: number) {
  const exif = 0x45786966
  if (view.getUint32(start) !== exif) return undefined
  const head = start + 6
  const isLittleEndian = view.getUint16(head) === 0x4949
  const notes = head + view.getUint32(head + 4, isLittleEndian)
  for (let number = 0; number < view.getUint16(notes, isLittleEndian); number++) {
    const note = notes + 2 + number * 12
    const orientation = 0x0112
    if (view.getUint16(note, isLittleEndian) === orientation) return view.getUint16(note + 8, isLittleEndian) >= 5
  }
  return false
}
